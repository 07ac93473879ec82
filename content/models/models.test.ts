import type { Part } from 'content/models/kit/model';
import { modelIds } from 'content/prefabs/table';
import { footprints } from 'content/rooms/furniture';
import { expect, test } from 'vitest';
import { models } from './all';
import { circle, plate } from './kit/flat';

const withChildren = (parts: Part[]): Part[] => parts.flatMap((part) => [part, ...withChildren(part.children ?? [])]);

test('there is a model for every id in the prefabs, except for people', () => {
    const missing = modelIds().filter((id) => !id.startsWith('mod_') && !models[id]);
    expect(missing).toEqual([]);
});

test('a plate has no gaps between its faces and its edge', () => {
    const { positions, triangles } = plate(circle(1, 6), 0.2, 0.05, '#FFFFFF');
    const trianglesAt = new Map<string, number>();
    triangles.forEach((corner, i) => {
        const next = triangles[i % 3 === 2 ? i - 2 : i + 1];
        const side = [corner, next].map((vertex) => positions[vertex].join()).sort();
        trianglesAt.set(side.join(' to '), (trianglesAt.get(side.join(' to ')) ?? 0) + 1);
    });
    expect([...trianglesAt].filter(([, count]) => count !== 2)).toEqual([]);
});

test('furniture fills the footprint that people avoid', () => {
    const wrong = Object.entries(footprints).flatMap(([base, boxes]) =>
        [base, `${base}_2`, `${base}_3`].filter((id) => {
            const places = models[id]?.()
                .parts.flatMap(({ shape, material }) => (shape && !material ? shape.positions : []))
                .filter(([, y]) => y > 0.02 && y < 1.1);
            if (!places) return false;
            // The model must reach to within 0.25 of each side of its box.
            return boxes.some(([west, north, east, south]) => {
                const inside = places.filter(
                    ([x, , z]) => x > west - 0.15 && x < east + 0.15 && z > north - 0.15 && z < south + 0.15,
                );
                const [xs, zs] = [inside.map(([x]) => x), inside.map(([, , z]) => z)];
                const gaps = [
                    Math.min(...xs) - west,
                    east - Math.max(...xs),
                    Math.min(...zs) - north,
                    south - Math.max(...zs),
                ];
                return !inside.length || gaps.some((gap) => gap > 0.25);
            });
        }),
    );
    expect(wrong).toEqual([]);
});

test('no part of the ground is too large for the shadow map at the closest zoom', () => {
    const sizes = models.schoolbg01!().parts.flatMap(({ name, shape, still, copies = [{ at: [0, 0, 0] }] }) => {
        if (!still || !shape) return [];
        const spread = (axis: 0 | 2) => {
            const [low, high] = [Math.min, Math.max].map((pick) => pick(...shape.positions.map((at) => at[axis])));
            const ends = copies.flatMap(({ at, scale = 1 }) => {
                const factor = typeof scale === 'number' ? scale : scale[axis];
                return [at[axis] + low * factor, at[axis] + high * factor];
            });
            return Math.max(...ends) - Math.min(...ends);
        };
        return [{ name, width: spread(0), depth: spread(2) }];
    });
    expect(sizes.length).toBeGreaterThan(20);
    expect(sizes.filter(({ width, depth }) => width > 27 || depth > 33)).toEqual([]);
});

test('clips only animate existing parts, and loops end where they began', () => {
    const loops = /^eff_(tips01|tishi|begin02|building01|shuijiao|money01|cook|songqian|sce|finditemshow|dadouyanwu)$/;
    for (const [id, create] of Object.entries(models)) {
        const { parts, clips = [] } = create();
        const names = new Set(withChildren(parts).map(({ name }) => name));
        for (const { name, tracks } of clips) {
            for (const { part, path, times, values } of tracks) {
                expect(names, `${id}, ${name}`).toContain(part);
                expect(times).toHaveLength(values.length);
                if (!loops.test(name) || path === 'rotation') continue;
                const jump = Math.max(...values[0].map((value, i) => Math.abs(value - values.at(-1)![i])));
                expect(jump, `${name}: ${part} jumps when the clip begins again`).toBeLessThan(0.02);
            }
        }
    }
});

test('the cup of the principal’s skill disappears while the students still cheer behind it', () => {
    const [{ tracks }] = models.eff_shifangjineng!().clips!;
    const sizes = tracks.filter(({ path }) => path === 'scale').map(({ part, values }) => [part, values.at(-1)![0]]);
    expect(sizes.filter(([, size]) => Number(size) > 0.01)).toEqual([]);
});
