/*
 * Builds record classes whose instances hold a variant number and the value that belongs to it.
 * The member list yields the field codecs, the numbering and the EnumInfo; the class made from
 * them is registered at once. Encoding writes the number first, because decoding needs it to
 * choose the codec for the value.
 */
import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { BonBuffer } from './bon';
import { type FieldSpec, fieldOf, type ValueOf } from './record';
import { EnumInfo } from './sinfo';
import { Struct, structMgr } from './struct_mgr';

type Members = Record<string, FieldSpec | null>;
type AnyValue<M extends Members> = ValueOf<NonNullable<M[keyof M]>> | undefined;

export interface VariantClass<M extends Members> {
    new (enum_type?: number, value?: AnyValue<M>): Struct & { enum_type: number; value: AnyValue<M> };
    /** The number of each variant, from 1. */
    readonly types: { readonly [K in keyof M]: number };
    _$info: EnumInfo;
    bonType(): number;
    bonDecode(buffer: BonBuffer): Struct & { enum_type: number; value: AnyValue<M> };
}

/** Declares a record that holds a value of one of several types; null stands for a variant without a value. */
export function variants<M extends Members>(fullName: string, members: M): VariantClass<M> {
    // Values and keys are listed in the same order, so index i here belongs to number i + 1 below.
    // Reordering members changes the numbers in encoded data.
    const fields = Object.values(members).map((member) => member && fieldOf(member));
    const types = Object.fromEntries(Object.keys(members).map((name, i) => [name, i + 1]));
    const info = new EnumInfo(
        fullName,
        murmurhash3_32s(fullName),
        null,
        fields.map((field) => field?.type ?? null),
    );
    // 'test/variants.Rule' gives 'Rule'. Without a dot, indexOf returns -1 and the whole name is
    // kept.
    const typeName = fullName.slice(fullName.indexOf('.') + 1);

    const find = (number: number, action: string) => {
        // Undefined means that there is no such variant, as for 0, which reads index -1. Null is a
        // variant without a value and is returned.
        const field = fields[number - 1];
        if (field === undefined) throw new Error(`${action} type error, A is not exist index:${number}`);
        return field;
    };

    const { [typeName]: Declared } = {
        [typeName]: class extends Struct {
            static override _$info = info;
            static types = types;

            constructor(
                public enum_type = 0,
                public value?: unknown,
            ) {
                super();
            }

            static bonType() {
                return info.name_hash;
            }

            static override bonDecode(buffer: BonBuffer): Struct {
                const number = buffer.readInt();
                return new Declared(number, find(number, 'bonDecode')?.read(buffer));
            }

            override bonEncode(buffer: BonBuffer) {
                // Looked up before the first write, so an unknown number throws without leaving a
                // partial record in the buffer.
                const field = find(this.enum_type, 'bonEncode');
                buffer.writeInt(this.enum_type);
                field?.write(buffer, this.value);
                return buffer;
            }
        },
    };
    structMgr.register(info.name_hash, Declared, fullName);
    return Declared as unknown as VariantClass<M>;
}
