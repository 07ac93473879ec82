/** A colour as one number, 0xAABBGGRR: the byte order of vertex colours. */
export type Ink = number;

const byte = (part: number) => Math.max(0, Math.min(255, Math.round(part * 255)));

/** Packs channels from 0 to 1; values outside are clamped. */
export const ink = (r: number, g: number, b: number, a: number): Ink =>
    ((byte(a) << 24) | (byte(b) << 16) | (byte(g) << 8) | byte(r)) >>> 0;

export const alphaOf = (color: Ink) => color >>> 24;

export const fade = (color: Ink, share: number): Ink =>
    ((color & 0xffffff) | (Math.round((color >>> 24) * share) << 24)) >>> 0;

export function mix(from: Ink, to: Ink, share: number): Ink {
    if (from === to || share <= 0) return from;
    if (share >= 1) return to;
    let out = 0;
    for (let shift = 0; shift < 32; shift += 8) {
        const a = (from >>> shift) & 255;
        const b = (to >>> shift) & 255;
        out |= Math.round(a + (b - a) * share) << shift;
    }
    return out >>> 0;
}
