/*
 * Checks grids through the path a caller takes: `build` registers a description, gets the grid
 * back by name, and the tests compare terrain ids, positions, neighbours, rings and walks. Most
 * cases run on axis-aligned squares with edges enabled, where a cell owns four ids; turned squares
 * and hexagons follow in shorter form. Expected ids come from `idOf`, which repeats the numbering
 * independently of the grid classes. All grids share one name and one registry, so the registry
 * has to be emptied between tests.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { HexCoordinates } from './hex_coordinates';
import type { CellRow } from './hexcell';
import type { GridDescription, HexGrid } from './hexgrid';
import { HexMap } from './hexmap';
import { HexMapTools } from './hexmap_tools';
import { HexUtil } from './hexutil';
import { Parame } from './parame';

const WIDTH = 100;
/**
 * Terrain id of a place: four ids per cell, rows of 400 ids starting at z = 29. Bit 0 of `slot`
 * moves half a cell along x, bit 1 half a cell along z. For (12, 40) this gives 4 * (11 * 100 +
 * 12) = 4448; its +x edge is 4449.
 */
const idOf = (x: number, z: number, slot = 0) => 4 * ((z - 29) * WIDTH + x) + slot;

/**
 * The default terrain has 100 columns * 71 rows * 4 places = 28400 zero bytes, so nothing is
 * walkable until a test passes cells or bytes. Changed bounds need terrain of a matching length.
 */
function build(change: Partial<GridDescription> = {}): HexGrid {
    const cfg: GridDescription = {
        name: 'moveGrid',
        isHex: false,
        isRotate: true,
        cellSize: 1,
        enableEdge: true,
        cellEdge: 0.2,
        minX: 0,
        maxX: 99,
        minZ: 29,
        maxZ: 99,
        terrainData: new Array(28400).fill(0),
        position: [0, 0, 0],
        cells: [],
        ...change,
    };
    HexUtil.createGridFormatByJson(cfg);
    return HexUtil.getMGrid(cfg.name) as HexGrid;
}

/**
 * Builds a short row. `slot` shifts the position and the terrain id but not the indices, so the
 * four places of one cell get the same name and the last one added wins in `map`.
 */
const cell = (x: number, z: number, slot = 0, keys: string[] = [], values: string[] = []): CellRow => [
    idOf(x, z, slot),
    x + (slot & 1) / 2,
    z + (slot >> 1) / 2,
    [keys, values],
    x,
    z,
    1,
];

// Without this, `build` would hand a later test the grid of an earlier one, since a taken name is
// not replaced.
afterEach(() => HexMap.GridMap.clear());

