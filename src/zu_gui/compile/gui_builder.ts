/*
 * Builds the source of a template's function in two stages. While `build` walks through the
 * template, each section is checked and collected together with the text in a `Markup`.
 * `funString` comes last: it parses the collected markup, lets the optional `Knowledge` change the
 * nodes, and has a `Writer` turn them into code.
 */
import { es6FOR1, es6FOR2, VARNAME } from './compile';
import { Markup, type MarkupNode } from './markup';
import { fail } from './pieces';
import type { Section } from './sections';
import { type Encode, Writer } from './writer';

/** Optional steps, provided by a build that knows the style sheets and images. */
export interface Knowledge {
    /** Called before the code is written. May change the nodes. */
    prepare?(nodes: MarkupNode[]): void;
    encode?: Encode;
}

/**
 * Statements and blocks have no line of their own and take it from their first section.
 */
const lineOf = (node: MarkupNode): number => {
    if (node.kind === 'code') return node.code.section.line;
    return node.kind === 'block' ? node.branches[0].head.section.line : node.line;
};

/**
 * Kinds whose code must be one complete expression. Loops have their own pattern, and declarations
 * and statements wouldn't parse inside `return (...)`.
 */
const expressions = new Set(['if', 'elseif', 'while', 'value']);

/** Rejects expressions with a syntax error, and sections that would run, but not as their author meant. */
function checkSection({ kind, code, line, lacksSpace }: Section) {
    // Restores what the author typed: "ifOpen" is read as `if` with the code "Open", and the
    // message must show both readings.
    const written = kind === 'value' ? code : `${kind}${lacksSpace ? '' : ' '}${code}`;
    if (lacksSpace) fail(`{{${written}}} reads as {{${kind} ${code}}}; a name needs brackets: {{(${written})}}`, line);
    if (kind === 'value' && /^\s*(end|else)\s*$/.test(code)) fail(`{{${code}}} must be {{${code.trim()}}}`, line);
    // `loopOf` merely looks for the word "of", so a head such as "a b of c" gets past it and is
    // stopped here.
    if (kind === 'for' && !/^[\w$]+(\s*,\s*[\w$]+)?\s+of\s/.test(code)) {
        fail(`a loop is {{for one of all}} or {{for key, one of all}}, not {{${written}}}`, line);
    }
    if (!expressions.has(kind)) return;
    try {
        // Parses the expression without running it. The line break keeps a trailing `//` comment
        // from swallowing the bracket.
        new Function(`return (${code}\n)`);
    } catch (error) {
        fail(`${(error as Error).message} in {{${written}}}`, line);
    }
}

/** Compiles a template to the function that returns its virtual nodes. */
export class GuiBuilder {
    line = 0;
    version = 'es6';
    private names = VARNAME;
    private markup = new Markup();
    /**
     * A set, so each helper is declared once however many loops use it.
     */
    private loops = new Set<string>();
    private count = 0;

    constructor(private knowledge: Knowledge = {}) {}

    setVarname(names: string) {
        this.names = names;
    }

    /** Ignored: the generated code has no comments. */
    setComment(_wanted: boolean) {}
    putComment(_text: string) {}

    putText(text: string) {
        this.markup.addText(text, this.line);
    }

    putCode(code: string, section?: Section) {
        checkSection(section!);
        this.markup.addCode(code, section!);
    }

    putVar(code: string, section?: Section) {
        this.putCode(code, section);
    }

    getTempVar() {
        return `_${this.count++}`;
    }

    useFor1() {
        this.loops.add(es6FOR1);
    }

    useFor2() {
        this.loops.add(es6FOR2);
    }

    onFailure = (line: number) => `_v.fail(_e,_path,${line + 1});`;

    funString(): string {
        const nodes = this.markup.parse();
        this.knowledge.prepare?.(nodes);
        const roots = nodes.filter((node) => node.kind !== 'code');
        const wrong = roots.find((node) => node.kind !== 'element') ?? roots[1];
        if (wrong || !roots.length) {
            fail('a template is one element that is always there: put all into one <div>', wrong ? lineOf(wrong) : 0);
        }
        const writer = new Writer(this.onFailure, this.knowledge.encode);
        const body = writer.writeRoot(nodes);
        // The loop helpers and `$t` live in the outer function, so the table is created on the
        // first call and reused by later ones.
        return ` (()=>{${[...this.loops].join('')}let $t;return (${this.names})=>{
it=it||{};const $s=$t||($t=[${writer.table.join(',\n')}]);
${body}
}})()`;
    }
}
