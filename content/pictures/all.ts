import { cafe } from './cafe';
import { contest } from './contest';
import { faces } from './faces';
import { guidePages, titles } from './guide';
import { icons } from './icons';
import { items } from './items';
import { loadingFilms, loadingPictures, scenery } from './loading';
import { names as shared } from './names';
import type { FrameAnimation, Picture } from './picture';
import { played } from './played';
import { rewards } from './rewards';
import { levelNames, series } from './series';
import { tips } from './tips';

type Group = Record<string, Picture>;

/** Images that a new school shows first. They are downloaded before the school opens. */
const FIRST =
    /^(panel|plate|button_.*|tag_.*|appoint|bang|coin|confetti|flyer|hand|secret|student|task|teacher|trend|js_.*)$/;
/** Further images that the screens of the first guide need. */
const EARLY =
    /^((cell|tab|bar|star|up|plus|richeng).*|.*0[12]_head|ribbon_blue|light|abacus|alarm|bell|books|calendar|check|clock|close|lesson|lock|memo|question|video)$/;

/** Splits a group into the images whose names match, and all others. */
function divide(group: Group, name: RegExp): [Group, Group] {
    const entries = Object.entries(group);
    const matches = ([own]: [string, Picture]) => name.test(own);
    return [
        Object.fromEntries(entries.filter(matches)),
        Object.fromEntries(entries.filter((entry) => !matches(entry))),
    ];
}

const [first, others] = divide({ ...faces, ...items, ...icons, ...rewards, ...titles, ...series.common }, FIRST);
const [common, rare] = divide(others, EARLY);
const [secretary, figures] = divide(series.figures, FIRST);

/** Drawn images by atlas group. The first screens have groups of their own, so that they load quickly. */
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

/** Name of the image for each alias. */
export const names: Record<string, string> = { ...shared, ...levelNames };

/** Atlas groups and textures without transparent pixels, saved as JPEG. */
export const opaque = new Set(['scenery', 'tips']);
/** Atlas groups saved without reduction to 256 colours, since their gradients are stretched over whole panels. */
export const fullColourPages = new Set(['first', 'common', 'rare']);

export const frameAnimations: Record<string, Record<string, FrameAnimation>> = { loading: loadingFilms, played };

const enlarged = ({ width, height, svg }: Picture): Picture => ({
    width: 256,
    height: 256,
    svg: `<svg width="256" height="256" viewBox="0 0 ${width} ${height}">${svg}</svg>`,
});

/** Images for the 3D scenes, each in a file of its own. */
export const textures: Record<string, Picture> = {
    tips,
    money: rewards.coins,
    ...Object.fromEntries(
        Object.entries(series.cards).flatMap(([name, card]) =>
            /^card_\d+$/.test(name) ? [[name, enlarged(card)]] : [],
        ),
    ),
};
