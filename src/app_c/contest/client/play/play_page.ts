import { WidgetWithDefaults } from 'app_a/widget/with_defaults';

interface Props {
    title: string;
    /** Three parts of a sentence; the middle one is highlighted. */
    content: string[];
    btnText: string[];
    isAd: boolean;
}

/** Offers more battles for watching a video. */
export class PlayPage extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.setProps({
            title: '提示',
            content: ['观看视频可获得', '2', '次挑战次数'],
            btnText: ['领取', '不看'],
            isAd: true,
        });
    }

    closePage() {
        this.ok?.();
    }
}
