/*
 * Tests the allocator that hands out rectangles in the atlas, once with fixed sizes and once with
 * random sequences of adding and removing. Both tests go by the returned rectangles alone, so they
 * hold for any way of packing.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { type Rect, Shelves } from './shelves';

const LARGE = 200;
const SMALL = 100;
const SIZE = 2048;

test('the whole square can be used again after labels of another size were removed', () => {
    const shelves = new Shelves(SIZE);
    const fill = (size: number) => {
        const rects: Rect[] = [];
        for (let rect = shelves.take(size, size); rect; rect = shelves.take(size, size)) rects.push(rect);
        return rects;
    };
    // 2048 / 200 leaves room for 10 per row, so 100 large labels; small ones fit 20 per row, so
    // 400. The last round needs all the space of the small ones back.
    for (const [size, max] of [LARGE, SMALL, LARGE].map((one) => [one, Math.floor(SIZE / one) ** 2])) {
        const crowd = fill(size);
        expect(crowd).toHaveLength(max);
        for (const rect of crowd) shelves.giveBack(rect);
    }
});

test('no two labels overlap while labels are added and removed', () => {
    // The comparisons are strict, so labels that merely touch, such as one ending at 100 and one
    // starting there, don't overlap.
    const overlap = (a: Rect, b: Rect) => a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
    const isInside = ({ x, y, w, h }: Rect) => x >= 0 && y >= 0 && x + w <= SIZE && y + h <= SIZE;
    // `leaves` is the index of the label to remove. If fewer labels are shown, that step removes
    // none, so the atlas can fill up.
    const step = fc.record({ size: fc.constantFrom(SMALL, LARGE, 330), leaves: fc.nat(40) });
    fc.assert(
        fc.property(fc.array(step, { maxLength: 200 }), (steps) => {
            const shelves = new Shelves(SIZE);
            const shown: Rect[] = [];
            for (const { size, leaves } of steps) {
                const rect = shelves.take(size, size);
                // A full atlas is a valid outcome: without a rectangle there is nothing to check.
                if (rect && (!isInside(rect) || shown.some((other) => overlap(rect, other)))) return false;
                if (rect) shown.push(rect);
                if (leaves < shown.length) shelves.giveBack(shown.splice(leaves, 1)[0]);
            }
            return true;
        }),
    );
});
