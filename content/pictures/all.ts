import { cafe } from './cafe';
import { contest } from './contest';
import { faces } from './faces';
import { guidePages, titles } from './guide';
import { icons } from './icons';
import { items } from './items';
import { loadingFilms, loadingPictures, scenery } from './loading';
import { names as shared } from './names';
import type { Film, Picture } from './picture';
import { played } from './played';
import { rewards } from './rewards';
import { levelNames, series } from './series';
import { tips } from './tips';

/** Drawn pictures by the page on which they lie. What one screen shows lies together. */
export const pictures: Record<string, Record<string, Picture>> = {
    ...series,
    common: { ...faces, ...items, ...icons, ...rewards, ...titles, ...series.common },
    loading: loadingPictures,
    scenery,
    guide: guidePages,
    contest,
    cafe,
};

/** Further names of pictures. */
export const names: Record<string, string> = { ...shared, ...levelNames };

/** Pages without clear places, and those whose soft colours are stretched over whole panels. */
export const opaque = new Set(['scenery', 'tips']);
export const precious = new Set(['common']);

export const films: Record<string, Record<string, Film>> = { loading: loadingFilms, played };

const enlarged = ({ width, height, svg }: Picture): Picture => ({
    width: 256,
    height: 256,
    svg: `<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${svg}</svg>`,
});

/** Pictures that the 3D scene shows: each is a file of its own. */
export const textures: Record<string, Picture> = {
    tips,
    money: rewards.coins,
    ...Object.fromEntries(
        Object.entries(series.cards).flatMap(([name, card]) =>
            /^card_\d+$/.test(name) ? [[name, enlarged(card)]] : [],
        ),
    ),
};
