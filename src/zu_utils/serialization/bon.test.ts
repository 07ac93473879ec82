import fc from 'fast-check';
import { expect, test } from 'vitest';
import { cloneObject } from 'zu_utils/util/clone';
import { BonBuffer } from './bon';
import { record, Str, U32 } from './record';

const bytesOf = (hex: string) => Uint8Array.from(hex.match(/../g) ?? [], (byte) => Number.parseInt(byte, 16));
const hexOf = (buffer: BonBuffer) => Buffer.from(buffer.getBuffer()).toString('hex');
const readerOf = (hex: string) => new BonBuffer(bytesOf(hex));

const golden: [string, string, (buffer: BonBuffer) => BonBuffer][] = [
    ['5', '15', (b) => b.writeInt(5)],
    ['0', '10', (b) => b.writeInt(0)],
    ['-1', '0f', (b) => b.writeInt(-1)],
    ['20', '2414', (b) => b.writeInt(20)],
    ['300', '252c01', (b) => b.writeInt(300)],
    ['-300', '0a2c01', (b) => b.writeInt(-300)],
    ['70000', '2670110100', (b) => b.writeInt(70000)],
    ['2^40', '27000000000001', (b) => b.writeInt(2 ** 40)],
    ['2^53 - 1', '28ffffffffffff1f00', (b) => b.writeInt(2 ** 53 - 1)],
    ['nothing as a number', '10', (b) => b.writeInt(undefined)],
    ['12.5 as a whole number', '1c', (b) => b.writeInt(12.5)],
    ['float 0', '03', (b) => b.writeF64(-0)],
    ['float 1', '04', (b) => b.writeF32(1)],
    ['2.5', '070000000000000440', (b) => b.writeF64(2.5)],
    ['short 2.5', '0600002040', (b) => b.writeF32(2.5)],
    ['"ab"', '2c6162', (b) => b.writeUtf8('ab')],
    ['no text', '2a', (b) => b.writeUtf8(null)],
    ['"学"', '2de5ada6', (b) => b.writeUtf8('学')],
    ['a lone surrogate', '2defbfbd', (b) => b.writeUtf8('\ud800')],
    ['1 is not true', '01', (b) => b.writeBool(1)],
    ['[1, 2]', 'f6070002000000121112', (b) => b.write([1, 2])],
    ['{a: 1}', 'f6070001000000' + '2b6111', (b) => b.write({ a: 1 })],
    ['a map', 'f6080003000000' + '112b6111', (b) => b.write(new Map([['a', 1]]))],
    ['16-bit elements', '730100020' + '0', (b) => b.write(new Uint16Array([1, 2]))],
    ['pint 5', '05', (b) => b.writePInt(5)],
    ['pint 128', '8080', (b) => b.writePInt(128)],
    ['pint 16384', 'c0004000', (b) => b.writePInt(16384)],
];

test.each(golden)('encodes %s as %s', (_name, hex, write) => {
    expect(hexOf(write(new BonBuffer()))).toBe(hex);
});

test('lengths of texts, binaries and containers move to wider headers at their limits', () => {
    const headers = [64, 65, 255, 256, 65535, 65536].map((size) => [
        hexOf(new BonBuffer().writeUtf8('a'.repeat(size))).slice(0, 2),
        hexOf(new BonBuffer().writeBin(new Uint8Array(size))).slice(0, 2),
        hexOf(new BonBuffer().writeCt(size, (b, n) => b.writeBon(new Uint8Array(n)), 0)).slice(0, 2),
    ]);
    expect(headers.map((tags) => tags.map((tag) => Number.parseInt(tag, 16)))).toEqual([
        [106, 175, 244],
        [107, 176, 245],
        [107, 176, 245],
        [108, 177, 246],
        [108, 177, 246],
        [109, 178, 247],
    ]);
    const long = Array.from({ length: 70000 }, (_, i) => i % 256);
    const buffer = new BonBuffer().write(long);
    expect(buffer.getType()).toBe(247);
    expect(buffer.read()).toEqual(long);
});

test('any text is encoded as standard UTF-8', () => {
    const text = fc.string({ unit: fc.integer({ min: 0, max: 0xffff }).map((unit) => String.fromCharCode(unit)) });
    fc.assert(
        fc.property(fc.oneof(text, fc.string({ unit: 'binary' })), (written) => {
            const buffer = new BonBuffer().writeUtf8(written);
            const size = Buffer.byteLength(written);
            expect(hexOf(buffer).slice(size > 64 ? 4 : 2)).toBe(Buffer.from(written).toString('hex'));
            expect(buffer.readUtf8()).toBe(Buffer.from(written).toString());
        }),
    );
    const damaged = fc.uint8Array({ min: 0x60, maxLength: 64 });
    fc.assert(
        fc.property(damaged, (bytes) => {
            const buffer = new BonBuffer(Uint8Array.from([42 + bytes.length, ...bytes]));
            expect(buffer.readUtf8()).toBe(Buffer.from(bytes).toString());
        }),
        { numRuns: 2000 },
    );
});

test('integers beyond 2^53 are rejected when written and returned as bytes when read', () => {
    for (const value of [2 ** 53, -(2 ** 53), 1e20, Number.NaN]) {
        expect(() => new BonBuffer().writeInt(value)).toThrow(`this is a bigInteger, can not write as number:${value}`);
    }
    expect(readerOf('28' + '0000000000002000').readInt()).toBe(2 ** 53);
    expect(readerOf('28' + '0100000000002000').readInt()).toEqual(bytesOf('0100000000002000'));
    expect(readerOf(`0e${'05'.padEnd(32, '0')}`).read()).toBe(-5);
    expect(readerOf(`29${'00'.repeat(8)}${'01'.padEnd(16, '0')}`).readBigInt()).toHaveLength(16);
    expect(hexOf(new BonBuffer().writeBigInt(bytesOf('0100000000002000')))).toBe('280100000000002000');
});

