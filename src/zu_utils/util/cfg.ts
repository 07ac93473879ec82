import type { StructInfo } from 'zu_utils/serialization/sinfo';

/** The rows of a table by row number or, in an index, by the value of the indexed field. */
export type Table = Map<unknown, object>;

function primaryFields(row: object): string[] {
    const info = (row.constructor as { _$info?: StructInfo })._$info;
    return info?.notes?.get('primary')?.split('-') ?? [];
}

/**
 * Tables of the configuration by name: the full name of the record type or, for an index, that name, "#" and the name
 * of the indexed primary field.
 */
export class Cfg {
    map = new Map<string, Table>();

    get(name: string): Table | undefined {
        return this.map.get(name);
    }

    getPrimary(name: string, field: string): Table | undefined {
        return this.map.get(`${name}#${field}`);
    }

    entries() {
        return this.map.entries();
    }

    set(name: string, table: Table) {
        this.map.set(name, table);
        const first = table.get(0);
        if (first) this.index(name, primaryFields(first), table.values());
    }

    /** Stores the records of a type. If the type has primary fields, stores only the indexes. */
    setArr(name: string, records: readonly object[]) {
        if (records.length === 0) return;
        const fields = primaryFields(records[0]);
        if (fields.length !== 0) this.index(name, fields, records);
        else this.map.set(name, new Map(records.entries()));
    }

    /** Adds rows to a table. */
    update(name: string, table: Table) {
        if (table.size === 0) return;
        const stored = this.map.get(name);
        if (!stored) {
            this.set(name, table);
            return;
        }
        for (const row of table.values()) stored.set(stored.size, row);
        for (const field of primaryFields(table.get(0) as object)) {
            const index = this.getPrimary(name, field);
            if (index) fill(index, field, table.values());
        }
    }

    private index(name: string, fields: string[], rows: Iterable<object>) {
        const all = [...rows];
        for (const field of fields) this.map.set(`${name}#${field}`, fill(new Map(), field, all));
    }
}

function fill(index: Table, field: string, rows: Iterable<object>): Table {
    for (const row of rows) index.set((row as Record<string, unknown>)[field], row);
    return index;
}

export const cfgMgr = new Cfg();
