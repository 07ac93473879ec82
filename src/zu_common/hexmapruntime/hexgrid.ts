import { AStarGrid, AStarGridMode } from 'engine/path/astar_grid';
import { HexCoordinates } from './hex_coordinates';
import { type CellRow, HexCell, type Position } from './hexcell';
import type { Rectangle } from './hexmap_tools';
import type { Parame } from './parame';

/** Description of a grid as in its file, after the attributes of the cells have been filled in. */
export interface GridDescription {
    name: string;
    isHex: boolean;
    /** Square cells: whether they lie along the x and z axes; otherwise they are turned by 45 degrees. */
    isRotate: boolean;
    cellSize: number;
    /** Whether every cell also has places on its +x edge, its +z edge and the corner between them. */
    enableEdge?: boolean;
    cellEdge: number;
    minX: number;
    maxX: number;
    minZ: number;
    maxZ: number;
    terrainData?: ArrayLike<number>;
    position: number[];
    cells: CellRow[];
}

/** Default byte of a terrain id that has a cell. */
const WALKABLE = 16;

/** Cells on the ground, with one byte for each terrain id, and the paths between them. */
export class HexGrid {
    id: string;
    x_pos: number;
    y_pos: number;
    z_pos: number;
    cellSize: number;
    isHex: boolean;
    isRotate: boolean;
    enableEdge: boolean;
    cellEdge: number;
    minIX: number;
    maxIX: number;
    minIZ: number;
    maxIZ: number;
    cellWidth: number;
    cellHeight: number;

    terrain: Uint8Array | undefined;
    list: HexCell[] = [];
    map = new Map<string, HexCell>();
    /** Cells by terrain id. */
    terrainMap: (HexCell | undefined)[];
    attrKeyMap = new Map<string, HexCell[]>();
    terrainPosMap = new Map<number, Position>();

    astarGrid: AStarGrid | undefined;
    astarNeedUpdate = true;
    /** Terrain ids of the last path, goal first. */
    astarPath = new Uint32Array(0);
    astarPathLength = 0;
    /**
     * Identifies the state of the ground for caches of paths. Replaced by a new object whenever paths may have changed.
     */
    ground: object = {};
    /**
     * Positions at height 0, by terrain id. They are created together, so that they are adjacent in memory: many of
     * them are read together when all students leave for the next lesson.
     */
    private floor: (Position | undefined)[] | undefined;

    constructor(cfg: GridDescription, terrain?: Uint8Array) {
        this.id = cfg.name;
        [this.x_pos, this.y_pos, this.z_pos] = cfg.position;
        this.cellSize = cfg.cellSize;
        this.isHex = cfg.isHex;
        this.isRotate = cfg.isRotate;
        this.enableEdge = !!cfg.enableEdge;
        this.cellEdge = cfg.cellEdge;
        this.minIX = cfg.minX;
        this.maxIX = cfg.maxX;
        this.minIZ = cfg.minZ;
        this.maxIZ = cfg.maxZ;
        this.cellWidth = cfg.maxX - cfg.minX + 1;
        this.cellHeight = cfg.maxZ - cfg.minZ + 1;
        this.terrain = terrain ?? toBytes(cfg.terrainData);
        this.terrainMap = new Array(this.terrain?.length ?? 0).fill(undefined);
        if (cfg.cells.length > 0 && !this.terrain) throw new Error(`grid ${this.id} has cells but no terrain`);
        for (const row of cfg.cells) this.addCell(new HexCell(row, this.cellSize, this.isHex, this.isRotate));
    }

    /**
     * Finds a path of at most `max` terrain ids, writes it to `astarPath` and returns its length, or 0 if there is no
     * path.
     */
    astar(start: number, goal: number, max: number): number {
        if (this.astarPath.length !== max) this.astarPath = new Uint32Array(max);
        this.astarPathLength = this.searchGrid().find(start, goal, this.astarPath, max);
        return this.astarPathLength;
    }

    /**
     * Fills `out` with the positions of the path, start first; leaves it empty if `start` is the goal. Each position is
     * the array of its cell and must not be changed.
     */
    astarPositions(start: number, goal: number, max: number, out: Position[] = []): Position[] {
        out.length = 0;
        const length = this.astar(start, goal, max);
        if (length < 2) return out;
        for (let i = length - 1; i >= 0; i--) {
            const cell = this.terrainMap[this.astarPath[i]];
            if (cell) out.push(cell.position);
        }
        return out;
    }

