import type { BonBuffer } from 'zu_utils/serialization/bon';
import { FieldType } from 'zu_utils/serialization/record';
import { EnumType, Type } from 'zu_utils/serialization/sinfo';
import { Component } from 'zu_utils/util/ecs';

/** Encoding of a value in a save, for example a field type of records such as `U32`. */
interface Form<T> {
    write(buffer: BonBuffer, value: T): void;
    read(buffer: BonBuffer): T;
}

interface SavedField {
    name: string;
    form: Form<unknown>;
}

/** One byte without a tag. */
export const rawByte = new FieldType<number>(
    new EnumType(Type.U8),
    { write: (buffer, value) => buffer.writeU8(value), read: (buffer) => buffer.readU8() },
    () => 0,
);

/** Encodes an object as the values of these fields, in this order. */
export function fields<T extends object>(forms: { [K in keyof T]-?: Form<NonNullable<T[K]>> }): Form<T> {
    const entries = Object.entries(forms) as [keyof T, Form<unknown>][];
    return {
        write: (buffer, value) => {
            for (const [name, form] of entries) form.write(buffer, value[name]);
        },
        read: (buffer) => Object.fromEntries(entries.map(([name, form]) => [name, form.read(buffer)])) as T,
    };
}

/**
 * Marks a field as saved, with its encoding. A class is encoded as its marked fields in the order of their declaration,
 * and existing saves depend on that. So never add a field to an existing store: put it into a new store in
 * `persistedStores` and at the end of `NEED_SAVE_LIST`, which older saves simply don't contain.
 */
export function saved<T>(form: Form<T>) {
    return <K extends string>(proto: Saved & { [P in K]?: T | null }, name: K): void => {
        proto.savedFields = [...proto.savedFields, { name, form: form as Form<unknown> }];
    };
}

/** Base of saved stores and logged commands. Encodes and decodes the fields that are marked with `saved`. */
export class Saved extends Component {
    declare savedFields: readonly SavedField[];

    override bonEncode(buffer: BonBuffer) {
        const values = this as unknown as Record<string, unknown>;
        for (const { name, form } of this.savedFields) form.write(buffer, values[name]);
        return buffer;
    }

    /** Changes no field if reading fails. */
    override bonDecode(buffer: BonBuffer): this {
        const values = this.savedFields.map(({ name, form }) => [name, form.read(buffer)]);
        return Object.assign(this, Object.fromEntries(values));
    }
}
Saved.prototype.savedFields = [];

/** Store of the school. Restoring it from a save doesn't notify listeners. */
export class Store extends Saved {
    override bonDecode(buffer: BonBuffer): this {
        const notify = this.__notify__;
        this.__notify__ = undefined;
        try {
            return super.bonDecode(buffer);
        } finally {
            this.__notify__ = notify;
        }
    }
}
