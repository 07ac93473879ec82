import { PathField } from './path_field';
import { buildStepGraph, type IdLayout, layOutIds, type StepGraph, type Terrain } from './step_graph';

/** How the ids of a grid's points are laid out. */
export enum AStarGridMode {
    /** Row by row. */
    NONE = 0,
    /** Four ids per cell: the cell, its +x edge, its +z edge, its (+x, +z) corner. */
    SCHOOL = 1,
}

/** Maximum number of cached fields, one per goal. Beyond it, the oldest field is discarded. */
const MAX_FIELDS = 1024;

const OPEN = 1;
const CLOSED = 0;

/**
 * Finds shortest paths on a grid. Points whose terrain value is 0 are blocked. The first search for a goal caches a
 * field with the best steps from every point, so later paths to this goal need no search. A path depends on terrain,
 * start and goal alone, never on earlier searches.
 */
export class AStarGrid {
    private terrain: Terrain;
    /** Built from the terrain on demand. */
    private graph: StepGraph | undefined;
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

    /** Replaces the terrain. Keeps the cached fields if the same points are walkable as before. */
    update_by_u8array(terrain: Uint8Array) {
        this.update(terrain);
    }

    update_by_u16array(terrain: Uint16Array) {
        this.update(terrain);
    }

    /** Makes the point in a row and column walkable. */
    enable_node(row: number, column: number) {
        this.changeNode(row, column, OPEN);
    }

    disable_node(row: number, column: number) {
        this.changeNode(row, column, CLOSED);
    }

    /** Makes the point of a terrain id walkable. */
    enable_index(id: number) {
        this.change(id, OPEN);
    }

    disable_index(id: number) {
        this.change(id, CLOSED);
    }

    /**
     * Writes the ids of the shortest path into `out`, goal first. Returns their number, or 0 if there is no path or it
     * exceeds `max` ids.
     */
    find(start: number, goal: number, out: Uint32Array, max: number): number {
        const graph = this.getGraph();
        const from = graph.pointOf(start);
        const to = graph.pointOf(goal);
        if (from < 0 || to < 0) return 0;
        const length = this.fieldOf(graph, to).trace(from, out, Math.min(max, out.length));
        out.subarray(0, length).reverse();
        return length;
    }

    /** Computes the fields of goals in advance, to avoid a delay when many characters set off at the same time. */
    prepare(goals: Iterable<number>) {
        const graph = this.getGraph();
        for (const goal of goals) {
            const point = graph.pointOf(goal);
            if (point >= 0) this.fieldOf(graph, point);
        }
    }

    private update(terrain: Terrain) {
        if (this.graph?.fits(terrain)) return;
        this.terrain = terrain.slice();
        this.clearCache();
    }

    private changeNode(row: number, column: number, value: number) {
        const isInside = row >= 0 && row < this.rows && column >= 0 && column < this.columns;
        if (isInside) this.change(this.idAt(column, row), value);
    }

    private change(id: number, value: number) {
        if (!(id in this.terrain) || this.terrain[id] > 0 === value > 0) return;
        this.terrain[id] = value;
        this.clearCache();
    }

    private clearCache() {
        this.graph = undefined;
        this.fields.clear();
    }

    private getGraph(): StepGraph {
        this.graph ??= buildStepGraph(this.terrain, this.rows, this.columns, this.idAt);
        return this.graph;
    }

    private fieldOf(graph: StepGraph, goal: number): PathField {
        const known = this.fields.get(goal);
        if (known) return known;
        if (this.fields.size >= MAX_FIELDS) this.fields.delete(this.fields.keys().next().value as number);
        const field = new PathField(graph, goal);
        this.fields.set(goal, field);
        return field;
    }
}
