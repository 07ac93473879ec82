import { utf8Decode, utf8Encode } from 'zu_utils/util/util';
import type { BonBuffer } from './bon';
import { StructInfo } from './sinfo';
import { Struct, structMgr } from './struct_mgr';

const NAME = 'zu_utils/serialization/string_wrapper';
const NUMBER = 7777777777777;

/** A text that is decoded when it is first read, and encoded when its bytes are first needed. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the methods are added below
export class StringWrapper extends Struct {
    static override _$info = new StructInfo(NAME, NUMBER);
    private text?: string;
    private bytes?: Uint8Array | null;

    constructor(value?: string | Uint8Array) {
        super();
        if (typeof value === 'string') this.text = value;
        else this.bytes = value;
    }

    static bonType() {
        return NUMBER;
    }

    static override bonDecode(buffer: BonBuffer): StringWrapper {
        return new StringWrapper(buffer.readBin());
    }

    get string(): string {
        this.text ??= utf8Decode(this.bytes);
        return this.text;
    }

    set string(text: string) {
        this.text = text;
        this.bytes = undefined;
    }

    get buffer(): Uint8Array | null {
        this.bytes ??= utf8Encode(this.text);
        return this.bytes;
    }

    get length() {
        return this.string.length;
    }

    append(more: string) {
        this.string += more;
    }

    override bonEncode(buffer: BonBuffer) {
        return buffer.writeBin(this.buffer);
    }

    override toString() {
        return this.string;
    }

    [Symbol.iterator]() {
        return this.string[Symbol.iterator]();
    }
}

/** The wrapper also has the methods of strings. */
export interface StringWrapper extends Omit<string, 'length' | 'toString' | typeof Symbol.iterator> {}

/** String methods that are missing on older hosts. */
const NEWER = ['at', 'isWellFormed', 'replaceAll', 'toWellFormed'];

for (const name of [...Object.getOwnPropertyNames(String.prototype), ...NEWER]) {
    if (name in StringWrapper.prototype && name !== 'valueOf') continue;
    Object.defineProperty(StringWrapper.prototype, name, {
        configurable: true,
        value(this: StringWrapper, ...args: unknown[]) {
            const text = this.string as unknown as Record<string, (...args: unknown[]) => unknown>;
            if (!text[name]) throw new Error('Method not implemented.');
            return text[name](...args);
        },
    });
}

structMgr.register(NUMBER, StringWrapper, NAME);
// a container only stores the lower 32 bits of the number
structMgr.numberMap.set(NUMBER >>> 0, structMgr.lookup(StringWrapper)!);