const value = fc.letrec((tie) => ({
    any: fc.oneof(
        { depthSize: 'small' },
        fc.constantFrom(null, true, false),
        fc.maxSafeInteger(),
        fc
            .double()
            .filter((x) => !Number.isInteger(x) || Math.abs(x) < 2 ** 53)
            // Negative zero is written as 0.
            .map((x) => x + 0),
        fc.string({ unit: 'grapheme' }),
        fc.uint8Array(),
        fc.array(tie('any')),
        fc.dictionary(
            fc.string().filter((key) => key !== '__proto__'),
            tie('any'),
            { noNullPrototype: true },
        ),
        fc.array(fc.tuple(tie('any'), tie('any'))).map((pairs) => new Map(pairs)),
    ),
})).any;

test('any value is read as it was written', () => {
    fc.assert(
        fc.property(value, (written) => {
            const buffer = new BonBuffer().write(written);
            expect(buffer.read()).toEqual(written);
            expect(buffer.head).toBe(buffer.tail);
        }),
    );
});

test('damaged data soon results in an error, without a huge list', () => {
    record('test/bon.Damaged', {}, { id: U32, name: Str });
    const attempt = (bytes: Uint8Array) => {
        try {
            new BonBuffer(bytes).read();
        } catch (error) {
            expect((error as Error).message).not.toBe('');
        }
    };
    const whole = new BonBuffer().write({ list: [1, 'two', new Map([[3, { four: 4.5 }]])], text: 'x'.repeat(70) });
    for (let end = 0; end < whole.tail; end++) {
        expect(() => new BonBuffer(whole.u8.slice(0, end)).read()).toThrow(/overflow/);
    }
    const spy = console.error;
    console.error = () => {};
    fc.assert(fc.property(fc.uint8Array({ maxLength: 200 }), attempt), { numRuns: 5000 });
    console.error = spy;
    // An array that claims 2^40 elements.
    expect(() => readerOf('f60b0002000000' + '27000000000001').read()).toThrow('readArray overflow');
});

test('a key "__proto__" does no harm', () => {
    const evil = new BonBuffer().write(JSON.parse('{"__proto__": {"isAdmin": true}, "a": 1}'));
    const read = evil.read() as Record<string, unknown>;
    expect(read).toEqual({ a: 1 });
    expect(read.isAdmin).toBeUndefined();
});

test.each([
    ['05', 'unused type :5'],
    ['08', 'unused type :8'],
    ['f9', 'invalid type :249'],
    ['ff', 'invalid type :255'],
])('reading %s fails: %s', (hex, message) => {
    expect(() => readerOf(hex).read()).toThrow(message);
});

test.each([
    ['readInt', '2a', '类型错误， 无法读, type: 42'],
    ['readBigInt', '2a', '非大整数， 无法读, type: 42'],
    ['readf', '15', '非浮点数， 无法读'],
    ['readBool', '15', '非布尔值， 无法读'],
    ['readUtf8', '6f', '非字符串， 无法读'],
    ['readBin', '2a', '非字二进制， 无法读'],
    ['readCt', '2a', '非容器， 无法读'],
] as const)('%s throws for other types and at the end of the data', (reader, hex, message) => {
    expect(() => readerOf(hex)[reader]()).toThrow(message);
    expect(() => new BonBuffer(new Uint8Array(4), 2, 2)[reader]()).toThrow(`${reader} overflow: 2`);
});

test('a buffer over a part of an array never reads or writes the rest of the array', () => {
    const array = bytesOf('1112131415');
    const buffer = new BonBuffer(array.subarray(1), 1, 3);
    expect([buffer.read(), buffer.read()]).toEqual([3, 4]);
    expect(() => buffer.read()).toThrow('read overflow: 3');
    buffer.writeU16(0x0102).writeU32(7);
    expect(buffer.u8).toHaveLength(11);
    expect([buffer.readU16(), buffer.readU32()]).toEqual([0x0102, 7]);
    expect(array[4]).toBe(0x15);
});

test('a value that cannot be encoded is rejected with the name of its type', () => {
    expect(() => new BonBuffer().write(new Set())).toThrow('The serialization of this type is not supported:Set');
    expect(new BonBuffer().writeBase(new Set()).tail).toBe(0);
});

test('built-in types without a container are decoded by their type', () => {
    const buffer = new BonBuffer()
        .writeBonCode(new Uint16Array([1, 515]))
        .writeBonCode([1, 'a'])
        .writeBonCode(0.5)
        .writeBonCode(null);
    expect(buffer.readBonCode(Uint16Array)).toEqual(new Uint16Array([1, 515]));
    expect(buffer.readBonCode(Array)).toEqual([1, 'a']);
    expect(buffer.readBonCode(Number)).toBe(0.5);
    expect(buffer.readBonCode(Map)).toBeNull();
});

test('decoded bytes are a copy, independent of the message', () => {
    const message = Buffer.from(
        new BonBuffer()
            .writeBin(new Uint8Array([1, 2]))
            .writeBin(null)
            .getBuffer(),
    );
    const read = new BonBuffer(message).readBin();
    message.fill(9);
    expect(read).toEqual(new Uint8Array([1, 2]));
});

test('a clone of a plain object is written like its original', () => {
    const seat = { row: 1, names: ['小明'] };
    expect(hexOf(new BonBuffer().write(cloneObject(seat)))).toBe(hexOf(new BonBuffer().write(seat)));
    const plain = cloneObject(cloneObject({ at: { x: 1 } }));
    expect(new BonBuffer(new BonBuffer().write(plain).getBuffer()).read()).toEqual({ at: { x: 1 } });
});
