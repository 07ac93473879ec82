import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { type Picture, type StickerLook, sticker } from 'content/pictures/picture';
import { filesBelow } from '../build/sources';

const SIZE = 184;

const render = (file: string, look?: StickerLook): Picture => {
    const source = `data:image/png;base64,${readFileSync(file).toString('base64')}`;
    return sticker(`<image width="256" height="256" href="${source}"/>`, { size: SIZE, rim: 6, pad: 10, ...look });
};

/** Whether a name is that of an improved facility. These are always built, so they have no grey picture. */
const isBetter = (name: string) => /_[23]$/.test(name);

/** Returns the pictures of the school's models by name. */
export function readRenders(): Record<string, Picture> {
    const pictures: Record<string, Picture> = {};
    for (const file of filesBelow('content/renders').filter((one) => one.endsWith('.png'))) {
        const name = basename(file, '.png');
        if (/^(room_|staff_)/.test(name)) pictures[name] = render(file, { size: 240 });
        else if (name.startsWith('mod_finditem')) pictures[name.replace('mod_', 'mesh_')] = render(file);
        else {
            pictures[`${name}_orange`] = render(file);
            if (!isBetter(name)) pictures[`${name}_grey`] = render(file, { isGrey: true });
        }
    }
    return pictures;
}

/**
 * Returns aliases for renders. Screens append `_orange` for a selected facility and `_blue` for other built ones, but
 * both are the same picture.
 */
export const renderNames = (pictures: Record<string, Picture>) =>
    Object.fromEntries(
        Object.keys(pictures)
            .filter((name) => name.endsWith('_orange'))
            .flatMap((name) => {
                const stem = name.replace('_orange', '');
                return [[`${stem}_blue`, name], ...(isBetter(stem) ? [[`${stem}_grey`, name]] : [])];
            }),
    );