    /** Like `astarPositions`, but at height 0. */
    findPath(start: number, goal: number, max: number): readonly Position[] {
        this.floor ??= this.terrainMap.map((cell) => cell && [cell.position[0], 0, cell.position[2]]);
        const path: Position[] = [];
        const length = this.astar(start, goal, max);
        if (length < 2) return path;
        for (let i = length - 1; i >= 0; i--) {
            const place = this.floor[this.astarPath[i]];
            if (place) path.push(place);
        }
        return path;
    }

    /** Computes the paths to these terrain ids in advance. */
    preparePaths(goals: Iterable<number>) {
        this.searchGrid().prepare(goals);
    }

    searchWithID(name: string) {
        return this.map.get(name);
    }

    searchBaseCellWithShareInfo(x: number, y: number, z: number) {
        return this.map.get(HexCoordinates.FormatCellName([x, y, z]));
    }

    searchWithKeyValue(key: string, value: string) {
        return this.attrKeyMap.get(key + value);
    }

    rayCasterWithWorldPos(x: number, y: number, z: number) {
        return this.rayCasterWithLocalPos(x - this.x_pos, y - this.y_pos, z - this.z_pos);
    }

    rayCasterWithLocalPos(_x: number, _y: number, _z: number): HexCell | undefined {
        return undefined;
    }

    rayCasterTerrainIDWithWorldPos(x: number, y: number, z: number): number {
        return this.rayCasterTerrainIDWithLocalPos(x - this.x_pos, y - this.y_pos, z - this.z_pos);
    }

    rayCasterTerrainIDWithLocalPos(_x: number, _y: number, _z: number): number {
        return -1;
    }

    /** Whether a position is exactly that of a place. Ignores the height and the bounds of the grid. */
    isPlace(_position: ArrayLike<number>): boolean {
        return false;
    }

    /** Whether two places are neighbours or the same. A diagonal step can also pass through another place. */
    isStep(_from: ArrayLike<number>, _to: ArrayLike<number>): boolean {
        return false;
    }

    computeBaseCellsDistance(a: HexCell, b: HexCell): number {
        return a.computeBaseCellDistance(b);
    }

    getTerrainInfo(id: number): number | undefined {
        return this.terrain ? this.terrain[id] : 0;
    }

    modifyTerrainInfo(id: number, value: number): number | undefined {
        if (!this.terrain || !(value >= 0 && value <= 255)) return undefined;
        this.terrain[id] = value;
        this.astarNeedUpdate = true;
        this.ground = {};
        return value;
    }

    getCellByTerrainID(id: number) {
        return this.terrainMap[id];
    }

    getNearTerrainIDByTerrainID(_id: number, _out: number[]) {}

    getPositionByTerrainID(_id: number): Position | undefined {
        return undefined;
    }

    getTerrrainIDByCellAndType(_ix: number, _iy: number, _iz: number, _hit: Parame): number {
        return -1;
    }

    /**
     * Appends the terrain ids inside a rotated rectangle, which is given in world coordinates. Can miss ids outside the
     * unrotated rectangle.
     */
    computeContainTerrains(_rectangle: Rectangle, _angle: number, _out: number[]) {}

    /** Returns the cells around a cell, one list for each distance from 0; no lists if `_distance` is below 1. */
    searchBaseCellsByDistance(_cell: HexCell, _distance: number): HexCell[][] {
        return [];
    }

    private addCell(cell: HexCell) {
        this.list.push(cell);
        this.map.set(cell.id, cell);
        this.terrainMap[cell.terrainID] = cell;
        cell.attrKeys.forEach((key, i) => {
            const attribute = key + cell.attrValues[i];
            const listed = this.attrKeyMap.get(attribute);
            if (listed) listed.push(cell);
            else this.attrKeyMap.set(attribute, [cell]);
        });
        const terrain = this.terrain as Uint8Array;
        if (terrain[cell.terrainID] === 0) terrain[cell.terrainID] = WALKABLE;
    }

    private searchGrid(): AStarGrid {
        // With edges enabled, there are two terrain ids per cell in each direction.
        const scale = this.enableEdge ? 2 : 1;
        const mode = this.enableEdge ? AStarGridMode.SCHOOL : AStarGridMode.NONE;
        this.astarGrid ??= new AStarGrid(this.cellHeight * scale, this.cellWidth * scale, mode);
        if (this.astarNeedUpdate && this.terrain) this.astarGrid.update_by_u8array(this.terrain);
        this.astarNeedUpdate = false;
        return this.astarGrid;
    }
}

function toBytes(values: ArrayLike<number> | undefined): Uint8Array | undefined {
    return values === undefined || values instanceof Uint8Array ? values : Uint8Array.from(values);
}
