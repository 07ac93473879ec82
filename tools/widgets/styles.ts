import { palette } from 'content/pictures/palette';
import { completeAnimation } from 'zu_gui/compile/animation';
import { SourceError } from 'zu_gui/compile/sections';
import { camelcase } from 'zu_gui/compile/style';
import { setters } from 'zu_gui/engine/style_setters';
import { Tools } from 'zu_gui/engine/tools';
import type { Pictures } from '../pictures/table';
import type { Declaration } from './sheet';
import { allowed } from './words';

/** These take numbers without a unit. */
const pure =
    /^(opacity|zIndex|flex.*|fontWeight|scale|borderImage.*|transform|filter|background|textGradient|.*[cC]olor)$/;

const dashed = (name: string) => name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
const properties = [...Object.keys(setters), 'animation', 'picture'];

/** Colours have names: $ink is the palette's "ink". */
const paint = (value: string, line: number) =>
    value.replace(/\$([\w-]+)/g, (_all, name: string) => {
        if (name in palette) return palette[name as keyof typeof palette];
        throw new SourceError(`there is no colour $${name}; ${allowed(name, Object.keys(palette))}`, line);
    });

/** The engine takes any other word for the usual one. */
const words: Record<string, string[]> = {
    display: ['flex', 'none'],
    visibility: ['visible', 'hidden'],
    overflow: ['visible', 'hidden'],
    pointerEvents: ['auto', 'none'],
    textAlign: ['left', 'center', 'right', 'justify'],
    objectFit: ['none', 'fill', 'contain', 'cover', 'scale-down'],
};

function objectionTo(property: string, text: string): string | undefined {
    if (words[property] && !words[property].includes(text)) return allowed(text, words[property]);
    if (/color$/i.test(property) && !/^(#[\da-f]{3,8}|rgba?\(.*\))$/i.test(text)) return 'a colour is #5C3A21 or $ink';
    if (!pure.test(property) && /(^|\s)-?\d*\.?\d*[1-9]\d*(\s|$)/.test(text)) return 'a length needs px or %';
    return complaintOf(property, text);
}

/** What the parser of a value complains about. */
function complaintOf(name: string, value: string): string | undefined {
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

/** The engine's texts for an author's declaration. Throws what is wrong with it. */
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
    const text = paint(value, line);
    const objection = objectionTo(property, text);
    if (objection) throw new SourceError(`${name}: ${value} has no meaning: ${objection}`, line);
    return [[property, text]];
}

/** Only texts take these: on a box they do nothing. */
export const stylesOfText = new Set([
    ...['color', 'textGradient', 'textStroke', 'textShadow', 'textAlign', 'textIndent', 'fontFamily', 'fontSize'],
    ...['fontStyle', 'fontWeight', 'letterSpacing', 'lineHeight', 'wordSpacing', 'whiteSpace'],
]);
