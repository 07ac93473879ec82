/** The order matters: "lt" is replaced before "amp", so "&amp;lt;" becomes "&lt;" and not "<". */
const entities: [name: string, code: number][] = [
    ['nbsp', 160],
    ['lt', 60],
    ['gt', 62],
    ['amp', 38],
    ['quot', 34],
    ['apos', 39],
    ['cent', 162],
    ['pound', 163],
    ['yen', 165],
    ['euro', 8364],
    ['sect', 167],
    ['copy', 169],
    ['reg', 174],
    ['trade', 8482],
    ['times', 215],
    ['divide', 247],
];

const patterns = entities.map(([name, code]) => [new RegExp(`&${name};`, 'gi'), String.fromCharCode(code)] as const);

/** Replaces character entities, such as "&lt;", by their characters. */
export function convertEntity(text: string): string {
    if (!text.includes('&')) return text;
    return patterns.reduce((converted, [pattern, sign]) => converted.replace(pattern, sign), text);
}

/** Like `convertEntity`, but first replaces hexadecimal references, such as "&#x42;". */
export const normalizText = (text: string) =>
    convertEntity(text.replace(/&#x([\da-f]+);/gi, (_all, code) => String.fromCharCode(Number.parseInt(code, 16))));
