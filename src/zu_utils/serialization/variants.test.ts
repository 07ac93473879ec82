/*
 * Checks records with variants, the string wrapper and the Entrance record by encoding values and
 * decoding them again. Some cases call bonEncode and bonDecode directly, others use write and
 * read, where the type has to be found from the number in the data.
 */
import { expect, test } from 'vitest';
import { Entrance } from 'zu_utils/event/entrance.struct';
import { BonBuffer } from './bon';
import { record, Str, U32 } from './record';
import { EnumType, Type } from './sinfo';
import { StringWrapper } from './string_wrapper';
import { variants } from './variants';

const Address = record('test/variants.Address', {}, { ip: Str });
const Rule = variants('test/variants.Rule', { IP: Address, LEVEL: U32, ANY: null });
const Room = record('test/variants.Room', {}, { rule: Rule, id: U32 });

test('a value with variants is decoded as the same variant', () => {
    expect(Rule.types).toEqual({ IP: 1, LEVEL: 2, ANY: 3 });
    // One rule for each kind of variant: a record, a plain number and no value.
    const rules = [new Rule(Rule.types.IP, new Address({ ip: '::1' })), new Rule(2, 7), new Rule(3)];
    for (const rule of rules) {
        // The id follows the rule in the encoding, so it only comes back as 5 if exactly the bytes
        // of the rule were consumed.
        const room = new Room({ rule, id: 5 });
        expect(new BonBuffer(new BonBuffer().write(room).getBuffer()).read()).toEqual(room);
    }
    expect(Room._$info.fields[0].ftype).toEqual(new EnumType(Type.Enum, Rule._$info));
    expect(Rule._$info.members.map((member) => member?.type)).toEqual([Type.Struct, Type.U32, undefined]);
    // Three variants make 4 the first number past the end, and 0 the one just before the start.
    expect(() => new Rule(4).bonEncode(new BonBuffer())).toThrow('bonEncode type error, A is not exist index:4');
    expect(() => Rule.bonDecode(new BonBuffer().writeInt(0))).toThrow('bonDecode type error, A is not exist index:0');
});

test('a wrapped text behaves like a string, and is encoded as bytes', () => {
    const wrapper = new StringWrapper('希望');
    wrapper.append('小学');
    expect([wrapper.length, wrapper.slice(2), `${wrapper}`, [...wrapper][0], wrapper.valueOf()]).toEqual([
        4,
        '小学',
        '希望小学',
        '希',
        '希望小学',
    ]);
    const buffer = wrapper.bonEncode(new BonBuffer());
    // Each of the four characters takes 3 bytes in UTF-8, which gives the 12.
    expect(buffer.getType()).toBe(111 + 12);
    expect(StringWrapper.bonDecode(buffer).string).toBe('希望小学');
    const framed = new BonBuffer(new BonBuffer().write([wrapper, 5]).getBuffer()).read() as unknown[];
    expect([`${framed[0]}`, framed[1]]).toEqual(['希望小学', 5]);
    // The wrapper looks for the method on the string at call time, so deleting it here is enough
    // to imitate an older host. It is put back for later code.
    const at = Object.getOwnPropertyDescriptor(String.prototype, 'at')!;
    Reflect.deleteProperty(String.prototype, 'at');
    expect(() => wrapper.at(0)).toThrow('Method not implemented.');
    Object.defineProperty(String.prototype, 'at', at);
});

test('an entrance is created from its values, from pairs, and from another one', () => {
    const first = new Entrance('a', [['x', '1']]);
    // The path is given, while the missing note is taken from the first entrance.
    const second = new Entrance('b', undefined, first);
    expect([second.path, second.note]).toEqual(['b', new Map([['x', '1']])]);
    expect(Entrance.bonDecode(second.bonEncode(new BonBuffer()))).toEqual(second);
});