describe('the grid that characters walk on', () => {
    // An edge belongs to the cell on its lower side: 11.55 lies in cell 12 but hits its -x edge,
    // which is slot 1 of cell 11, so 4 * 1111 + 1 = 4445.
    it.each([
        [12, 40, 4448],
        [0.4, 40.1, 4400],
        [12.45, 40, 4449],
        [11.55, 40, 4445],
        [12.45, 40.45, 4451],
        [12, 39.55, 4050],
        [11.5, 40, 4445],
        [11.55, 39.55, 4047],
        [11.55, 40.45, 4447],
    ])('finds the terrain id under %f, %f', (x, z, id) => {
        expect(build().rayCasterTerrainIDWithWorldPos(x, 0, z)).toBe(id);
    });

    it('finds the id of the part that a position hits within its cell', () => {
        const grid = build();
        // With an edge share of 0.2 the inner part ends at 0.4, so the values lie on and beside
        // that limit. Halves round up: 0.5 belongs to cell 1 with offset -0.5.
        const values = [-0.5, -0.4, -0.39, 0, 0.1, 0.4, 0.41, 0.5, 0.6];
        for (const x of values) {
            for (const z of values.map((value) => value + 30)) {
                HexCoordinates.FormatBaseCellFromPixelPosition(x, 0, z, 1, false, true);
                const [ix, , iz] = HexCoordinates.TempBaseCell;
                const hit = HexCoordinates.CheckHitCellType(x - ix, 0, z - iz, 0.2, 1, false, true);
                expect(grid.rayCasterTerrainIDWithWorldPos(x, 0, z)).toBe(
                    grid.getTerrrainIDByCellAndType(ix, 0, iz, hit),
                );
            }
        }
    });

    it('returns a position for every id that leads back to it, also for a grid away from the origin', () => {
        const grid = build({ position: [-35, 2, -62] });
        expect(grid.getPositionByTerrainID(idOf(12, 40, 3))).toEqual([-22.5, 2, -21.5]);
        // Steps of 7 visit all four slots in turn. The negative ids belong to rows below `minZ`:
        // -1400 is cell (50, 25).
        for (let id = -1400; id < 28400; id += 7) {
            const [x, y, z] = grid.getPositionByTerrainID(id) as number[];
            expect(grid.rayCasterTerrainIDWithWorldPos(x, y, z)).toBe(id);
        }
    });

    it('returns the neighbours of each kind of id from -z to +z, each row from -x to +x', () => {
        const grid = build();
        // The row z = 20 lies below `minZ` and gives negative ids, so the neighbour arithmetic is
        // also checked there.
        for (const id of [0, 1, 2, 3].flatMap((slot) => [idOf(12, 40, slot), idOf(12, 20, slot)])) {
            const [x, , z] = grid.getPositionByTerrainID(id) as number[];
            const near: number[] = [];
            grid.getNearTerrainIDByTerrainID(id, near);
            const places = near.map((id) => grid.getPositionByTerrainID(id) as number[]);
            // Differences are doubled because neighbouring places are half a cell apart.
            expect(places.map(([nx, , nz]) => [(nx - x) * 2, (nz - z) * 2])).toEqual([
                [-1, -1],
                [0, -1],
                [1, -1],
                [-1, 0],
                [1, 0],
                [-1, 1],
                [0, 1],
                [1, 1],
            ]);
        }
    });

    it('collects the ids inside a rectangle, its border included', () => {
        const out: number[] = [];
        build().computeContainTerrains([11.5, 12.5, 39.5, 40.5], 0, out);
        // Three by three places at half steps; 4047 is the corner at (11.5, 39.5).
        expect(out).toEqual([4047, 4050, 4051, 4445, 4447, 4448, 4449, 4450, 4451]);
    });

    it('lists each cell around a cell once', () => {
        const cells = [];
        for (let x = 10; x < 15; x++) for (let z = 38; z < 43; z++) cells.push(cell(x, z));
        const grid = build({ cells });
        const centre = grid.searchBaseCellWithShareInfo(12, 0, 40);
        if (!centre) throw new Error('no cell');
        // The 5 by 5 block ends two steps from its centre, so the list for distance 3 exists but
        // is empty.
        expect(grid.searchBaseCellsByDistance(centre, 3).map((ring) => ring.length)).toEqual([1, 8, 16, 0]);
        expect(grid.searchBaseCellsByDistance(centre, 0)).toEqual([]);
    });

    it('makes every id with a cell walkable, but keeps bytes that are set', () => {
        const terrainData = new Array(28400).fill(0);
        // Any byte other than 0 is kept when a cell is added; only 0 becomes 16.
        terrainData[idOf(13, 40)] = 48;
        const grid = build({ terrainData, cells: [cell(12, 40), cell(13, 40)] });
        expect([idOf(12, 40), idOf(13, 40), idOf(14, 40)].map((id) => grid.getTerrainInfo(id))).toEqual([16, 48, 0]);
    });

    it('lists cells by attribute in the order of their rows, also after a value has changed', () => {
        const cells = [3, 1, 2].map((x) => cell(x, 40, 0, ['typeId'], ['leftPoint']));
        const grid = build({ cells });
        const listed = grid.searchWithKeyValue('typeId', 'leftPoint');
        expect(listed?.map(({ position }) => position[0])).toEqual([3, 1, 2]);
        expect(grid.list[0].modifyData('typeId', 'away')).toBe(true);
        expect(grid.list[0].modifyData('colour', 'red')).toBe(false);
        expect(grid.list.map((one) => one.readData('typeId'))).toEqual(['away', 'leftPoint', 'leftPoint']);
        // Still three, because the index is filled when cells are added and `modifyData` leaves it
        // alone.
        expect(grid.searchWithKeyValue('typeId', 'leftPoint')).toHaveLength(3);
    });

    it('finds a path from start to goal, and around a wall that was added to the terrain', () => {
        // Sixteen places, from (10, 39) to (11.5, 40.5), the only walkable ones.
        const cells = [10, 11].flatMap((x) => [39, 40].flatMap((z) => [0, 1, 2, 3].map((slot) => cell(x, z, slot))));
        const grid = build({ cells });
        const walk = () => grid.findPath(idOf(10, 40), idOf(11, 40), 512).map(([x, , z]) => [x, z]);
        expect(walk()).toEqual([
            [10, 40],
            [10.5, 40],
            [11, 40],
        ]);
        // The path has three places, one more than the limit allows.
        expect(grid.findPath(idOf(10, 40), idOf(11, 40), 2)).toEqual([]);
        grid.modifyTerrainInfo(idOf(10, 40, 1), 0);
        // Five places mean a detour around the wall in straight steps; cutting diagonally past it
        // would take only three.
        expect(walk()).toHaveLength(5);
        expect(walk()).not.toContainEqual([10.5, 40]);
        expect(grid.astarPositions(idOf(10, 40), idOf(10, 40), 512)).toEqual([]);
        // (50, 50) has no cell, so its byte is 0 and it cannot be reached.
        expect(grid.astarPositions(idOf(10, 40), idOf(50, 50), 512)).toEqual([]);
        expect(grid.modifyTerrainInfo(1, 256)).toBeUndefined();
    });

    it('reads the long form of a row', () => {
        const row: CellRow = [0, 0, 0, 5, [3, 0, 5, 4, 0, 5], 0, 0, [3.5, 0, 5], [1, 1, 1], [], []];
        const grid = build({ cells: [row] });
        // The name joins the indices of both owners. Type 0 becomes 1, and size 0 falls back to
        // the cell size of the grid.
        expect(grid.searchWithID('[3,0,5,4,0,5]')).toMatchObject({ terrainID: 5, cellType: 1, size: 1 });
    });

    it('keeps the first grid of a name', () => {
        const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
        const first = build();
        expect(build({ cellSize: 2 })).toBe(first);
        expect(warn.mock.calls).toEqual([['重复的 Grid 名称 moveGrid']]);
        warn.mockRestore();
    });
});

