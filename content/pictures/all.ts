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

type Group = Record<string, Picture>;

/** What the main screen and the first talk are made of: a new player waits for no other picture. */
const FIRST =
    /^(panel|plate|button_.*|tag_.*|appoint|bang|coin|confetti|flyer|hand|secret|student|task|teacher|trend|js_.*)$/;
/** What the first guide's screens are made of besides. */
const EARLY =
    /^((cell|tab|bar|star|up|plus|richeng).*|.*0[12]_head|ribbon_blue|light|abacus|alarm|bell|books|calendar|check|clock|close|lesson|lock|memo|question|video)$/;

/** Those with such a name, and all others. */
function divide(group: Group, name: RegExp): [Group, Group] {
    const entries = Object.entries(group);
    const isSo = ([own]: [string, Picture]) => name.test(own);
    return [Object.fromEntries(entries.filter(isSo)), Object.fromEntries(entries.filter((entry) => !isSo(entry)))];
}

const [first, others] = divide({ ...faces, ...items, ...icons, ...rewards, ...titles, ...series.common }, FIRST);
const [common, rare] = divide(others, EARLY);
const [secretary, figures] = divide(series.figures, FIRST);

/** Drawn pictures by the page on which they lie. What one screen shows lies together. */
export const pictures: Record<string, Record<string, Picture>> = {
    ...series,
    first,
    common,
    rare,
    secretary,
    figures,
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
export const precious = new Set(['first', 'common', 'rare']);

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
