/*
 * Parses a template whose sections have already been read. The pieces are first joined into one
 * text, with a single character for each section; `parse` then descends through this text
 * recursively and returns a tree of elements, texts, blocks and statements. The methods share the
 * cursor `at`: each starts at the cursor and leaves it behind what it has consumed. `addText` and
 * `addCode` must therefore be finished before `parse` begins.
 */
import { staticText } from './pieces';
import { type Section, SourceError } from './sections';

/** JavaScript code of a template section: a value, a statement, or the start or end of a block. */
export interface Code {
    code: string;
    section: Section;
}

/** Text and code in their order. */
export type Pieces = (string | Code)[];

export interface Attribute {
    name: string;
    /**
     * Empty both for an attribute without a value and for one with the value "".
     */
    pieces: Pieces;
    line: number;
}

export interface ElementNode {
    kind: 'element';
    tag: string;
    attributes: Attribute[];
    children: MarkupNode[];
    line: number;
}

export interface TextNode {
    kind: 'text';
    /**
     * Neighbouring text and values stay together: `a{{it.n}}b` gives "a", the code and "b". A node
     * with nothing but blanks is never created.
     */
    pieces: Pieces;
    line: number;
}

/** An "if" with all its branches, or a loop with a single one. */
export interface BlockNode {
    kind: 'block';
    /**
     * `{{if}}`, `{{elseif}}` and `{{else}}` give three branches, each with the section that starts
     * it.
     */
    branches: { head: Code; children: MarkupNode[] }[];
    /**
     * Kept because its code closes the `try` that the first head has opened.
     */
    end: Code;
}

/** A statement or a declaration. */
export interface CodeNode {
    kind: 'code';
    code: Code;
}

export type MarkupNode = ElementNode | TextNode | BlockNode | CodeNode;

// The text contains the character `FIRST + i` in place of section i, so that the markup around the sections can be
// parsed in a single pass.
const FIRST = 0xe000;
/**
 * The range has room for 6400 sections.
 */
const MARK = /[\ue000-\uf8ff]/;

const opens = new Set(['if', 'for', 'while']);

/** Collects the pieces of a template and parses them as markup. */
export class Markup {
    private text = '';
    private sections: Code[] = [];
    /** Offsets in the text, with the line of the template at each of them. */
    private lines: [at: number, line: number][] = [];
    private at = 0;

    addText(text: string, line: number) {
        this.lines.push([this.text.length, line]);
        this.text += text;
    }

    addCode(code: string, section: Section) {
        // A section shrinks to one character, so its own line breaks are missing from the text.
        // Recording the line at each piece makes up for them.
        this.lines.push([this.text.length, section.line]);
        // The character must be made before the push, while the length is still the index of the
        // new section.
        this.text += String.fromCharCode(FIRST + this.sections.length);
        this.sections.push({ code, section });
    }

    private lineAt(at: number): number {
        const from = this.lines.filter(([start]) => start <= at).at(-1) ?? [0, 0];
        return from[1] + this.text.slice(from[0], at).split('\n').length - 1;
    }

    fail(message: string, at = this.at): never {
        throw new SourceError(message, this.lineAt(at));
    }

    /**
     * Ordinary characters lead to an index that isn't in the list, and an offset past the end
     * leads to NaN; both give undefined.
     */
    private codeAt(at: number): Code | undefined {
        return this.sections[this.text.charCodeAt(at) - FIRST];
    }

    parse(): MarkupNode[] {
        this.at = 0;
        const nodes = this.parseNodes();
        // `parseNodes` stops at an end that it doesn't own. At the top level nobody owns one, so
        // remaining text means an end without a start.
        if (this.at < this.text.length) this.fail(this.describeEnd());
        return nodes;
    }

    private describeEnd(): string {
        const code = this.codeAt(this.at);
        return code ? `{{${code.section.kind}}} has nothing to end here` : 'this closing tag has no opening one';
    }

    /** Parses nodes until the end of the element or branch that contains them. */
    private parseNodes(): MarkupNode[] {
        const nodes: MarkupNode[] = [];
        while (this.at < this.text.length) {
            if (this.text.startsWith('<!--', this.at)) this.skipComment();
            else if (this.text.startsWith('</', this.at)) break;
            else if (this.text[this.at] === '<') nodes.push(this.parseElement());
            else {
                // Sections that end a branch must be left to `parseBlock`, and blocks and
                // statements must be taken here. `parseText` stops at each of these without
                // advancing, so passing one on would make this loop endless.
                const kind = this.codeAt(this.at)?.section.kind;
                if (kind === 'end' || kind === 'else' || kind === 'elseif') break;
                if (kind && opens.has(kind)) nodes.push(this.parseBlock());
                else if (kind === 'statement' || kind === 'let') {
                    nodes.push({ kind: 'code', code: this.codeAt(this.at++)! });
                } else this.parseText(nodes);
            }
        }
        return nodes;
    }

    private skipComment() {
        const end = this.text.indexOf('-->', this.at);
        if (end < 0) this.fail('this comment has no -->');
        // Sections within the comment are skipped too and don't become nodes.
        this.at = end + 3;
    }

