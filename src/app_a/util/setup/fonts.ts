import { EXTRA_FONT_SUFFIX } from 'app_a/util/default_style';
import { ZUSYS } from 'zu_sys/index';
import { isLocal } from 'zu_sys/load/sign';
import { retry } from 'zu_sys/net/retry';
import { RES_FONT } from 'zu_utils/res/res_load';
import { ResTab } from 'zu_utils/res/res_mgr';

/** Fonts with the characters of the first screens and dialogues, by family. */
const first: Record<string, string> = {
    'FZZZHONGJW--GB1-0': 'res_3d/font/FZZZHONGJW--GB1-0.TTF',
    'regular-regular': 'res_3d/font/regular-regular.ttf',
    'SOURCEHANSANSK-MEDIUM': 'res_3d/font/SOURCEHANSANSK-MEDIUM.TTF',
};
/** Fonts with the characters that only later screens need, by family. */
const more: Record<string, string> = {
    [`FZZZHONGJW--GB1-0${EXTRA_FONT_SUFFIX}`]: `res_3d/font/FZZZHONGJW--GB1-0${EXTRA_FONT_SUFFIX}.TTF`,
    [`SOURCEHANSANSK-MEDIUM${EXTRA_FONT_SUFFIX}`]: `res_3d/font/SOURCEHANSANSK-MEDIUM${EXTRA_FONT_SUFFIX}.TTF`,
};

export const fonts = { ...first, ...more };

const tab = new ResTab();
const requested = new Set<string>();

/**
 * Loads a font. Resolves immediately if it was requested before, otherwise when it is loaded or the first attempt
 * fails: text then uses the device's font until a retry succeeds.
 */
const load = ([family, path]: [string, string]) =>
    new Promise<void>((resolve) => {
        if (requested.has(family)) return resolve();
        requested.add(family);
        const loadFont = () => tab.load(RES_FONT, path, [{ family }]);
        const failed = (reason: unknown) => {
            console.error('load font error !!!!', reason);
            resolve();
        };
        retry(loadFont, () => true, failed).then(() => resolve());
    });

/** Whether the host's package contains the fonts. */
const areFontsBundled = () => ZUSYS.Env.get('font_path') !== undefined;

/** Paths of the fonts that the first screens need; none if the fonts are bundled. */
export const initialFonts = () => (areFontsBundled() ? [] : Object.values(first));

const isAvailable = ([, path]: [string, string]) => areFontsBundled() || isLocal(path);

/**
 * Loads the fonts of the first screens, and the others if they are already on the device, so that visible text doesn't
 * change its font later.
 */
export const loadInitialFonts = () =>
    Promise.all([...Object.entries(first), ...Object.entries(more).filter(isAvailable)].map(load));

export const loadRemainingFonts = () => Promise.all(Object.entries(more).map(load));
