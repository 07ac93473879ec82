import type { Material } from 'content/models/kit/model';
import type { Solid } from './solid';

/** Mesh data of one shape, as it is stored in a model file. */
export interface Packed {
    positions: Float32Array;
    /** Missing for the materials PAD, GLOW and NIGHT. */
    normals?: Int8Array;
    /** Three bytes per vertex, or four, with the opacity, for the materials PAD, GLOW and NIGHT. */
    colours: Uint8Array;
    /** Texture coordinates in a picture. In the material `BASE`, u says how a vertex is lit (`Lit`). */
    uvs?: Uint8Array;
    indices: Uint16Array | Uint32Array;
}

const byte = (x: number) => Math.round(Math.min(1, Math.max(0, x)) * 255);

/** Returns texture coordinates that stretch a picture over a flat shape. Seen from the front, +x points to the left. */
function pictureUvs(positions: Float32Array, fromTop: boolean): number[] {
    const [xs, ys] = [0, 1].map((axis) => positions.filter((_, i) => i % 3 === axis));
    const share = (value: number, all: Float32Array) =>
        (value - Math.min(...all)) / (Math.max(...all) - Math.min(...all) || 1);
    return Array.from(xs, (x, i) => [1 - share(x, xs), fromTop ? 1 - share(ys[i], ys) : share(ys[i], ys)]).flat();
}

export function weld(solid: Solid, material: Material): Packed {
    const { positions, normals, colours, opacities, lits, indices } = solid;
    const known = new Map<string, number>();
    const kept: number[] = [];
    const vertices = Array.from(indices, (i) => {
        const key = [
            ...positions.subarray(i * 3, i * 3 + 3),
            ...normals.subarray(i * 3, i * 3 + 3).map((x) => Math.round(x * 60)),
            ...colours.subarray(i * 3, i * 3 + 3).map(byte),
            byte(opacities[i]),
            lits[i],
        ].join();
        let vertex = known.get(key);
        if (vertex === undefined) {
            vertex = kept.push(i) - 1;
            known.set(key, vertex);
        }
        return vertex;
    });

    const triangles: number[] = [];
    for (let i = 0; i < vertices.length; i += 3) {
        const [a, b, c] = vertices.slice(i, i + 3);
        if (a !== b && b !== c && a !== c) triangles.push(a, b, c);
    }
    return pack(solid, material, kept, triangles);
}

/** Packs the given vertices of a solid, by default all of them. */
export function pack(
    solid: Solid,
    material: Material,
    kept = [...solid.lits.keys()],
    triangles: ArrayLike<number> = solid.indices,
): Packed {
    const isPicture = material === 'eff_icon_mat' || material === 'PICTURE';
    const seeThrough = material !== 'BASE' && !isPicture;
    const { positions, normals, colours, opacities, lits } = solid;
    const take = (size: number, valueOf: (vertex: number, k: number) => number) => {
        const values: number[] = [];
        for (const vertex of kept) for (let k = 0; k < size; k++) values.push(valueOf(vertex, k));
        return values;
    };
    const places = new Float32Array(take(3, (i, k) => positions[i * 3 + k]));
    // u is `lit` / 8, and v is unused.
    const kinds = () => take(2, (i, k) => (k ? 0 : lits[i] / 8));
    // v begins at the bottom in the atlas, and at the top in single pictures.
    const uvs = isPicture ? pictureUvs(places, material === 'PICTURE') : material === 'BASE' ? kinds() : undefined;
    return {
        positions: places,
        normals: seeThrough ? undefined : new Int8Array(take(3, (i, k) => Math.round(normals[i * 3 + k] * 127))),
        colours: new Uint8Array(take(seeThrough ? 4 : 3, (i, k) => byte(k < 3 ? colours[i * 3 + k] : opacities[i]))),
        uvs: uvs && new Uint8Array(uvs.map(byte)),
        indices: kept.length < 65536 ? new Uint16Array(triangles) : new Uint32Array(triangles),
    };
}
