import type { BonBuffer } from 'zu_utils/serialization/bon';
import { FieldType } from 'zu_utils/serialization/record';
import { EnumType, Type } from 'zu_utils/serialization/sinfo';
import { Component } from 'zu_utils/util/ecs';

/** How a value stands in a save. The types of record fields are such forms. */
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

/** An object of these fields, one after another in this order. */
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
 * Marks a field as saved, in this form. The marked fields of a class, in the order in which they are declared, are its
 * encoding, which every save on every phone depends on. So nothing is ever added to a store that players have: a new
 * field gets a store of its own, last in `NEED_SAVE_LIST`, which older saves simply end before.
 */
export function saved<T>(form: Form<T>) {
    return <K extends string>(proto: Saved & { [P in K]?: T | null }, name: K): void => {
        proto.savedFields = [...proto.savedFields, { name, form: form as Form<unknown> }];
    };
}

/** Base of all that is saved or logged: encoder and decoder follow from the marked fields. */
export class Saved extends Component {
    declare savedFields: readonly SavedField[];

    override bonEncode(buffer: BonBuffer) {
        const values = this as unknown as Record<string, unknown>;
        for (const { name, form } of this.savedFields) form.write(buffer, values[name]);
        return buffer;
    }

    /** Reads everything before it assigns anything: an assignment can set off the rule that the values are for. */
    override bonDecode(buffer: BonBuffer): this {
        const values = this.savedFields.map(({ name, form }) => [name, form.read(buffer)]);
        return Object.assign(this, Object.fromEntries(values));
    }
}
Saved.prototype.savedFields = [];

/** A store of the school. What a save brings back is no news: nobody hears of it. */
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
