/*
 * Wraps an unsigned integer of 64 or 128 bits in a record that bon can write and read. Encoding
 * turns the value into a number or bytes with the helpers from `./util` and hands that to the
 * buffer; decoding takes the same path backwards. Both classes are registered with `structMgr`
 * when the module loads, under the hash of their name.
 */
import type { BonBuffer } from 'zu_utils/serialization/bon';
import { EnumType, FieldInfo, StructInfo, Type } from 'zu_utils/serialization/sinfo';
import { addToMeta, removeFromMeta, Struct, type StructMgr, structMgr } from 'zu_utils/serialization/struct_mgr';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import { u64Merge, u64Unwrap, u128Merge, u128Unwrap } from './util';

/** A record with a single integer, which can be too large for a number. */
abstract class BigStruct extends Struct {
    value: bigint;

    constructor(value?: bigint, base?: BigStruct) {
        super();
        // An explicit 0n counts as given, since `??` passes over just null and undefined, so it
        // wins over `base`.
        this.value = value ?? base?.value ?? 0n;
    }

    override addMeta(mgr: StructMgr) {
        if (!this._$meta) addToMeta(mgr, this);
    }

    override removeMeta() {
        removeFromMeta(this);
    }
}

const describe = (type: 'U64' | 'U128') => {
    const name = `zu_utils/math/bigint/big_struct.${type}`;
    const notes = new Map([['constructor', 'true']]);
    return new StructInfo(name, murmurhash3_32s(name), notes, [new FieldInfo('value', new EnumType(Type[type]))]);
};

export class U64 extends BigStruct {
    static override _$info = describe('U64');

    static bonType() {
        return U64._$info.name_hash;
    }

    static override bonDecode(buffer: BonBuffer) {
        return new U64(u64Merge(buffer.readBigInt()));
    }

    override bonEncode(buffer: BonBuffer) {
        // The value must be below 2n ** 64n, because `u64Unwrap` keeps the lowest 8 bytes.
        return buffer.writeBigInt(u64Unwrap(this.value));
    }
}

export class U128 extends BigStruct {
    static override _$info = describe('U128');

    static bonType() {
        return U128._$info.name_hash;
    }

    static override bonDecode(buffer: BonBuffer) {
        return new U128(u128Merge(buffer.readBigInt()));
    }

    override bonEncode(buffer: BonBuffer) {
        return buffer.writeBigInt(u128Unwrap(this.value));
    }
}

for (const type of [U64, U128]) structMgr.register(type.bonType(), type, type._$info.name);
