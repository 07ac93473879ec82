import { convertEntity } from './entity';
import type { Pieces } from './markup';
import { fail, isCode, isValue } from './pieces';

export const quote = (value: unknown) => JSON.stringify(value) ?? 'undefined';

/** Breaks between lines are there for the author's eye. */
export const tidy = (text: string) => convertEntity(text.replace(/\s*\n\s*/g, ''));

/** An expression for the text. Conditions in it become statements in `out`, which run before. */
export function writeText(pieces: Pieces, out: string[], newName: () => string): string {
    const write = (piece: Pieces[number]) => (isCode(piece) ? `_v.text(${piece.code})` : quote(tidy(piece)));
    if (pieces.every((piece) => !isCode(piece) || isValue(piece))) return `(""+${pieces.map(write).join('+')})`;
    const name = newName();
    const steps = pieces.map((piece) => (isCode(piece) && !isValue(piece) ? piece.code : `${name}+=${write(piece)};`));
    out.push(`let ${name}="";${steps.join('')}`);
    return name;
}

/** A lone value stays what it is, everything else becomes a text. */
export function writeValue(pieces: Pieces, out: string[], newName: () => string): string {
    const [first] = pieces;
    return isCode(first) && pieces.length === 1 && isValue(first) ? `(${first.code})` : writeText(pieces, out, newName);
}

/** Props can be written as an object with values in it. */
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
