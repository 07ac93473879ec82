import { VNKeyWords } from 'zu_gui/widget/virtaul_node_keyword';
import { nextHash } from 'zu_utils/util/hash';
import { calTextHash } from './node_hash';
import { eventNames } from './parts';

// For builders that write one statement for each attribute of a node: moves some of the attributes to fields of the
// node. The statement is `$n.attrs["name"] = value;`, or a block that first computes the value in "attrvalue".

const { node, attrs, event, eventHash } = VNKeyWords;
const ASSIGNMENT = new RegExp(`\\${node}\\.${attrs}\\["([^"]+)"\\] = `);

export type Rewrite = (name: string, value: string, isBlock: boolean) => string;

/** Returns the source of an attribute's value. For a block, these are the statements that compute it. */
export function getValue(text: string, isBlock: boolean): string {
    if (isBlock) return text.slice(text.indexOf('{') + 1, text.search(ASSIGNMENT)).trim();
    return text.slice(text.indexOf('= ') + 2, text.lastIndexOf(';'));
}

/** Replaces several pieces by new code. The number of pieces stays the same. */
export function rewrite(pieces: string[], start: number, end: number, write: Rewrite) {
    const text = pieces.slice(start, end).join('');
    const isBlock = text.startsWith('{');
    const name = ASSIGNMENT.exec(text)?.[1] ?? '';
    const value = getValue(text, isBlock);
    const code = write(name, isBlock ? 'attrvalue' : value, isBlock);
    pieces.fill('', start, end);
    pieces[start] = isBlock ? `{${value}${code}}` : code;
}

/** Moves "w-class" and similar attributes to fields of the node. */
export const reformClass = (pieces: string[], start: number, end: number) =>
    rewrite(pieces, start, end, (name, value) => {
        const field = name === 'w-class' ? 'wclass' : name;
        return `${node}.${VNKeyWords[field as keyof typeof VNKeyWords] ?? field} = ${value};`;
    });

export const reformEvent = (pieces: string[], start: number, end: number) =>
    rewrite(pieces, start, end, (name, value, isBlock) => {
        const type = eventNames[name] ?? name;
        const typeHash = calTextHash(type);
        const own = isBlock ? `_j(${typeHash}, _c(${value}))` : nextHash(typeHash, calTextHash(JSON.parse(value)));
        return (
            `${node}.${event}["${type}"] = ${value};` + `${node}.${eventHash} = _j(${node}.${eventHash} || 0, ${own});`
        );
    });
