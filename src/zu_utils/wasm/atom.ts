import { murmurhash3_32s } from 'zu_utils/util/hash';

/** Texts and the numbers that stand for them. */
export class AtomTable {
    stringMap = new Map<number, string>();
    numberMap = new Map<string, number>();

    get_string(number: number): string | undefined {
        return this.stringMap.get(number);
    }

    get_number(text: string): number | undefined {
        return this.numberMap.get(text);
    }

    set(number: number, text: string) {
        this.stringMap.set(number, text);
        this.numberMap.set(text, number);
    }
}

export const atomTable = new AtomTable();

export function getAtomnumber(atom: string | number): number {
    if (typeof atom === 'number') return atom;
    const known = atomTable.get_number(atom);
    if (known) return known;
    const number = murmurhash3_32s(atom, 0);
    atomTable.set(number, atom);
    return number;
}

/** Both forms of an atom. */
export function getAtom(atom: string | number): [number, string] {
    if (typeof atom === 'string') return [getAtomnumber(atom), atom];
    const text = atomTable.get_string(atom);
    if (text === undefined) throw new Error(`找不到字符串！！！， hash:${atom}`);
    return [atom, text];
}
