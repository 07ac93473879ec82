/*
 * Tests records from declaration to storage: their exact bytes, reading them back, default values,
 * type descriptions, and their registration and marking as parts of tables. The three records
 * declared at the top are registered in the shared `structMgr` when the module loads, and nothing
 * resets it between tests. Full names must therefore be unique across the tests, and a test that
 * looks at the latest registrations depends on which tests ran before it.
 */
import fc from 'fast-check';
import { expect, test, vi } from 'vitest';
import { BonBuffer } from './bon';
import { arr, Bool, bytes, F32, I32, json, map, option, record, Str, U8, U32, Usize, type ValueOf } from './record';
import { EnumInfo, EnumType, FieldInfo, StructInfo, TabMeta, Type } from './sinfo';
import { addToMeta, MStruct, Struct, type StructMeta, structMgr } from './struct_mgr';

const CmdsList = record(
    'app_a/struct/db_role.CmdsList',
    {},
    { saveTime: Usize.default(0), saveFram: Usize.default(0), count: U32.default(0), data: bytes.default() },
);
const Seat = record('test/record.Seat', { db: 'memory', primary: 'id' }, { id: U32, name: Str });
/**
 * Uses nearly every kind of field. Only `tags` and `levels` have initial values; the other fields
 * are absent from a new record until they are set.
 */
const Room = record(
    'test/record.Room',
    { db: 'memory', primary: 'id-name', dbMonitor: 'true' },
    {
        id: U32,
        name: Str,
        open: Bool,
        warmth: F32,
        floor: I32,
        plan: bytes,
        seat: Seat,
        seats: arr(Seat),
        prices: map(Str, arr(U32)),
        note: option(Str),
        extra: json<unknown>(),
        tags: arr(Str).default(),
        levels: map(Str, U32).default(),
    },
);

const hexOf = (buffer: BonBuffer) => Buffer.from(buffer.getBuffer()).toString('hex');

test('the encoding of a record never changes, with and without a container', () => {
    // Three zeros of one byte each (0 + 16 = 0x10), then 6f, the tag of an empty byte array.
    expect(hexOf(new CmdsList().bonEncode(new BonBuffer()))).toBe('1010106f');
    // f6 is 180 + 64 + 2, a container whose length follows as a u16. 0800 is 8: four bytes of type
    // and four of content. The type is the hash checked below, in little-endian order.
    expect(hexOf(new BonBuffer().write(new CmdsList()))).toBe('f60800ee9df3db1010106f');
    expect(CmdsList.bonType()).toBe(3690175982);
});

test('any record is read as it was written', () => {
    const u32 = fc.nat();
    // Whole graphemes contain no lone surrogates, which the encoder would replace with U+FFFD, so
    // the text read would differ.
    const text = fc.string({ unit: 'grapheme' });
    const seat = fc.record({ id: u32, name: text }).map((values) => new Seat(values));
    // Adding 0 to `warmth` turns -0 into 0, because the encoding keeps no sign for zero. In
    // `extra`, a key `__proto__` could set an object's prototype instead of a property, and
    // integers stay in the safe range because `writeInt` throws beyond it.
    const room = fc.record({
        id: u32,
        name: text,
        open: fc.boolean(),
        warmth: fc.float({ noNaN: true }).map((x) => x + 0),
        floor: fc.integer(),
        plan: fc.uint8Array(),
        seat,
        seats: fc.array(seat),
        prices: fc.array(fc.tuple(text, fc.array(u32))).map((pairs) => new Map(pairs)),
        note: fc.option(text, { nil: undefined }),
        extra: fc.object({
            key: fc.string().filter((key) => key !== '__proto__'),
            values: [fc.boolean(), fc.maxSafeInteger(), fc.string(), fc.constant(null)],
        }),
        tags: fc.array(text),
        levels: fc.array(fc.tuple(text, u32)).map((pairs) => new Map(pairs)),
    });
    fc.assert(
        fc.property(room, (values) => {
            const written = new Room(values);
            // `read` gets no hint of the type; it has to find the class through the type in the
            // container.
            const read = new BonBuffer(new BonBuffer().write(written).getBuffer()).read() as typeof written;
            expect(read).toBeInstanceOf(Room);
            // Comparing the encoded bytes covers all fields at once, including those that hold
            // maps or arbitrary JSON.
            expect(read.bonEncode(new BonBuffer()).getBuffer()).toEqual(written.bonEncode(new BonBuffer()).getBuffer());
            expect(read.seats).toEqual(written.seats);
            // An absent note must come back as undefined and not as an empty text, which has a tag
            // of its own.
            expect(read.note).toBe(written.note);
        }),
    );
});

test('each new record has its own default values', () => {
    const [a, b] = [new Room(), new Room()];
    // Changing one record's list must not show in the other, so the initial value has to be
    // created for each record.
    a.tags.push('x');
    expect([b.tags, b.levels, b.name]).toEqual([[], new Map(), undefined]);
    // `levels` is the last field, and its note holds the default as source text.
    expect(Room._$info.fields.at(-1)?.notes).toEqual(new Map([['default', 'new Map()']]));
});

