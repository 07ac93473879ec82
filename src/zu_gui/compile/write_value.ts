import { convertEntity } from './entity';
import type { Pieces } from './markup';
import { fail, isCode, isValue } from './pieces';

export const quote = (value: unknown) => JSON.stringify(value) ?? 'undefined';

/** Removes line breaks and indentation, which only structure the template, and replaces character entities. */
export const normalise = (text: string) => convertEntity(text.replace(/\s*\n\s*/g, ''));

/** Returns an expression for the text. Conditions in the text become statements in `out`, which run first. */
export function writeText(pieces: Pieces, out: string[], newName: () => string): string {
    const write = (piece: Pieces[number]) => (isCode(piece) ? `_v.text(${piece.code})` : quote(normalise(piece)));
    if (pieces.every((piece) => !isCode(piece) || isValue(piece))) return `(""+${pieces.map(write).join('+')})`;
    const name = newName();
    const steps = pieces.map((piece) => (isCode(piece) && !isValue(piece) ? piece.code : `${name}+=${write(piece)};`));
    out.push(`let ${name}="";${steps.join('')}`);
    return name;
}

/**
 * Returns an expression for a value. The value of a single section keeps its type, everything else becomes a string.
 */
export function writeValue(pieces: Pieces, out: string[], newName: () => string): string {
    const [first] = pieces;
    return isCode(first) && pieces.length === 1 && isValue(first) ? `(${first.code})` : writeText(pieces, out, newName);
}

/** Whether the props are written as an object or an array. */
export const isObject = ([first]: Pieces) => typeof first === 'string' && /^\s*[{[]/.test(first);

export function writeObject(pieces: Pieces): string {
    let quoted = '';
    const written = pieces.map((piece) => {
        if (isCode(piece)) {
            if (!isValue(piece)) fail('props take values, no conditions', piece.section.line);
            return quoted ? `${quoted}+_v.text(${piece.code})+${quoted}` : `(${piece.code})`;
        }
        for (const [sign] of piece.matchAll(/\\.|["']/g)) {
            if (!quoted && sign.length === 1) quoted = sign;
            else if (sign === quoted) quoted = '';
        }
        return piece;
    });
    return written.join('').trim();
}
