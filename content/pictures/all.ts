import { faces } from './faces';
import { icons } from './icons';
import { items } from './items';
import { loadingFilms, loadingPictures, scenery } from './loading';
import { names } from './names';
import type { Film, Picture } from './picture';
import { rewards } from './rewards';

export { icons, names };

/** Drawn pictures by the page on which they lie. What one screen shows lies together. */
export const pictures: Record<string, Record<string, Picture>> = {
    common: { ...faces, ...items, ...rewards },
    loading: loadingPictures,
    scenery,
};

/** Pages whose pictures have no clear places. */
export const opaque = new Set(['scenery']);

export const films: Record<string, Record<string, Film>> = { loading: loadingFilms };
