import { PathField } from './path_field';
import { buildWays, type Ways } from './ways';

/** How the ids of a grid's points are laid out. */
export enum AStarGridMode {
    /** Row by row. */
    NONE = 0,
    /** Four ids a cell: the cell, its +x edge, its +z edge, its (+x, +z) corner. */
    SCHOOL = 1,
}

/** Fields of this many goals are kept: more than the places of a full school. */
const MAX_FIELDS = 1024;

/**
 * Finds the shortest way between two points of a grid whose bytes tell where one can walk (any byte but 0).
 *
 * A goal that was asked for once keeps a field with the best steps from everywhere, so later ways to it are read off.
 * The way depends on terrain, start and goal alone, never on what was asked before.
 */
export class AStarGrid {
    private ways: Ways | undefined;
    private readonly fields = new Map<number, PathField>();

    constructor(
        private readonly rows: number,
        private readonly columns: number,
        private readonly mode: AStarGridMode,
    ) {}

    /** Takes over the terrain. The bytes are only read; a change that blocks or frees no point costs nothing. */
    update_by_u8array(terrain: Uint8Array) {
        if (this.ways?.fits(terrain)) return;
        this.ways = buildWays(terrain, this.rows, this.columns, this.mode === AStarGridMode.SCHOOL);
        this.fields.clear();
    }

    /** Writes the ids of the way into `out`, goal first, and answers their number: 0 when no way of `max` ids exists. */
    find(start: number, goal: number, out: Uint32Array, max: number): number {
        const ways = this.ways;
        if (!ways) return 0;
        const from = ways.pointOf(start);
        const to = ways.pointOf(goal);
        if (from < 0 || to < 0) return 0;
        const length = this.fieldOf(ways, to).trace(from, out, Math.min(max, out.length));
        out.subarray(0, length).reverse();
        return length;
    }

    /** Makes the fields of goals that will be asked for, so that nobody waits when a bell sends everybody off. */
    prepare(goals: Iterable<number>) {
        if (!this.ways) return;
        for (const goal of goals) {
            const point = this.ways.pointOf(goal);
            if (point >= 0) this.fieldOf(this.ways, point);
        }
    }

    private fieldOf(ways: Ways, goal: number): PathField {
        const known = this.fields.get(goal);
        if (known) return known;
        if (this.fields.size >= MAX_FIELDS) this.fields.delete(this.fields.keys().next().value as number);
        const field = new PathField(ways, goal);
        this.fields.set(goal, field);
        return field;
    }
}
