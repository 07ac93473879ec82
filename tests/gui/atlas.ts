/*
 * Supplies the picture atlases for the drawing scenes. `stickers` draws one canvas per name, and
 * `pack` copies such a map onto a single canvas, registers that as a texture under `path` and
 * returns where each picture lies. Scenes name the texture by its path and turn the places into
 * clips.
 */
import type { Document } from 'zu_gui/engine/document';

type Drawable = HTMLImageElement | HTMLCanvasElement;

/** Pictures on one texture, as in the game's atlases. */
export type Atlas = { path: string; size: number; places: Map<string, { x: number; y: number; w: number; h: number }> };

const GAP = 4;

export function pack(document: Document, path: string, pictures: Map<string, Drawable>, size = 2048): Atlas {
    const canvas = Object.assign(window.document.createElement('canvas'), { width: size, height: size });
    const context = canvas.getContext('2d')!;
    const atlas: Atlas = { path, size, places: new Map() };
    let x = GAP;
    let y = GAP;
    let row = 0;
    for (const [name, picture] of pictures) {
        const { width: w, height: h } = picture;
        // Rows fill from left to right in the order of the map. With the default size, ten
        // pictures of 120 px leave room for five of 148 px; a sixth would start at x = 2004 and
        // cross 2048, so it goes to x = 4, y = 156.
        if (x + w + GAP > size) {
            x = GAP;
            y += row + GAP;
            row = 0;
        }
        context.drawImage(picture, x, y);
        atlas.places.set(name, { x, y, w, h });
        x += w + GAP;
        row = Math.max(row, h);
    }
    document.createTextureRes(path, size, size, canvas, 1, -1, size * size * 4);
    return atlas;
}

/** Draws a placeholder for each name: a coloured sticker with white marks. */
export function stickers(names: string[], size: number, radius: number): Map<string, Drawable> {
    return new Map(
        names.map((name, i) => {
            const canvas = Object.assign(window.document.createElement('canvas'), { width: size, height: size });
            const context = canvas.getContext('2d')!;
            const block = (inset: number, color: string) => {
                context.fillStyle = color;
                context.beginPath();
                // The radius shrinks with the inset, which keeps the corners concentric.
                // `roundRect` throws for a negative radius.
                context.roundRect(inset, inset, size - inset * 2, size - inset * 2, Math.max(0, radius - inset));
                context.fill();
            };
            block(0, '#5c3a21');
            block(2, '#fffdf6');
            block(7, `hsl(${i * 67} 75% 66%)`);
            context.fillStyle = '#fffdf6';
            context.fillRect(radius, radius, size / 8, size / 8);
            for (const side of [10, size - 14]) {
                context.fillRect(size / 2 - 2, side, 4, 4);
                context.fillRect(side, size / 2 - 2, 4, 4);
            }
            return [name, canvas];
        }),
    );
}