    private parseBlock(): BlockNode {
        const start = this.at;
        const branches: BlockNode['branches'] = [];
        for (;;) {
            // Each round starts with the cursor on a head: first the opening section, then each
            // `else` or `elseif` at which the previous branch has stopped.
            const head = this.codeAt(this.at++)!;
            branches.push({ head, children: this.parseNodes() });
            // Undefined at the end of the text or at a closing tag. The error then points to the
            // opening section, as the place where the `{{end}}` went missing can't be known.
            const next = this.at < this.text.length ? this.codeAt(this.at) : undefined;
            if (!next) this.fail(`{{${branches[0].head.section.kind} ...}} has no {{end}}`, start);
            if (next.section.kind !== 'end') continue;
            this.at++;
            return { kind: 'block', branches, end: next };
        }
    }

    private parseText(nodes: MarkupNode[]) {
        const start = this.at;
        const pieces: Pieces = [];
        while (this.at < this.text.length && this.text[this.at] !== '<') {
            const code = this.codeAt(this.at);
            if (code && code.section.kind !== 'value') break;
            if (code) {
                pieces.push(code);
                this.at++;
            } else pieces.push(this.readText(/[<\ue000-\uf8ff]/));
        }
        // A value counts as content even if it may turn out empty at run time, so text with any
        // value in it is kept.
        const isBlank = pieces.every((piece) => typeof piece === 'string' && !piece.trim());
        if (!isBlank) nodes.push({ kind: 'text', pieces, line: this.lineAt(start) });
    }

    /**
     * Takes the rest if nothing matches, and returns "" without moving if the first character
     * matches. Callers use the empty result to notice a missing name.
     */
    private readText(until: RegExp): string {
        const rest = this.text.slice(this.at);
        const length = rest.search(until);
        const text = length < 0 ? rest : rest.slice(0, length);
        this.at += text.length;
        return text;
    }

    private skipBlanks() {
        while (/\s/.test(this.text[this.at] ?? '')) this.at++;
    }

    private parseElement(): ElementNode {
        const start = this.at++;
        // A section also ends the name, so a tag can't be written as `<{{it.tag}}>`; "w-tag"
        // serves for that.
        const tag = this.readText(/[^\w$-]/);
        if (!tag) this.fail('a tag needs a name right after its "<"', start);
        const node: ElementNode = { kind: 'element', tag, attributes: [], children: [], line: this.lineAt(start) };
        for (;;) {
            this.skipBlanks();
            if (this.text.startsWith('/>', this.at)) {
                this.at += 2;
                return renamed(node);
            }
            if (this.text[this.at] === '>') break;
            node.attributes.push(this.parseAttribute(tag));
        }
        this.at++;
        node.children = this.parseNodes();
        // The closing tag must repeat the written name with no blanks before ">". It is compared
        // before `renamed` applies "w-tag", so `<p w-tag="span">` is closed by `</p>`.
        const close = `</${tag}>`;
        if (!this.text.startsWith(close, this.at)) {
            const code = this.codeAt(this.at);
            const found = code ? `{{${code.section.kind}}}` : this.text.slice(this.at).split('>')[0] || 'the end';
            this.fail(`<${tag}> of line ${node.line + 1} has no ${close} before ${found}`);
        }
        this.at += close.length;
        return renamed(node);
    }

    private parseAttribute(tag: string): Attribute {
        const start = this.at;
        // A section can't be part of the name. One in place of a name is a condition around
        // attributes, which gets its own message.
        const name = this.readText(/[\s=>/\ue000-\uf8ff]/);
        if (!name) {
            const isCode = MARK.test(this.text[this.at] ?? '');
            this.fail(isCode ? `<${tag}>: conditions go into an attribute's value` : `<${tag}> isn't closed`);
        }
        const attribute = { name, pieces: [] as Pieces, line: this.lineAt(start) };
        if (this.text[this.at] !== '=') return attribute;
        this.at++;
        const quote = this.text[this.at];
        const code = this.codeAt(this.at);
        // A value that consists of one section needs no quotes, as in `n={{it.n}}`.
        if (code) {
            attribute.pieces.push(code);
            this.at++;
            return attribute;
        }
        if (quote !== '"' && quote !== "'") this.fail(`the value of ${name} needs quotes`);
        // Quotes inside a section can't end the value, since its code isn't in this text:
        // `n="{{it["a"]}}"` is two quotes around one character.
        const end = this.text.indexOf(quote, this.at + 1);
        if (end < 0) this.fail(`the value of ${name} has no closing quote`);
        // Both patterns include the quote, so no piece reaches beyond `end`.
        for (this.at++; this.at < end; ) {
            const piece = this.codeAt(this.at);
            if (piece) {
                attribute.pieces.push(piece);
                this.at++;
            } else attribute.pieces.push(this.readText(quote === '"' ? /["\ue000-\uf8ff]/ : /['\ue000-\uf8ff]/));
        }
        this.at = end + 1;
        return attribute;
    }
}

/** Replaces the tag by the attribute "w-tag", unless that contains code: the tag is then only known at run time. */
function renamed(node: ElementNode): ElementNode {
    const written = node.attributes.find(({ name }) => name === 'w-tag');
    const tag = staticText(written?.pieces)?.trim();
    // A blank "w-tag" changes nothing. One with code stays among the attributes, to be evaluated
    // later; otherwise the attribute is removed in a copy of the node.
    return tag ? { ...node, tag, attributes: node.attributes.filter((one) => one !== written) } : node;
}
