import { existsSync, readFileSync } from 'node:fs';
import type { Look } from './people';

export const photoFolder = 'content/portraits';

/** Head and shoulders in a square, or the whole figure in a box nearly twice as high as wide. */
export type Cut = 'bust' | 'figure';

/** Portraits of 3D models that images use, by name. `photoOf` adds them, and `npm run pictures` renders them. */
export const requestedPhotos = new Map<string, { cut: Cut; look: Look }>();

/** Returns the rendered portrait of a person as SVG, or undefined if its file doesn't exist yet. */
export function photoOf(cut: Cut, look: Look, height: number): string | undefined {
    const { hair, behind, color, extra, mood = 'calm', dress, isCook } = look;
    const name = [cut, isCook && 'cook', hair, behind, color, extra, mood, dress?.slice(1)].filter(Boolean).join('-');
    requestedPhotos.set(name, { cut, look });
    const file = `${photoFolder}/${name}.png`;
    if (!existsSync(file)) return undefined;
    const source = `data:image/png;base64,${readFileSync(file).toString('base64')}`;
    return `<image width="256" height="${height}" href="${source}"/>`;
}
