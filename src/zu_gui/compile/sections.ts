/** A mistake in a source file, with its line, counted from 0. */
export class SourceError extends Error {
    constructor(
        message: string,
        public line: number,
    ) {
        super(message);
    }
}

export type SectionKind =
    'end' | 'else' | 'statement' | 'comment' | 'escaped' | 'if' | 'for' | 'elseif' | 'while' | 'let' | 'value';

/** The content of `{{...}}` in a template. */
export interface Section {
    kind: SectionKind;
    /** The text without its keyword or mark. */
    code: string;
    line: number;
    /** Whether the next word follows the keyword without a space: {{ifOpen}} is read as {{if Open}}. */
    lacksSpace?: boolean;
}

export const VALUE_REG = /\{\{([\s\S]*?)\}\}/g;

const marks: Record<string, SectionKind> = { ':': 'statement', '%': 'comment', '\\': 'escaped' };
const keywords: SectionKind[] = ['if', 'for', 'elseif', 'while', 'let'];

export function readSection(content: string, line: number): Section {
    const text = content.replace(/[\r\n\t]/g, ' ');
    if (text === 'end' || text === 'else') return { kind: text, code: '', line };
    const mark = marks[text[0]];
    if (mark) return { kind: mark, code: text.slice(1), line };
    const keyword = keywords.find((word) => text.startsWith(word) && text.length > word.length);
    if (keyword) {
        const rest = text.slice(keyword.length);
        return { kind: keyword, code: rest.trim(), line, lacksSpace: /^[\w$]/.test(rest) };
    }
    return { kind: 'value', code: text, line };
}
