/*
 * Describes record types, their fields and their variants as objects that can themselves be
 * written to a BonBuffer and read back. StructInfo lists fields and EnumInfo lists variants; both
 * lead to EnumType, which can lead back to either of them, so a description is a tree that is
 * encoded and decoded recursively. Nothing in the output names the parts, so a bonDecode has to
 * read them in the order in which the matching bonEncode writes them.
 */
import type { BonBuffer } from './bon';

/** Codes of field types in encoded descriptions. */
export enum Type {
    /**
     * EnumType.bonEncode writes these numbers, so renumbering a member would make descriptions
     * that are already encoded decode as other types.
     */
    Bool = 0,
    U8 = 1,
    U16 = 2,
    U32 = 3,
    U64 = 4,
    U128 = 5,
    U256 = 6,
    Usize = 7,
    I8 = 8,
    I16 = 9,
    I32 = 10,
    I64 = 11,
    I128 = 12,
    I256 = 13,
    Isize = 14,
    F32 = 15,
    F64 = 16,
    BigI = 17,
    Str = 18,
    Bin = 19,
    /**
     * From this code on, a type needs inner parts: one type for Arr and Option, two for Map, a
     * StructInfo or an EnumInfo for the last two.
     */
    Arr = 20,
    Map = 21,
    Struct = 22,
    Option = 23,
    Enum = 24,
}

export type Notes = ReadonlyMap<string, string>;

/**
 * Only null is written as nil. An empty map is truthy, so it goes through writeMap and stays
 * distinct from null.
 */
function encodeNotes(buffer: BonBuffer, notes: Notes | null) {
    if (notes) buffer.writeMap(notes, (key, value) => buffer.writeUtf8(key).writeUtf8(value));
    else buffer.writeNil();
}

function decodeNotes(buffer: BonBuffer): Notes | null {
    return buffer.isNil() ? null : buffer.readMap(() => [buffer.readUtf8(), buffer.readUtf8()]);
}

type Inner = EnumType | readonly [EnumType, EnumType] | StructInfo | EnumInfo;

/** Type of a field. At most one of the optional members is set, depending on `type`. */
export class EnumType {
    into?: EnumType;
    mapType?: readonly [EnumType, EnumType];
    structType?: StructInfo;
    enumType?: EnumInfo;

    constructor(
        public type: Type,
        inner?: Inner,
    ) {
        // The casts check nothing at runtime, so the caller has to pass the kind of inner value
        // that fits the type. For a type without inner parts, the argument is dropped.
        if (type === Type.Arr || type === Type.Option) this.into = inner as EnumType;
        else if (type === Type.Map) this.mapType = inner as [EnumType, EnumType];
        else if (type === Type.Struct) this.structType = inner as StructInfo;
        else if (type === Type.Enum) this.enumType = inner as EnumInfo;
    }

    bonEncode(buffer: BonBuffer) {
        buffer.writeInt(this.type);
        const { type } = this;
        // A map type is always followed by two parts, key type first. Without mapType two nulls
        // are written, because bonDecode reads two parts in any case.
        if (type === Type.Map) for (const part of this.mapType ?? [null, null]) buffer.writeBonCode(part);
        else if (type === Type.Arr || type === Type.Option) buffer.writeBonCode(this.into);
        else if (type === Type.Struct) buffer.writeBonCode(this.structType);
        else if (type === Type.Enum) buffer.writeBonCode(this.enumType);
        return buffer;
    }

    static bonDecode(buffer: BonBuffer): EnumType {
        const type = buffer.readInt();
        // Called once for Arr and Option and twice for Map, where the array literal makes the key
        // type come before the value type.
        const readType = () => buffer.readBonCode(EnumType) as EnumType;
        if (type === Type.Arr || type === Type.Option) return new EnumType(type, readType());
        if (type === Type.Map) return new EnumType(type, [readType(), readType()]);
        if (type === Type.Struct) return new EnumType(type, buffer.readBonCode(StructInfo) as StructInfo);
        if (type === Type.Enum) return new EnumType(type, buffer.readBonCode(EnumInfo) as EnumInfo);
        return new EnumType(type);
    }
}

export class FieldInfo {
    constructor(
        public name: string,
        public ftype: EnumType,
        public notes: Notes | null = null,
    ) {}

    bonEncode(buffer: BonBuffer) {
        buffer.writeUtf8(this.name).writeBonCode(this.ftype);
        encodeNotes(buffer, this.notes);
        return buffer;
    }

    static bonDecode(buffer: BonBuffer): FieldInfo {
        // Arguments are evaluated from left to right, which gives the reads the order name, type,
        // notes used by bonEncode.
        return new FieldInfo(buffer.readUtf8(), buffer.readBonCode(EnumType) as EnumType, decodeNotes(buffer));
    }
}

/** Description of a record type. `fields` has the order in which the fields are encoded. */
export class StructInfo {
    constructor(
        public name: string,
        public name_hash: number,
        public notes: Notes | null = null,
        public fields: FieldInfo[] = [],
    ) {}

    bonEncode(buffer: BonBuffer) {
        buffer.writeUtf8(this.name).writeInt(this.name_hash);
        encodeNotes(buffer, this.notes);
        return buffer.writeArray(this.fields, (field) => buffer.writeBonCode(field));
    }

    static bonDecode(buffer: BonBuffer): StructInfo {
        // The array literal fixes the order of these reads, and the fields can only be read after
        // them.
        const [name, hash, notes] = [buffer.readUtf8(), buffer.readInt(), decodeNotes(buffer)];
        const fields = buffer.readArray(() => buffer.readBonCode(FieldInfo) as FieldInfo);
        return new StructInfo(name, hash, notes, fields);
    }
}

/** Description of a type with variants. They are numbered from 1; null is a variant without a value. */
export class EnumInfo {
    constructor(
        public name: string,
        public name_hash: number,
        public notes: Notes | null = null,
        public members: (EnumType | null)[] = [],
    ) {}

    bonEncode(buffer: BonBuffer) {
        buffer.writeUtf8(this.name).writeInt(this.name_hash);
        encodeNotes(buffer, this.notes);
        return buffer.writeArray(this.members, (member) => buffer.writeBonCode(member));
    }

    static bonDecode(buffer: BonBuffer): EnumInfo {
        const [name, hash, notes] = [buffer.readUtf8(), buffer.readInt(), decodeNotes(buffer)];
        // There is no cast here because null is a valid entry. It has to keep its place, since the
        // position gives the variant its number: the entry at index 2 is variant 3.
        const members = buffer.readArray(() => buffer.readBonCode(EnumType));
        return new EnumInfo(name, hash, notes, members);
    }
}

/** Key and value types of a database table. */
export class TabMeta {
    constructor(
        public k: EnumType,
        public v: EnumType,
    ) {}

    bonEncode(buffer: BonBuffer) {
        this.k.bonEncode(buffer);
        return this.v.bonEncode(buffer);
    }

    static bonDecode(buffer: BonBuffer): TabMeta {
        return new TabMeta(buffer.readBonCode(EnumType) as EnumType, buffer.readBonCode(EnumType) as EnumType);
    }
}
