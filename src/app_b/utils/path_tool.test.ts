/*
 * Checks walking times, paths and the conversion between terrain ids and positions. One grid is
 * built before the tests and shared by them; the conversion functions fetch it by its default name
 * at each call. Most expected ids are derived from coordinates through `idAt`.
 */
import { makeGridDescription } from 'content/grid/data';
import { beforeAll, describe, expect, it } from 'vitest';
import { HexMap } from 'zu_common/hexmapruntime/hexmap';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { Ext, getCloserPoint, getSpecifyNeighbor, mutualConversion } from './path_tool';

const idAt = (x: number, z: number) => HexUtil.getMGrid()!.rayCasterTerrainIDWithWorldPos(x, 0, z);

beforeAll(() => {
    HexMap.GridMap.clear();
    HexUtil.createGridFormatByJson(makeGridDescription());
});

describe('paths', () => {
    const ext = new Ext();

    // Both axes are added up and rounded up to steps of 0.5: 0.3 counts as one step, 125 ms, and 1
    // + 1 makes four, 500 ms. The heights 3 and 0 differ to show that y has no effect.
    it.each([
        [0, 0, 0],
        [0.5, 0, 125],
        [1, 1, 500],
        [0.3, 0, 125],
        [-0.5, 0.5, 250],
    ])('a step of %f, %f takes %i ms', (dx, dz, time) => {
        expect(ext.getMoveTime([10 + dx, 3, 5 + dz], [10, 0, 5])).toBe(time);
    });

    it('lead from place to place, and nowhere from a place to itself or off the grid', () => {
        const grid = HexUtil.getMGrid()!;
        const path = ext.getPath(idAt(19, 24), idAt(20, -8.5), 'moveGrid', grid, 512);
        expect([path[0], path.at(-1)].map((place) => [place![0], place![2]])).toEqual([
            [19, 24],
            [20, -8.5],
        ]);
        expect(ext.getPath(idAt(19, 24), idAt(19, 24), 'moveGrid', grid, 512)).toEqual([]);
        expect(ext.getPath(idAt(19, 24), 3, 'moveGrid', grid, 512)).toEqual([]);
    });
});

describe('places', () => {
    it('turn into positions and back, for every place of the school', () => {
        // The loop sits inside the test because the grid doesn't exist yet when the tests are
        // collected, so `it.each` couldn't list its places.
        for (const { terrainID, position } of HexUtil.getMGrid()!.list) {
            expect(mutualConversion(position, true)).toBe(terrainID);
            expect(mutualConversion(terrainID, false)).toEqual([position[0], 0, position[2]]);
        }
    });

    it('exist only at the points of the grid', () => {
        const { position } = HexUtil.getMGrid()!.list[0];
        expect(mutualConversion([position[0] + 0.1, 0, position[2]], true)).toBeNull();
        expect(mutualConversion(3, false)).toBeNull();
        expect(mutualConversion([1e4, 0, 1e4], true)).toBeNull();
    });

    it('have neighbours one cell further along either axis', () => {
        // Ids of adjacent cells along x differ by 4, hence 10 + 4 * 1 = 14. Along z the difference
        // is 4 times the grid's `cellWidth`.
        expect(getSpecifyNeighbor(10, 1, 0)).toBe(14);
        expect(getSpecifyNeighbor(10)).toBe(10);
        expect(getSpecifyNeighbor(idAt(25, -22), 0, 1)).toBe(idAt(25, -21));
        expect(getSpecifyNeighbor(idAt(30, 10.5), -1)).toBe(idAt(29, 10.5));
    });

    it('the nearer of two is chosen, the second one on a tie, and the first valid id outside the grid', () => {
        // The distances from the start are 1, 4 and 1, which gives both a clear winner and a tie.
        const [start, near, far, asNear] = [idAt(19, 24), idAt(19, 23), idAt(19, 20), idAt(18, 24)];
        expect(getCloserPoint(start, near, far)).toBe(near);
        expect(getCloserPoint(start, far, near)).toBe(near);
        expect(getCloserPoint(start, near, asNear)).toBe(asNear);
        // Id 3 has no place, so no distances are compared and `a || b` decides: `near` comes
        // first, while 0 is falsy and yields to 3.
        expect([getCloserPoint(start, near, 3), getCloserPoint(start, 0, 3)]).toEqual([near, 3]);
    });
});
