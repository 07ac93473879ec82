import type { Fields, FieldsOf, RecordClass } from 'zu_utils/serialization/record';

/** A configuration table: its record type, and its rows in the order in which the game reads them. */
export interface Table {
    // biome-ignore lint/suspicious/noExplicitAny: stands for every record type
    type: RecordClass<any>;
    rows: Record<string, unknown>[];
}

/** Creates a table. `shared` contains the values of fields that a row doesn't set. */
export function rows<F extends Fields, S extends Partial<FieldsOf<F>> = Record<never, never>>(
    type: RecordClass<F>,
    list: (Omit<FieldsOf<F>, keyof S> & Partial<S>)[],
    shared?: S,
): Table {
    return { type, rows: list.map((row) => ({ ...shared, ...row })) };
}

/** The row as a table file holds it: its values in the order of the record's fields. */
export const cellsOf = ({ type }: Table, row: Record<string, unknown>): unknown[] =>
    type._$info.fields.map(({ name }) => row[name]);

/** Adds ids to rows, counted from 1. */
export const counted = <T>(list: T[]): (T & { id: number })[] => list.map((row, i) => ({ ...row, id: i + 1 }));
