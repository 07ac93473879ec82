import { road } from 'content/campus/land';
import { trees as planted } from 'content/campus/trees';
import { type Copy, leafShade, type Part } from 'content/models/kit/model';
import { padBelow } from 'content/models/kit/pad';
import { seeded } from 'content/models/kit/random';
import type { Box } from 'content/rooms/form';
import { LAWN } from './gardens';
import { patches } from './lawn';
import { buildings, within, yard } from './places';
import { type Crown, tree } from './plants';
import { copiesByRegion } from './regions';

const crowns: Record<string, Crown> = {
    round: {
        height: 2.5,
        radius: 1.05,
        seed: 5,
        leaves: ['#3E9A52', '#6CC64B', '#B9E85F'],
        flakes: ['#B9E85F', '#B9E85F', '#6CC64B'],
    },
    deep: {
        height: 2.15,
        radius: 0.9,
        seed: 23,
        leaves: ['#2F8F62', '#52B85E', '#93DB5B'],
        flakes: ['#93DB5B', '#93DB5B', '#52B85E'],
    },
    cherry: {
        height: 2.35,
        radius: 1,
        seed: 11,
        leaves: ['#F07FA6', '#FFA9C3', '#FFDCE6'],
        flakes: ['#FFFFFF', '#FFE3EA', '#FF8FB0'],
    },
    golden: {
        height: 2.3,
        radius: 1,
        seed: 41,
        leaves: ['#8CB53A', '#C5DB4E', '#F3EF7C'],
        flakes: ['#FFF7A0', '#F3EF7C', '#C5DB4E'],
    },
};

type Stand = [x: number, z: number, kind: string, scale: number];

const wild: Box = [-72, -67, 89, 49];

/** Random groves outside the school, where the lawn would look empty otherwise. */
function groves(): Stand[] {
    const random = seeded(2024);
    const stands: Stand[] = [];
    const known = planted.map(([x, z]) => [x, z]);
    for (let tries = 0; tries < 900 && stands.length < 70; tries++) {
        const [x, z] = [wild[0] + random() * (wild[2] - wild[0]), wild[1] + random() * (wild[3] - wild[1])];
        const isFree = !within(x, z, yard, 3) && !within(x, z, road, 8) && !buildings.some((b) => within(x, z, b, 5));
        if (!isFree || patches(x * 0.12, z * 0.12) < 0.5 || known.some(([a, b]) => Math.hypot(a - x, b - z) < 2.6))
            continue;
        known.push([x, z]);
        stands.push([x, z, random() > 0.78 ? 'cherry' : 'round', 0.95 + random() * 0.25]);
    }
    return stands;
}

export function woods(): Part[] {
    const stands: Stand[] = [...planted, ...groves()];
    const kindOf = ([x, z, kind]: Stand) => (kind === 'round' && (Math.abs(x * 3 + z) | 0) % 3 === 0 ? 'deep' : kind);
    const trees = Object.entries(crowns).flatMap(([kind, crown]) =>
        [false, true].flatMap((isFar) =>
            copiesByRegion(
                {
                    name: `tree_${kind}${isFar ? '_far' : ''}`,
                    shape: tree(crown, isFar),
                    shading: leafShade,
                    still: true,
                },
                stands
                    .filter((stand) => kindOf(stand) === kind && isFar === !within(stand[0], stand[1], yard, 6))
                    .map(([x, z, , scale]) => ({ at: [x, LAWN, z], scale })),
            ),
        ),
    );
    const { at: _at, scale: _scale, instanceID: _id, ...pad } = padBelow(1, 1, 0, 0, 'pad_round');
    const pads = stands.map(
        ([x, z, , scale]): Copy => ({ at: [x, LAWN + 0.008, z], scale: [2.3 * scale, 1, 2.3 * scale] }),
    );
    return [...trees, { ...pad, name: 'pad_tree', copies: pads }];
}
