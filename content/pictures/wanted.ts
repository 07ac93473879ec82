/** Pictures that are still to be drawn, with their size. Until then a labelled sheet of that size stands in. */
export const wanted: Record<string, [width: number, height: number]> = {
    ad_title: [520, 110],
    ad_icon_shouyintai: [300, 240],
    bytj_title: [520, 110],
    bg_miji1: [900, 1240],
    bg_miji2: [900, 1240],
};
