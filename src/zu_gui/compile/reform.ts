import { VNKeyWords } from 'zu_gui/widget/virtaul_node_keyword';
import { nextHash } from 'zu_utils/util/hash';
import { calTextHash } from './node_hash';
import { eventNames } from './parts';

// Builders that write attributes one after the other into a node's map may have some of them moved to fields of their
// own. They write `$n.attrs["name"] = value;`, or a block that works the value out in "attrvalue" first.

const { node, attrs, event, eventHash } = VNKeyWords;
const ASSIGNMENT = new RegExp(`\\${node}\\.${attrs}\\["([^"]+)"\\] = `);

export type Rewrite = (name: string, value: string, isBlock: boolean) => string;

/** What the code between `start` and `end` gives the attribute. */
export function getValue(text: string, isBlock: boolean): string {
    if (isBlock) return text.slice(text.indexOf('{') + 1, text.search(ASSIGNMENT)).trim();
    return text.slice(text.indexOf('= ') + 2, text.lastIndexOf(';'));
}

/** Puts new code in the place of several pieces; the pieces stay as many as they were. */
export function rewrite(pieces: string[], start: number, end: number, write: Rewrite) {
    const text = pieces.slice(start, end).join('');
    const isBlock = text.startsWith('{');
    const name = ASSIGNMENT.exec(text)?.[1] ?? '';
    const value = getValue(text, isBlock);
    const code = write(name, isBlock ? 'attrvalue' : value, isBlock);
    pieces.fill('', start, end);
    pieces[start] = isBlock ? `{${value}${code}}` : code;
}

/** "w-class" and its like become fields. */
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
