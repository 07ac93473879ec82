import { AStarGrid, AStarGridMode } from 'engine/path/astar_grid';
import { HexCoordinates } from './hex_coordinates';
import { type CellRow, HexCell, type Position } from './hexcell';
import type { Rectangle } from './hexmap_tools';
import type { Parame } from './parame';

/** The description of a grid as its file holds it, with the attributes of the cells put in place. */
export interface GridDescription {
    name: string;
    isHex: boolean;
    /** For squares: the cells lie along the x and z axes. Else they are turned by 45 degrees. */
    isRotate: boolean;
    cellSize: number;
    /** Every cell also has an edge towards +x, one towards +z, and the corner between them. */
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

/** The byte of a walkable id that nobody has set. */
const WALKABLE = 16;

/** Cells over the ground, one byte for each terrain id, and the ways between them. */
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
    /** By terrain id. */
    terrainMap: (HexCell | undefined)[];
    attrKeyMap = new Map<string, HexCell[]>();
    terrainPosMap = new Map<number, Position>();

    astarGrid: AStarGrid | undefined;
    astarNeedUpdate = true;
    /** Terrain ids of the last way, goal first. */
    astarPath = new Uint32Array(0);
    astarPathLength = 0;
    /** Another object as soon as ways may lead elsewhere. */
    ground: object = {};
    /** By terrain id: where people stand, at height 0. They lie side by side, since a bell asks for many of them at once. */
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

    /** Finds the way of at most `max` ids, leaves it in `astarPath` and answers its length. Below 2 there is none. */
    astar(start: number, goal: number, max: number): number {
        if (this.astarPath.length !== max) this.astarPath = new Uint32Array(max);
        this.astarPathLength = this.searchGrid().find(start, goal, this.astarPath, max);
        return this.astarPathLength;
    }

    /** Fills `out` with the positions of the way's cells, start first. They are the cells' own arrays. */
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

    /** As `astarPositions`, but at height 0. */
    findWay(start: number, goal: number, max: number): readonly Position[] {
        this.floor ??= this.terrainMap.map((cell) => cell && [cell.position[0], 0, cell.position[2]]);
        const way: Position[] = [];
        const length = this.astar(start, goal, max);
        if (length < 2) return way;
        for (let i = length - 1; i >= 0; i--) {
            const place = this.floor[this.astarPath[i]];
            if (place) way.push(place);
        }
        return way;
    }

    /** Works out the ways to these terrain ids beforehand. */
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

    /** Whether a position is exactly that of a place. */
    isPlace(_position: ArrayLike<number>): boolean {
        return false;
    }

    /** Whether a straight way from a place ends at a place so near that it touches only the corners between them. */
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

    /** Appends the terrain ids inside a turned rectangle, which is given in world coordinates. */
    computeContainTerrains(_rectangle: Rectangle, _angle: number, _out: number[]) {}

    /** The cells around a cell, one list for each distance. */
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
        // The search counts half cells exactly when the ids do.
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
