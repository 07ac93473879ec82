import { terrainIdAt } from 'content/grid/data';
import type { Attributes, Prefab, Row } from 'content/prefabs/rows';
import type { Spot } from 'content/rooms/form';
import type { Table } from 'content/tables/rows';
import type { Fields, FieldsOf, RecordClass } from 'zu_utils/serialization/record';

/** Content to check: tables, prefabs and the grid, as the game will read them. */
export interface Sources {
    tables: Table[];
    prefabs: Prefab[];
    grid: { cells: [terrainId: number, x: number, z: number, attributes: [string[], string[]], ...rest: number[]][] };
}

/** A node that stands in the school or can be built. */
export interface SchoolNode {
    uname: string;
    pid: string;
    at: Spot;
    /** Attributes of the row that places the node. */
    placed: Attributes;
    /** Attributes of the prefab's root row. A node with any of them becomes an entity. */
    own: Attributes;
    isModel: boolean;
}

const attributesOf = (row: Row): Attributes => Object.fromEntries(row[9].map((key, i) => [key, row[10][i]!]));

/** Maximum depth of nested prefabs. Only a prefab that contains itself exceeds it. */
const maxDepth = 8;

export class School {
    private readonly library: Map<string, Prefab>;
    readonly nodes = new Map<string, SchoolNode>();
    /** Every place of the grid, with its attributes. */
    readonly cells: Map<number, { at: Spot; attributes: Attributes }>;
    readonly recursivePrefabs: string[] = [];

    constructor(readonly sources: Sources) {
        this.library = new Map(sources.prefabs.map((prefab) => [prefab[0]![2], prefab]));
        this.cells = new Map(
            sources.grid.cells.map(([id, x, z, [keys, values]]) => [
                id,
                { at: [x, z], attributes: Object.fromEntries(keys.map((key, i) => [key, values[i]!])) },
            ]),
        );
        this.place('school01', 'school01', [0, 0], {}, 0);
    }

    rowsOf<F extends Fields>(type: RecordClass<F>): FieldsOf<F>[] {
        const table = this.sources.tables.find((candidate) => candidate.type === type);
        return (table?.rows ?? []) as FieldsOf<F>[];
    }

    prefab(id: string) {
        return this.library.get(id);
    }

    names(pattern: RegExp): string[] {
        return [...this.nodes.keys()].filter((uname) => pattern.test(uname));
    }

    cellUnder(at: Spot) {
        return this.cells.get(terrainIdAt(at));
    }

    /** Places a prefab and its children as the scene does, including nodes that aren't built yet. */
    private place(uname: string, pid: string, at: Spot, placed: Attributes, depth: number) {
        const prefab = this.library.get(pid);
        if (depth > maxDepth) {
            this.recursivePrefabs.push(pid);
            return;
        }
        const own = prefab ? attributesOf(prefab[0]!) : {};
        this.nodes.set(uname, { uname, pid, at, placed, own, isModel: !prefab });
        for (const row of prefab?.slice(1) ?? []) {
            const [x, , z] = row[5];
            if (row[2]) this.place(`${uname}$${row[3]}`, row[2], [at[0] + x, at[1] + z], attributesOf(row), depth + 1);
        }
    }
}

/** Yields a message for each error in the content. */
export type Check = (school: School) => Iterable<string>;
