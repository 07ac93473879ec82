/*
 * Turns texts into numbers and back through the shared atom table. A new text is hashed and stored
 * on first use; a number can only be resolved after its text has been stored.
 */
import { murmurhash3_32s } from 'zu_utils/util/hash';
import { atomTable } from './snippets/gui_engine/js/utils';

export { AtomTable, atomTable } from './snippets/gui_engine/js/utils';

export function getAtomnumber(atom: string | number): number {
    if (typeof atom === 'number') return atom;
    const known = atomTable.get_number(atom);
    if (known) return known;
    // The seed is fixed, so equal texts hash equally.
    const number = murmurhash3_32s(atom, 0);
    atomTable.set(number, atom);
    return number;
}

/** Returns the number and the text of an atom. */
export function getAtom(atom: string | number): [number, string] {
    if (typeof atom === 'string') return [getAtomnumber(atom), atom];
    const text = atomTable.get_string(atom);
    if (text === undefined) throw new Error(`找不到字符串！！！， hash:${atom}`);
    return [atom, text];
}
