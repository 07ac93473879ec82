import type { Box, Piece, Spot } from './form';

/** Floor that a model covers, relative to its node, before rotation. Pieces without a footprint don't block people. */
export const footprints: Record<string, Box[]> = {
    cladesk: [[-0.58, -1.03, 0.58, -0.29]],
    clatable: [[-0.6, -0.35, 0.6, 0.35]],
    clawaterdis: [[-0.25, -0.25, 0.25, 0.25]],
    clatrash: [[-0.2, -0.2, 0.2, 0.2]],
    claplants: [[-0.25, -0.25, 0.25, 0.25]],
    lockers: [[-0.9, -0.3, 0.9, 0.3]],
    cancookben: [
        [1, -0.4, 7.1, 0.4],
        [0.7, -2.9, 7.1, -2.1],
    ],
    canitem01: [[-0.7, -0.3, 0.7, 0.3]],
    canitem02: [[-0.7, -0.3, 0.7, 0.3]],
    cantable: [[-0.85, -0.74, 0.85, 0.74]],
    fintable: [[-1.2, -0.35, 1.2, 0.35]],
    fin01_shelf: [[-1.5, -0.35, 1.3, 0.1]],
    fin01_sofa: [[-0.9, -0.4, 1.1, 0.3]],
    offdesk: [[-0.58, -1.03, 0.58, -0.29]],
    off01_shelf: [[-2.3, -0.35, 2, 0.15]],
    off01_copier: [[-0.6, -0.3, 0.6, 0.4]],
    shocashier: [[-0.8, -0.45, 0.8, 0.45]],
    shofridge: [[-1.2, -0.35, 1.2, 0.35]],
    shooven: [[-0.6, -0.35, 0.6, 0.35]],
    sho01_shelf: [[-3.8, -0.4, 4.8, 0.2]],
    sho01_island: [[-1.4, -0.5, 1.4, 0.5]],
    lib01_shujia: [[-0.85, -1.35, 0.85, -0.85]],
    lib01_readers: [[-1.6, -0.7, 1.6, 0.7]],
    was01_toilets: [[-0.35, -0.85, 0.35, -0.35]],
    was01_urinal: [[-0.25, -0.87, 0.25, -0.57]],
    was01_washbasin: [[-0.45, -0.75, 0.45, -0.35]],
    par01_chair: [[-0.7, -0.3, 0.7, 0.3]],
    par01_pool: [[-2.2, -2.2, 2.2, 2.2]],
    gamdesk: [[-0.6, -1.1, 0.6, -0.3]],
    cla01_garden: [[-1.75, -1.1, 2.3, 0.7]],
    can01_garden: [[-5.75, -2.75, 5.75, 2.75]],
};

/** Rotates a position by a multiple of 90 degrees, as the engine rotates a node about y. */
export function turned([x, z]: Spot, degrees: number): Spot {
    const quarter = (((degrees / 90) % 4) + 4) % 4;
    return (
        [
            [x, z],
            [z, -x],
            [-x, -z],
            [-z, x],
        ] as Spot[]
    )[quarter]!;
}

/** Boxes that a piece covers, relative to the root of its room. */
export function coversOf({ model, at, turn }: Piece): Box[] {
    return (footprints[model] ?? []).map(([west, north, east, south]) => {
        const [a, b] = [turned([west, north], turn), turned([east, south], turn)];
        return [
            at[0] + Math.min(a[0], b[0]),
            at[1] + Math.min(a[1], b[1]),
            at[0] + Math.max(a[0], b[0]),
            at[1] + Math.max(a[1], b[1]),
        ];
    });
}