describe('the other lattices', () => {
    it('rotated squares: positions lead back to their ids', () => {
        // The holes of `new Array(400)` become zero bytes; 400 is 10 * 10 cells * 4 places.
        const grid = build({ isRotate: false, minX: 0, maxX: 9, minZ: 0, maxZ: 9, terrainData: new Array(400) });
        for (let id = 0; id < 400; id++) {
            const [x, y, z] = grid.getPositionByTerrainID(id) as number[];
            expect(grid.rayCasterTerrainIDWithWorldPos(x, y, z)).toBe(id);
        }
        const out: number[] = [];
        grid.computeContainTerrains([-0.1, 0.1, -0.1, 0.1], 0, out);
        expect(out).toEqual([0]);
    });

    it('hexagons: rings hold six cells for each step outwards', () => {
        const cells: CellRow[] = [];
        for (let x = -3; x <= 3; x++) {
            for (let z = -3; z <= 3; z++) {
                // The three indices must add up to 0. Distance is the largest of their absolute
                // differences, so (1, -2, 1) is two steps from the centre.
                cells.push([0, 0, 0, cells.length, [x, -x - z, z], 1, 1, [0, 0, 0], [1, 1, 1], [], []]);
            }
        }
        const grid = build({ isHex: true, cells });
        const centre = grid.searchBaseCellWithShareInfo(0, 0, 0);
        if (!centre) throw new Error('no cell');
        expect(grid.searchBaseCellsByDistance(centre, 2).map((ring) => ring.length)).toEqual([1, 6, 12]);
        // Hexagon edges and corners have no entry among the shared places of squares, so the cell
        // itself is the sole owner.
        for (const hit of [Parame.RHexEdgeType1, Parame.HexPointType4]) {
            HexCoordinates.FormatShareOwnerListWithTypeS(3, 0, 5, hit);
            expect(HexCoordinates.TempShareOwnerList).toEqual([3, 0, 5]);
        }
    });
});

it('rotates rectangles and points', () => {
    const [x0, x1, z0, z1] = HexMapTools.rotateAABB([0, 2, 0, 0], Math.PI / 2);
    // Rounding removes the tiny remainder of cos(π / 2), and adding 0 turns -0 into 0, which
    // `toEqual` tells apart.
    expect([x0, x1, z0, z1].map((value) => Math.round(value) + 0)).toEqual([0, 0, -2, 0]);
    const out = [0, 0];
    HexMapTools.rotatePos(0, 1, 1, 0, false, out);
    expect(out).toEqual([0, 1]);
});
