import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { BonBuffer } from './bon';
import { EnumType, FieldInfo, StructInfo, Type } from './sinfo';
import { addToMeta, removeFromMeta, Struct, type StructClass, type StructMgr, structMgr } from './struct_mgr';

interface Codec<T> {
    write(buffer: BonBuffer, value: T): void;
    read(buffer: BonBuffer): T;
}

/** Type of a record's field, with its encoding and initial value. */
export class FieldType<T> implements Codec<T> {
    readonly write: (buffer: BonBuffer, value: T) => void;
    readonly read: (buffer: BonBuffer) => T;

    constructor(
        readonly type: EnumType,
        codec: Codec<T>,
        /** Creates the value that is written for a missing one. */
        readonly empty: () => T,
        readonly init?: () => T,
        readonly notes: ReadonlyMap<string, string> | null = null,
    ) {
        this.write = codec.write;
        this.read = codec.read;
    }

    /** Returns this type with an initial value: `value` or, by default, an empty one such as 0, '' or []. */
    default(value?: T): FieldType<T> {
        const init = value === undefined ? this.empty : () => value;
        return new FieldType(this.type, this, this.empty, init, new Map([['default', describe(init())]]));
    }
}

function describe(value: unknown): string {
    if (value instanceof Map) return 'new Map()';
    return ArrayBuffer.isView(value) ? '[]' : JSON.stringify(value);
}

class ByteType extends FieldType<number> {
    declare private readonly byte: true;
}

const int: Codec<number> = { write: (buffer, value) => buffer.writeInt(value), read: (buffer) => buffer.readInt() };
const zero = () => 0;

export const U8 = new ByteType(new EnumType(Type.U8), int, zero);
export const U32 = new FieldType(new EnumType(Type.U32), int, zero);
export const Usize = new FieldType(new EnumType(Type.Usize), int, zero);
export const I32 = new FieldType(new EnumType(Type.I32), int, zero);
export const F32 = new FieldType<number>(
    new EnumType(Type.F32),
    { write: (buffer, value) => buffer.writeF32(value), read: (buffer) => buffer.readf() },
    zero,
);
export const Bool = new FieldType<boolean>(
    new EnumType(Type.Bool),
    { write: (buffer, value) => buffer.writeBool(value), read: (buffer) => buffer.readBool() },
    () => false,
);
export const Str = new FieldType<string>(
    new EnumType(Type.Str),
    { write: (buffer, value) => buffer.writeUtf8(value), read: (buffer) => buffer.readUtf8() },
    () => '',
);
export const bytes = new FieldType<Uint8Array>(
    new EnumType(Type.Arr, U8.type),
    { write: (buffer, value) => buffer.writeBin(value), read: (buffer) => buffer.readBin() },
    () => new Uint8Array(0),
);

// biome-ignore lint/suspicious/noExplicitAny: stands for the type of any field
export type FieldSpec = FieldType<any> | StructClass<any>;
export type Fields = Record<string, FieldSpec>;
export type ValueOf<S> = S extends FieldType<infer T> ? T : S extends StructClass<infer R> ? R : never;
export type FieldsOf<F extends Fields> = { [K in keyof F]: ValueOf<F[K]> };

type FieldName<F> = keyof F & string;

/** Notes on a record type for the tables of the database and of the configuration. */
export interface RecordNotes<F extends Fields> {
    db?: 'memory' | 'logfile';
    /** Key field. In the configuration, two fields result in two indexes. */
    primary?: FieldName<F> | `${FieldName<F>}-${FieldName<F>}`;
    dbMonitor?: 'true';
}

export interface RecordClass<F extends Fields> {
    new (values?: Partial<FieldsOf<F>>): Struct & FieldsOf<F>;
    _$info: StructInfo;
    bonType(): number;
    bonDecode(buffer: BonBuffer): Struct & FieldsOf<F>;
    /** Creates a record from a table row, which has the cells in the order of the fields. */
    __create(row: readonly unknown[]): Struct & FieldsOf<F>;
}

export function fieldOf<S extends FieldSpec>(spec: S): FieldType<ValueOf<S>> {
    return (spec instanceof FieldType ? spec : nested(spec)) as FieldType<ValueOf<S>>;
}

function nested<T extends Struct>(Nested: StructClass<T>): FieldType<T> {
    const info = Nested._$info;
    return new FieldType<T>(
        new EnumType(info instanceof StructInfo ? Type.Struct : Type.Enum, info),
        { write: (buffer, value) => value.bonEncode(buffer), read: (buffer) => Nested.bonDecode(buffer) },
        () => new Nested(),
    );
}

/** A list. A list of `U8` is a byte array. */
export function arr(item: ByteType): FieldType<Uint8Array>;
export function arr<S extends FieldSpec>(item: S): FieldType<ValueOf<S>[]>;
export function arr(item: FieldSpec): unknown {
    if (item instanceof ByteType) return bytes;
    const { type, write, read } = fieldOf(item);
    return new FieldType<unknown[]>(
        new EnumType(Type.Arr, type),
        {
            write: (buffer, items) => buffer.writeArray(items, (value) => write(buffer, value)),
            read: (buffer) => buffer.readArray(() => read(buffer)),
        },
        () => [],
    );
}