test('the description carries names, notes and types', () => {
    expect(Room.name).toBe('Room');
    expect([...(Room._$info.notes ?? [])]).toEqual([
        ['db', 'memory'],
        ['primary', 'id-name'],
        ['dbMonitor', 'true'],
    ]);
    expect(CmdsList._$info.notes).toBeNull();
    const types = Object.fromEntries(Room._$info.fields.map(({ name, ftype }) => [name, ftype]));
    expect(types.plan).toEqual(new EnumType(Type.Arr, new EnumType(Type.U8)));
    // Not just an equal type but the same object, so lists of `U8` share the encoding of byte
    // arrays.
    expect(arr(U8)).toBe(bytes);
    expect(types.seats.into?.structType).toBe(Seat._$info);
    expect(types.extra.structType).toEqual(new StructInfo('_$Json', 1));
    const described = [
        Room._$info,
        new FieldInfo('x', types.prices, new Map([['default', '0']])),
        new EnumInfo('test.E', 7, null, [null, types.seat]),
        new EnumType(Type.Option, new EnumType(Type.Str)),
    ];
    for (const info of described) {
        // Takes the static decoder from the object's own class, so one loop can check several
        // kinds of description.
        const Info = info.constructor as unknown as { bonDecode(buffer: BonBuffer): object };
        expect(Info.bonDecode(info.bonEncode(new BonBuffer()))).toEqual(info);
    }
    const meta = new TabMeta(new EnumType(Type.U32), new EnumType(Type.Struct, Seat._$info));
    expect(TabMeta.bonDecode(meta.bonEncode(new BonBuffer()))).toEqual(meta);
});

test('a table row fills the fields in order, as far as it goes', () => {
    const seat: ValueOf<typeof Seat> = Seat.__create([4]);
    expect(seat).toEqual(new Seat({ id: 4 }));
    // `toEqual` ignores properties that are undefined, so only this line shows that a short row
    // leaves the field out entirely.
    expect('name' in seat).toBe(false);
});

test('the registry rejects duplicate types, and notifies late listeners of all types', () => {
    const seen: string[] = [];
    structMgr.onRegister((meta) => seen.push(meta.name));
    // The listener was added after these registrations and still hears of them. The last three are
    // the records at the top only as long as no earlier test registers another.
    expect(seen.slice(-3)).toEqual(['app_a/struct/db_role.CmdsList', 'test/record.Seat', 'test/record.Room']);
    record('test/record.Late', {}, { id: U32 });
    expect(seen.at(-1)).toBe('test/record.Late');
    expect(() => record('test/record.Seat', {}, {})).toThrow('class already register, name:test/record.Seat');
    // Keeps the expected message out of the test output and records it for the check below.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(() => structMgr.getConstructor(12345)).toThrow('12345');
    expect(log).toHaveBeenCalledWith('look struct meta fail, hashName:', 12345);
});

test('a table row marks the records in its fields, and unmarks them when it is removed', () => {
    const room = new Room({ seat: new Seat({ id: 1 }), seats: [new Seat()] });
    room.addMeta(structMgr);
    // The second call must have no effect; the record returns early once it has a `_$meta`.
    room.addMeta(structMgr);
    // Only records directly in a field are marked. The one inside the `seats` list stays unmarked,
    // although its type has a table.
    expect([room._$meta, room.seat._$meta, room.seats[0]._$meta].map((meta) => meta?.name)).toEqual([
        'test/record.Room',
        'test/record.Seat',
        undefined,
    ]);
    room.removeMeta();
    expect([room._$meta, room.seat._$meta]).toEqual([null, null]);

    // `Key` has no `db` note, so its own `addMeta` and `removeMeta` do nothing. The record that
    // contains it has to mark and unmark it.
    const Key = record('test/record.Key', {}, { user: Str });
    const account = new (record('test/record.Account', { db: 'memory', primary: 'key' }, { key: Key }))({
        key: new Key(),
    });
    account.addMeta(structMgr);
    expect(account.key._$meta?.name).toBe('test/record.Key');
    account.removeMeta();
    expect(account.key._$meta).toBeNull();
    // A class that was never registered has no entry to be added to.
    expect(() => addToMeta(structMgr, new (class Stranger extends Struct {})())).toThrow(
        'unregister struct, name:Stranger',
    );
});

test('a table with listeners numbers its records, and reports added and removed ones', () => {
    class Watched extends MStruct {}
    Watched._$info = new StructInfo('test/record.Watched', 99);
    structMgr.register(99, Watched, 'test/record.Watched');
    const meta = structMgr.lookup(Watched) as StructMeta & { [key: string]: (listener: unknown) => void };
    const trace: unknown[] = [];
    // Removes itself while the listeners are being called; the one added after it must still run,
    // as 'after' in the trace shows.
    const once = (item: Struct) => {
        trace.push(['remove', item._$index]);
        meta.removeRemoveListener(once);
    };
    meta.addAddListener((item: Struct) => trace.push(['add', item._$index]));
    meta.addRemoveListener(once);
    meta.addRemoveListener(() => trace.push('after'));
    const [a, b, c] = [new Watched(), new Watched(), new Watched()];
    meta.addStruct(a);
    // Inserting at 5 moves the numbering on, so the next added record gets 6.
    meta.insertStruct(b, 5);
    meta.addStruct(c);
    meta.delStruct(b);
    // An insertion is reported as an addition, and a removed record still has its number while the
    // listeners run.
    expect(trace).toEqual([['add', 0], ['add', 5], ['add', 6], ['remove', 5], 'after']);
    expect(() => meta.delStruct(b)).toThrow('StructMeta Error:struct is not exist!,index:-1');
});

test('an incomplete type is decoded together with the data after it', () => {
    // These types normally carry an inner type or description; here it is left out.
    const types = [Type.Arr, Type.Option, Type.Map, Type.Struct, Type.Enum].map((type) => new EnumType(type));
    const buffer = new BonBuffer();
    for (const type of types) type.bonEncode(buffer);
    buffer.writeUtf8('next');
    const read = new BonBuffer(buffer.getBuffer());
    expect(types.map(() => EnumType.bonDecode(read).type)).toEqual(types.map(({ type }) => type));
    // Succeeds only if the decoders consumed exactly the bytes of the five types and took nothing
    // from the text.
    expect(read.readUtf8()).toBe('next');
});
