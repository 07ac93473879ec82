/*
 * Tests the path search on small grids, both against a simple reference search on random terrain
 * and against expected paths written out by hand. `draw` turns rows of characters into a grid, and
 * `find` turns the output buffer into a plain array, goal first. Several tests search, change the
 * terrain and search again on one grid, so a cached field that outlived its terrain would show up
 * as an old path.
 */
import fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { searchCost } from './astar.reference';
import { AStarGrid, AStarGridMode } from './astar_grid';
import { buildStepGraph, DIAGONAL, layOutIds, STRAIGHT } from './step_graph';

const COLUMNS = 12;
const ROWS = 8;
const placeOf = (id: number) => [id % COLUMNS, Math.floor(id / COLUMNS)];

function draw(...lines: string[]) {
    const bytes = Uint8Array.from(lines.join(''), (char) => (char === '#' ? 0 : 16));
    const grid = new AStarGrid(lines.length, lines[0].length, AStarGridMode.NONE);
    grid.update_by_u8array(bytes);
    return grid;
}

function find(grid: AStarGrid, start: number, goal: number, max = 512) {
    const out = new Uint32Array(max);
    return [...out.subarray(0, grid.find(start, goal, out, max))];
}

/**
 * One point in four is blocked on average; 16 and 17 both count as walkable.
 */
const terrains = fc.array(fc.constantFrom(0, 16, 16, 17), { minLength: COLUMNS * ROWS, maxLength: COLUMNS * ROWS });
const ids = fc.nat(COLUMNS * ROWS - 1);

describe('AStarGrid', () => {
    it('finds a valid shortest path exactly if there is one', () => {
        fc.assert(
            fc.property(terrains, ids, ids, (bytes, start, goal) => {
                const terrain = Uint8Array.from(bytes);
                const grid = new AStarGrid(ROWS, COLUMNS, AStarGridMode.NONE);
                grid.update_by_u8array(terrain);
                const way = find(grid, start, goal);
                const graph = buildStepGraph(terrain, ROWS, COLUMNS, layOutIds(COLUMNS, false));
                const walkable = terrain[start] > 0 && terrain[goal] > 0;
                // `pointOf` gives -1 for blocked points, and if start and goal were both -1, the
                // reference would return cost 0 instead of undefined.
                const least = walkable ? searchCost(graph, graph.pointOf(start), graph.pointOf(goal)) : undefined;
                if (least === undefined) return way.length === 0;
                let cost = 0;
                for (let i = 1; i < way.length; i++) {
                    const [x0, z0] = placeOf(way[i - 1]);
                    const [x1, z1] = placeOf(way[i]);
                    expect(Math.max(Math.abs(x1 - x0), Math.abs(z1 - z0))).toBe(1);
                    // For a diagonal step these are the two points beside it; for a straight step
                    // they are its own two ends.
                    expect(terrain[x0 + z1 * COLUMNS] && terrain[x1 + z0 * COLUMNS]).toBeTruthy();
                    cost += x0 !== x1 && z0 !== z1 ? DIAGONAL : STRAIGHT;
                }
                return way[0] === goal && way[way.length - 1] === start && cost === least;
            }),
            { numRuns: 1000 },
        );
    });

    it('returns the same path regardless of earlier searches', () => {
        const map = ['......', '.##...', '......', '...##.', '......'];
        const fresh = find(draw(...map), 0, 29);
        const busy = draw(...map);
        // The last round already searches from 0 to 29, so the comparison below reads a cached
        // field.
        for (let goal = 0; goal < 30; goal++) find(busy, 29 - goal, goal);
        expect(find(busy, 0, 29)).toEqual(fresh);
    });

    it('cuts no corners, and returns nothing if the path is too long', () => {
        expect(find(draw('.#', '..'), 0, 3)).toEqual([3, 2, 0]);
        expect(find(draw('.#', '#.'), 0, 3)).toEqual([]);
        expect(find(draw('.....'), 0, 4, 4)).toEqual([]);
        expect(find(draw('.....'), 2, 2)).toEqual([2]);
    });

    it('avoids a new wall after the next update of the terrain', () => {
        const terrain = new Uint8Array(15).fill(16);
        const grid = new AStarGrid(3, 5, AStarGridMode.NONE);
        grid.update_by_u8array(terrain);
        expect(find(grid, 5, 9)).toEqual([9, 8, 7, 6, 5]);
        // The grid holds its own copy, so this takes effect only with the update below.
        terrain[7] = 0;
        grid.update_by_u8array(terrain);
        // Still five ids, for example 5, 1, 2, 3, 9: two diagonal steps lead around the wall.
        expect(find(grid, 5, 9)).toHaveLength(5);
        expect(find(grid, 5, 9)).not.toContain(7);
        expect(find(grid, 5, 7)).toEqual([]);
    });

    it('opens and closes single points', () => {
        const grid = new AStarGrid(4, 4, AStarGridMode.SCHOOL);
        expect(find(grid, 0, 5)).toEqual([]);
        for (const id of [0, 1, 4, 5]) grid.enable_index(id);
        expect(find(grid, 0, 5)).toEqual([5, 4, 1, 0]);
        grid.disable_node(0, 2);
        expect(find(grid, 0, 5)).toEqual([]);
        // 256 has a zero low byte, so these points would count as blocked if the values were cut
        // to 8 bits.
        grid.update_by_u16array(new Uint16Array(16).fill(256));
        expect(find(grid, 0, 5)).toEqual([5, 4, 1, 0]);
        grid.disable_index(4);
        // Column 4 is outside and must be ignored; the id formula would otherwise turn it into 8,
        // a point of another cell.
        grid.disable_node(0, 4);
        expect(find(grid, 0, 5)).toEqual([5, 7, 6, 3, 0]);
        grid.enable_node(0, 2);
        expect(find(grid, 0, 5)).toContain(4);
    });

    it('supports the layout with four ids per cell', () => {
        const grid = new AStarGrid(4, 4, AStarGridMode.SCHOOL);
        grid.update_by_u8array(new Uint8Array(16).fill(16));
        expect(find(grid, 0, 15)).toEqual([15, 12, 3, 0]);
        // Ids 1 and 5 are two columns apart here, with 4 between them; row by row, they would be
        // neighbours.
        expect(find(grid, 1, 5)).toEqual([5, 4, 1]);
    });
});
