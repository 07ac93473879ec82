import { StyleMap, Tools } from 'zu_gui/engine/tools';
import { VNKeyWords } from 'zu_gui/widget/virtaul_node_keyword';
import { calJsonHash } from './node_hash';
import { rewrite } from './reform';

/** Name of `styleStr2Json` in generated templates. */
export const styleStr2JsonName = '_s';

const names = new Map<string, string>();

/** Converts "border-image-source" to "borderImageSource". */
export function camelcase(name: string): string {
    if (!name.includes('-')) return name;
    let camel = names.get(name);
    if (camel === undefined) {
        const [first, ...others] = name.split('-').filter(Boolean);
        camel = first + others.map((part) => part[0].toUpperCase() + part.slice(1)).join('');
        names.set(name, camel);
    }
    return camel;
}

/** Splits "name: value" at the first colon, since the value may contain others, as in an address. */
export function readDeclaration(text: string): [name: string, value: string | undefined] {
    const colon = text.indexOf(':');
    return colon < 0 ? [text.trim(), undefined] : [text.slice(0, colon).trim(), text.slice(colon + 1).trim()];
}

/** Writes the declarations of a text into an object, by their names in camel case. */
export function styleStr2Json(text: string, target: Record<string, unknown> = {}): Record<string, unknown> {
    for (const declaration of text.split(';')) {
        const [name, value] = readDeclaration(declaration);
        target[camelcase(name)] = value;
    }
    return target;
}

/** Writes the declarations of a text into a map, by the short codes of their names. */
export function styleStr2Map(text: string, target = new Map<string, string>()): Map<string, string> {
    for (const declaration of text.split(';')) {
        const [name, value] = readDeclaration(declaration);
        if (name && value) target.set(StyleMap[camelcase(name)], value);
    }
    return target;
}

/** Moves the style to a field of the node. Encodes only a constant style. */
export const styleWithJsonForm = (pieces: string[], start: number, end: number) =>
    rewrite(pieces, start, end, (_name, value, isBlock) => {
        const target = VNKeyWords.node;
        if (isBlock) {
            const count = `Object.keys(${target}.style).length`;
            return `${target}.style = _s(${value});${target}.styleSize = ${count};${target}.styleHash = _d(${target}.style);`;
        }
        const texts = styleStr2Json(JSON.parse(value)) as Record<string, string>;
        delete texts[''];
        const encoded = Object.entries(texts).map(([name, text]) => [
            name,
            name in StyleMap && name in Tools ? Tools.analy(name, text) : text,
        ]);
        const size = encoded.length ? `${target}.styleSize = ${encoded.length};` : '';
        const style = JSON.stringify(Object.fromEntries(encoded));
        return `${target}.style = ${style};${target}.styleHash = ${calJsonHash(texts)};${size}`;
    });
