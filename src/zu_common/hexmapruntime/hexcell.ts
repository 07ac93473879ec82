import { HexCoordinates } from './hex_coordinates';

export type CellAttributes = [keys: string[], values: string[]];
export type Position = [number, number, number];

/** [terrain id, x, z, attributes, index x, index z, cell type] */
export type ShortCellRow = [number, number, number, CellAttributes, number, number, number?];
/** [-, -, -, terrain id, owners, cell type, size, position, scaling, keys, values] */
export type LongCellRow = [
    unknown,
    unknown,
    unknown,
    number | undefined,
    number[],
    number | undefined,
    number | undefined,
    Position,
    Position,
    string[],
    string[],
];
export type CellRow = ShortCellRow | LongCellRow;

/** Cell types from this value on are edges and corners (see `Parame`), which have no distance to other cells. */
const NO_LATTICE = 10;
const HEIGHT = 0.8;

const isLong = (row: CellRow): row is LongCellRow => row.length > 10;

/** A place in a grid: a cell, or one of its edges and corners. */
export class HexCell {
    id = '';
    size: number;
    cellType = 0;
    attrKeys: string[] = [];
    attrValues: string[] = [];
    position: Position = [0, 0, 0];
    scaling: Position = [0, 0, 0];
    /** Cell indices [x, y, z]. For an edge or corner from a long row, those of all cells that share it. */
    shareOwnInfo: number[] = [];
    terrainID = 0;

    constructor(
        row: CellRow | Uint8Array,
        gridCellSize: number,
        public isHex: boolean,
        public isRotate: boolean,
    ) {
        this.size = gridCellSize;
        if (row instanceof Uint8Array) return;
        if (isLong(row)) this.readLong(row);
        else this.readShort(row);
        this.id = HexCoordinates.FormatCellName(this.shareOwnInfo);
    }

    /** Replaces the value of an existing key. `searchWithKeyValue` still finds the cell by the old value. */
    modifyData(key: string, value: string): boolean {
        const at = this.attrKeys.indexOf(key);
        if (at < 0) return false;
        // Copied, because other cells can share the list.
        this.attrValues = this.attrValues.map((old, i) => (i === at ? value : old));
        return true;
    }

    readData(key: string): string | undefined {
        return this.attrValues[this.attrKeys.indexOf(key)];
    }

    computeBaseCellDistance(other: HexCell): number {
        if (this.cellType >= NO_LATTICE || other.cellType >= NO_LATTICE) return -1;
        return HexCoordinates.ComputeBaseCellDistance(this.shareOwnInfo, other.shareOwnInfo, this.isHex, this.isRotate);
    }

    private readShort([terrainID, x, z, [keys, values], ix, iz, cellType]: ShortCellRow) {
        this.terrainID = terrainID;
        this.position = [x, HEIGHT, z];
        this.attrKeys = keys;
        this.attrValues = values;
        this.shareOwnInfo = [ix, 0, iz];
        this.cellType = cellType || 1;
    }

    private readLong([, , , terrainID, owners, cellType, size, position, scaling, keys, values]: LongCellRow) {
        this.terrainID = terrainID ?? 0;
        this.shareOwnInfo = owners;
        this.cellType = cellType || 1;
        this.size = size || this.size;
        this.position = position;
        this.scaling = scaling;
        this.attrKeys = keys;
        this.attrValues = values;
    }
}