export function map<K extends FieldSpec, V extends FieldSpec>(
    key: K,
    value: V,
): FieldType<Map<ValueOf<K>, ValueOf<V>>> {
    const k = fieldOf(key);
    const v = fieldOf(value);
    return new FieldType(
        new EnumType(Type.Map, [k.type, v.type]),
        {
            write: (buffer, entries) =>
                buffer.writeMap(entries, (name, item) => {
                    k.write(buffer, name);
                    v.write(buffer, item);
                }),
            read: (buffer) => buffer.readMap(() => [k.read(buffer), v.read(buffer)]),
        },
        () => new Map(),
    );
}

/** A value that may be absent. */
export function option<S extends FieldSpec>(item: S): FieldType<ValueOf<S> | undefined> {
    const { type, write, read } = fieldOf(item);
    return new FieldType<ValueOf<S> | undefined>(
        new EnumType(Type.Option, type),
        {
            write: (buffer, value) => {
                if (value === undefined || value === null) buffer.writeNil();
                else write(buffer, value);
            },
            read: (buffer) => (buffer.isNil() ? undefined : read(buffer)),
        },
        () => undefined,
    );
}

const JSON_INFO = new StructInfo('_$Json', 1);

/** Any JSON value. `T` is its type. */
export function json<T>(): FieldType<T> {
    return new FieldType<T>(
        new EnumType(Type.Struct, JSON_INFO),
        { write: (buffer, value) => buffer.write(value), read: (buffer) => buffer.read() as T },
        () => undefined as T,
    );
}

interface Field {
    name: string;
    type: FieldType<unknown>;
}
type Values = Record<string, unknown>;
type Parts = Record<string, Struct | undefined>;

/** Marks a nested record as part of a table, even if its own type has no table. */
function mark(mgr: StructMgr, part?: Struct) {
    part?.addMeta(mgr);
    if (part && !part._$meta) addToMeta(mgr, part);
}

function free(part?: Struct) {
    if (part?._$meta) part.removeMeta();
    if (part?._$meta) removeFromMeta(part);
}

/**
 * Declares and registers a record type. Creates its class, encoder, decoder and description. The full name is the
 * module's name without ".struct", a dot, and the name of the type.
 */
export function record<const F extends Fields>(
    fullName: string,
    notes: RecordNotes<NoInfer<F>>,
    specs: F,
): RecordClass<F> {
    const fields: Field[] = Object.entries(specs).map(([name, spec]) => ({ name, type: fieldOf(spec) }));
    const started = fields.filter((field) => field.type.init);
    const parts = fields.filter((field) => !(specs[field.name] instanceof FieldType)).map((field) => field.name);
    const info = new StructInfo(
        fullName,
        murmurhash3_32s(fullName),
        notesOf(notes),
        fields.map(({ name, type }) => new FieldInfo(name, type.type, type.notes)),
    );
    const typeName = fullName.slice(fullName.indexOf('.') + 1);

    // The computed key gives the class its name.
    const { [typeName]: Declared } = {
        [typeName]: class extends Struct {
            static override _$info = info;

            constructor(values?: Values) {
                super();
                const self = this as unknown as Values;
                for (const { name, type } of started) self[name] = type.init?.();
                if (values) Object.assign(self, values);
            }

            static bonType() {
                return info.name_hash;
            }

            static override bonDecode(buffer: BonBuffer): Struct {
                const made = new Declared();
                const values = made as unknown as Values;
                for (const { name, type } of fields) values[name] = type.read(buffer);
                return made;
            }

            static __create(row: readonly unknown[]): Struct {
                const made = new Declared();
                const values = made as unknown as Values;
                for (let i = 0; i < fields.length && i < row.length; i++) values[fields[i].name] = row[i];
                return made;
            }

            __create(row: readonly unknown[]): Struct {
                return Declared.__create(row);
            }

            override bonEncode(buffer: BonBuffer) {
                const values = this as unknown as Values;
                for (const { name, type } of fields) type.write(buffer, values[name] ?? type.empty());
                return buffer;
            }

            /** Marks the record and those directly in its fields as part of a table, if the type has a `db` note. */
            override addMeta(mgr: StructMgr) {
                if (!notes.db || this._$meta) return;
                for (const name of parts) mark(mgr, (this as unknown as Parts)[name]);
                addToMeta(mgr, this);
            }

            override removeMeta() {
                if (!notes.db) return;
                removeFromMeta(this);
                for (const name of parts) free((this as unknown as Parts)[name]);
            }
        },
    };
    structMgr.register(info.name_hash, Declared, fullName);
    return Declared as unknown as RecordClass<F>;
}

function notesOf(notes: object): ReadonlyMap<string, string> | null {
    const entries = Object.entries(notes);
    return entries.length === 0 ? null : new Map(entries);
}
