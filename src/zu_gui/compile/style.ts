import { StyleMap, Tools } from 'zu_gui/engine/tools';
import { VNKeyWords } from 'zu_gui/widget/virtaul_node_keyword';
import { calJsonHash } from './node_hash';
import { rewrite } from './reform';

/** The name under which generated templates know `styleStr2Json`. */
export const styleStr2JsonName = '_s';

const names = new Map<string, string>();

/** "border-image-source" gives "borderImageSource". */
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

/** Writes the declarations of a text into an object, by their names in camel case. */
export function styleStr2Json(text: string, target: Record<string, unknown> = {}): Record<string, unknown> {
    const parts = text.split(/\s*[;:]\s*/);
    for (let i = 0; i < parts.length; i += 2) target[camelcase(parts[i].trim())] = parts[i + 1]?.trim();
    return target;
}

/** Writes them into a map, by the short codes of their names. */
export function styleStr2Map(text: string, target = new Map<string, string>()): Map<string, string> {
    for (const declaration of text.split(';')) {
        const colon = declaration.indexOf(':');
        const name = declaration.slice(0, Math.max(colon, 0)).trim();
        const value = declaration.slice(colon + 1).trim();
        if (name && value) target.set(StyleMap[camelcase(name)], value);
    }
    return target;
}

/** Takes a style out of generated code's attributes: a fixed one is encoded here, others when the code runs. */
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
