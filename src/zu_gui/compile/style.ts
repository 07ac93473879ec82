import { StyleMap } from 'zu_gui/engine/tools';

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
