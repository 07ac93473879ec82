/*
 * Defines a serializable struct made of a path and a map of notes, and registers it with the
 * struct manager when the module is loaded. Encoding and decoding handle the path first and the
 * notes second, without field names, so both must keep the same order.
 */
import type { BonBuffer } from 'zu_utils/serialization/bon';
import { map, Str } from 'zu_utils/serialization/record';
import { FieldInfo, StructInfo } from 'zu_utils/serialization/sinfo';
import { addToMeta, removeFromMeta, Struct, type StructMgr, structMgr } from 'zu_utils/serialization/struct_mgr';
import { murmurhash3_32s } from 'zu_utils/util/hash';

const NAME = 'zu_utils/event/entrance.Entrance';
const Note = map(Str, Str);
const NOTES = new Map([
    ['constructor', 'true'],
    ['primary', 'path'],
    ['db', 'memory'],
]);

/** An entry point with notes. The parser of configuration tables calls the constructor with both values of a row. */
export class Entrance extends Struct {
    static override _$info = new StructInfo(NAME, murmurhash3_32s(NAME), NOTES, [
        new FieldInfo('path', Str.type),
        new FieldInfo('note', Note.type),
    ]);
    path?: string;
    note?: Map<string, string>;

    constructor(path?: string, note?: Map<string, string> | [string, string][], base?: Entrance) {
        super();
        // An empty string counts as given; only null or undefined falls back to `base`.
        this.path = path ?? base?.path;
        // Pairs become a new map in which the last of equal keys wins. A map, whether passed in or
        // taken from `base`, is shared and not copied.
        this.note = Array.isArray(note) ? new Map(note) : (note ?? base?.note);
    }

    static bonType() {
        return Entrance._$info.name_hash;
    }

    static override bonDecode(buffer: BonBuffer) {
        return new Entrance(Str.read(buffer), Note.read(buffer));
    }

    override addMeta(mgr: StructMgr) {
        if (!this._$meta) addToMeta(mgr, this);
    }

    override removeMeta() {
        removeFromMeta(this);
    }

    override bonEncode(buffer: BonBuffer) {
        buffer.writeUtf8(this.path);
        // Missing notes are written as an empty map, because decoding reads a map in any case.
        Note.write(buffer, this.note ?? new Map());
        return buffer;
    }
}

structMgr.register(Entrance.bonType(), Entrance, NAME);
