import { HexGrid } from './hexgrid';

/** Hexagonal cells with a corner towards +z. */
export class GridHex extends HexGrid {}
