import { PathField } from './path_field';
import { buildStepGraph, type IdLayout, layOutIds, type StepGraph, type Terrain } from './step_graph';

/** How the ids of a grid's points are laid out. */
export enum AStarGridMode {
    /** Row by row. */
    NONE = 0,
    /** Four ids a cell: the cell, its +x edge, its +z edge, its (+x, +z) corner. */
    SCHOOL = 1,
}

/** Fields of this many goals are kept: more than the places of a full school. */
const MAX_FIELDS = 1024;

const OPEN = 1;
const CLOSED = 0;

/**
 * Finds the shortest way between two points of a grid whose terrain tells where one can walk (anywhere but at 0).
 *
 * A goal that was asked for once keeps a field with the best steps from everywhere, so later ways to it are read off.
 * The way depends on terrain, start and goal alone, never on what was asked before.
 */
export class AStarGrid {
    private terrain: Terrain;
    /** Made from the terrain when a way is asked for. */
    private ways: StepGraph | undefined;
    private readonly fields = new Map<number, PathField>();
    private readonly idAt: IdLayout;

    constructor(
        private readonly rows: number,
        private readonly columns: number,
        mode: AStarGridMode,
    ) {
        this.idAt = layOutIds(columns, mode === AStarGridMode.SCHOOL);
        this.terrain = new Uint8Array(rows * columns);
    }

    /** Takes over the whole terrain, and keeps none of the caller's bytes. What blocks or frees no point costs nothing. */
    update_by_u8array(terrain: Uint8Array) {
        this.update(terrain);
    }

    update_by_u16array(terrain: Uint16Array) {
        this.update(terrain);
    }

    /** Opens the point in a row and a column of the lattice. */
    enable_node(row: number, column: number) {
        this.changeNode(row, column, OPEN);
    }

    disable_node(row: number, column: number) {
        this.changeNode(row, column, CLOSED);
    }

    /** Opens the point of a terrain id. */
    enable_index(id: number) {
        this.change(id, OPEN);
    }

    disable_index(id: number) {
        this.change(id, CLOSED);
    }

    /** Writes the ids of the way into `out`, goal first, and answers their number: 0 when no way of `max` ids exists. */
    find(start: number, goal: number, out: Uint32Array, max: number): number {
        const ways = this.findWays();
        const from = ways.pointOf(start);
        const to = ways.pointOf(goal);
        if (from < 0 || to < 0) return 0;
        const length = this.fieldOf(ways, to).trace(from, out, Math.min(max, out.length));
        out.subarray(0, length).reverse();
        return length;
    }

    /** Makes the fields of goals that will be asked for, so that nobody waits when a bell sends everybody off. */
    prepare(goals: Iterable<number>) {
        const ways = this.findWays();
        for (const goal of goals) {
            const point = ways.pointOf(goal);
            if (point >= 0) this.fieldOf(ways, point);
        }
    }

    private update(terrain: Terrain) {
        if (this.ways?.fits(terrain)) return;
        this.terrain = terrain.slice();
        this.forget();
    }

    private changeNode(row: number, column: number, value: number) {
        const isInside = row >= 0 && row < this.rows && column >= 0 && column < this.columns;
        if (isInside) this.change(this.idAt(column, row), value);
    }

    private change(id: number, value: number) {
        if (!(id in this.terrain) || this.terrain[id] > 0 === value > 0) return;
        this.terrain[id] = value;
        this.forget();
    }

    private forget() {
        this.ways = undefined;
        this.fields.clear();
    }

    private findWays(): StepGraph {
        this.ways ??= buildStepGraph(this.terrain, this.rows, this.columns, this.idAt);
        return this.ways;
    }

    private fieldOf(ways: StepGraph, goal: number): PathField {
        const known = this.fields.get(goal);
        if (known) return known;
        if (this.fields.size >= MAX_FIELDS) this.fields.delete(this.fields.keys().next().value as number);
        const field = new PathField(ways, goal);
        this.fields.set(goal, field);
        return field;
    }
}
