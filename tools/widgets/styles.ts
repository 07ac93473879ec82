import { palette } from 'content/pictures/palette';
import { completeAnimation } from 'zu_gui/compile/animation';
import { SourceError } from 'zu_gui/compile/sections';
import { camelcase } from 'zu_gui/compile/style';
import { setters } from 'zu_gui/engine/style_setters';
import { Tools } from 'zu_gui/engine/tools';
import type { Pictures } from '../pictures/table';
import type { Declaration } from './sheet';
import { allowed } from './words';

/** Properties excluded from the check for missing units, since most of them can contain plain numbers. */
const unitless =
    /^(opacity|zIndex|flex.*|fontWeight|scale|borderImage.*|transform|filter|background|textGradient|.*[cC]olor)$/;

const dashed = (name: string) => name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
const properties = [...Object.keys(setters), 'animation', 'picture'];

/** Replaces names of colours: $ink is the palette's "ink". */
const resolveColours = (value: string, line: number) =>
    value.replace(/\$([\w-]+)/g, (_all, name: string) => {
        if (name in palette) return palette[name as keyof typeof palette];
        throw new SourceError(`there is no colour $${name}; ${allowed(name, Object.keys(palette))}`, line);
    });

/** Keywords by property. The GUI treats any other word like the default, without a warning. */
const keywords: Record<string, string[]> = {
    display: ['flex', 'none'],
    visibility: ['visible', 'hidden'],
    overflow: ['visible', 'hidden'],
    pointerEvents: ['auto', 'none'],
    textAlign: ['left', 'center', 'right', 'justify'],
    objectFit: ['none', 'fill', 'contain', 'cover', 'scale-down'],
};

function problemOf(property: string, text: string): string | undefined {
    if (keywords[property] && !keywords[property].includes(text)) return allowed(text, keywords[property]);
    if (/color$/i.test(property) && !/^(#[\da-f]{3,8}|rgba?\(.*\))$/i.test(text)) return 'a colour is #5C3A21 or $ink';
    if (!unitless.test(property) && /(^|\s)-?\d*\.?\d*[1-9]\d*(\s|$)/.test(text)) return 'a length needs px or %';
    return parserWarning(property, text);
}

/** Returns the first warning of the GUI's style parser for a value. */
function parserWarning(name: string, value: string): string | undefined {
    const complaints: string[] = [];
    const { warn, error } = console;
    const listen = (...parts: unknown[]) => complaints.push(parts.join(' '));
    Object.assign(console, { warn: listen, error: listen });
    try {
        if (Tools.analy(name, value) === undefined) complaints.push('there is no such value');
    } finally {
        Object.assign(console, { warn, error });
    }
    return complaints[0];
}

/** Converts a declaration of a sheet to styles of the GUI. Throws a `SourceError` if it is invalid. */
export function readDeclaration(
    { name, value, line }: Declaration,
    pictures: Pictures,
): [name: string, text: string][] {
    const property = camelcase(name);
    if (!properties.includes(property)) {
        throw new SourceError(`there is no style ${name}; ${allowed(name, properties.map(dashed))}`, line);
    }
    if (property === 'picture') return pictures.styleOf(value, line);
    if (property === 'animation') return [[property, completeAnimation(value, line)]];
    const text = resolveColours(value, line);
    const problem = problemOf(property, text);
    if (problem) throw new SourceError(`${name}: ${value} is invalid: ${problem}`, line);
    return [[property, text]];
}

/** Styles that only work on texts, not on boxes. */
export const stylesOfText = new Set([
    ...['color', 'textGradient', 'textStroke', 'textShadow', 'textAlign', 'textIndent', 'fontFamily', 'fontSize'],
    ...['fontStyle', 'fontWeight', 'letterSpacing', 'lineHeight', 'wordSpacing', 'whiteSpace'],
]);
