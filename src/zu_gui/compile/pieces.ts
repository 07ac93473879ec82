import type { Code, MarkupNode, Pieces } from './markup';
import { SourceError } from './sections';

export const fail = (message: string, line: number): never => {
    throw new SourceError(message, line);
};

export const isCode = (piece: string | Code): piece is Code => typeof piece !== 'string';
export const isValue = (piece: string | Code): boolean => isCode(piece) && piece.section.kind === 'value';
export const hasCode = (pieces: Pieces | undefined) => Boolean(pieces?.some(isCode));

/** Returns the text of the pieces, or undefined if they contain code. */
export const staticText = (pieces: Pieces | undefined) =>
    !pieces || hasCode(pieces) ? undefined : (pieces as string[]).join('');

/** Returns the pieces as their author wrote them, shortened for an error message. */
export const show = (pieces: Pieces) => {
    const text = pieces.map((piece) => (isCode(piece) ? `{{${piece.section.code}}}` : piece)).join('');
    return text.trim().slice(0, 40);
};

/** Returns the texts and template sections of the nodes as one list. */
export function flatten(nodes: MarkupNode[], tag: string): Pieces {
    return nodes.flatMap((node): Pieces => {
        if (node.kind === 'text') return node.pieces;
        if (node.kind === 'code') return [node.code];
        if (node.kind === 'element') return fail(`<${tag}> holds no elements, but here is <${node.tag}>`, node.line);
        const branches = node.branches.flatMap(({ head, children }) => [head, ...flatten(children, tag)]);
        return [...branches, node.end];
    });
}

/** Splits a style at its semicolons, except those inside of sections. */
export function splitDeclarations(pieces: Pieces): Pieces[] {
    const declarations: Pieces[] = [[]];
    for (const piece of pieces) {
        if (isCode(piece)) {
            declarations.at(-1)!.push(piece);
            continue;
        }
        piece.split(';').forEach((part, i) => {
            if (i) declarations.push([]);
            declarations.at(-1)!.push(part);
        });
    }
    return declarations.filter((one) => one.some((piece) => isCode(piece) || piece.trim()));
}
