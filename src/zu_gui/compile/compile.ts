import { readSection, type Section, SourceError, VALUE_REG } from './sections';

/** Parameters of a template's function: configuration, props, state and widget, and spare names. */
export const VARNAME = '_cfg, it, it1, it2, it3, it4, it5, it6, it7, it8';

/**
 * Source of the ES6 functions for loops. `FOR1` returns the values of a list, map or set and the keys of any other
 * object; `FOR2` returns keys with values.
 */
export const es6FOR1 = 'const FOR1 = (o) => (!o ? [] : typeof o.values === "function" ? o.values() : Object.keys(o));';
export const es6FOR2 =
    'const FOR2 = (o) => (!o ? [] : typeof o.entries === "function" ? o.entries() : Object.entries(o));';
export const FOR1 = 'function FOR1(o) { var r = []; for (var k in o) r.push(k); return r; }';
export const FOR2 = 'function FOR2(o) { var r = []; for (var k in o) r.push([k, o[k]]); return r; }';

/** Receives a template piece by piece and returns the source of its function. */
export interface Builder {
    line: number;
    version: string;
    setVarname(names: string): void;
    setComment(wanted: boolean): void;
    putText(text: string): void;
    /** `section` is the part of the template from which the code was made. */
    putCode(code: string, section?: Section): void;
    putComment(text: string): void;
    putVar(code: string, section?: Section): void;
    getTempVar(): string;
    useFor1(): void;
    useFor2(): void;
    funString(): string;
    /** Returns the code that handles a runtime error in this line of the template. */
    onFailure?(line: number): string;
}

export type BuilderClass<Arg = unknown> = new (arg?: Arg) => Builder;

const fail = (section: Section, text: string): never => {
    throw new SourceError(`template compile exception: ${text}`, section.line);
};

/** Returns the head of a loop. Uses `FOR2` if there are two names, for key and value, and `FOR1` if there is one. */
function loopOf(section: Section, builder: Builder): string {
    const at = section.code.search(/\bof\b/);
    if (at < 0) fail(section, `for ${section.code}`);
    const names = section.code.slice(0, at).split(',');
    const collection = section.code.slice(at + 2).trim();
    const isPair = names.length > 1;
    if (isPair) builder.useFor2();
    else builder.useFor1();
    const entries = `${isPair ? 'FOR2' : 'FOR1'}(${collection})`;
    const trimmed = names.map((name) => name.trim());
    if (builder.version !== 'es5') return `for(const ${isPair ? `[${trimmed}]` : trimmed[0]} of ${entries}){`;
    const [all, index] = [builder.getTempVar(), builder.getTempVar()];
    const one = `${all}[${index}]`;
    const values = isPair ? `${trimmed[0]}=${one}[0],${trimmed[1]}=${one}[1]` : `${trimmed[0]}=${one}`;
    return `for(var ${all}=${entries},${index}=0;${index}<${all}.length;${index}++){var ${values};`;
}

const caught = (builder: Builder, line: number) => `catch(_e){${builder.onFailure?.(line) ?? ''}}`;

const writers: Record<Section['kind'], (section: Section, builder: Builder) => void> = {
    end: (section, builder) => builder.putCode(`}}${caught(builder, section.line)}`, section),
    else: (section, builder) => builder.putCode('}else{', section),
    elseif: (section, builder) => builder.putCode(`}else if(${section.code}){`, section),
    if: (section, builder) => builder.putCode(`try{if(${section.code}){`, section),
    while: (section, builder) => builder.putCode(`try{while(${section.code}){`, section),
    for: (section, builder) => builder.putCode(`try{${loopOf(section, builder)}`, section),
    statement: (section, builder) => builder.putCode(`try{${section.code}}${caught(builder, section.line)}`, section),
    let(section, builder) {
        if (section.code.indexOf('=') < 1) fail(section, `let ${section.code}`);
        builder.putCode(`${builder.version === 'es5' ? 'var' : 'let'} ${section.code};`, section);
    },
    comment() {},
    escaped: (section, builder) => builder.putText(`{{${section.code}}}`),
    value(section, builder) {
        builder.putComment(section.code);
        builder.putVar(section.code, section);
    },
};

const linesIn = (text: string) => text.split('\n').length - 1;

/** Returns the source of a template's function. Throws a `SourceError` if the template has a mistake. */
export function build(text: string, builder: Builder, pattern = VALUE_REG, group = 1): string {
    let end = 0;
    const putText = (literal: string) => {
        if (literal) builder.putText(literal);
        builder.line += linesIn(literal);
    };
    for (const match of text.matchAll(pattern)) {
        putText(text.slice(end, match.index));
        const section = readSection(match[group], builder.line);
        writers[section.kind](section, builder);
        builder.line += linesIn(match[0]);
        end = match.index + match[0].length;
    }
    putText(text.slice(end));
    return builder.funString();
}

export type CompileArgs<Arg> = [
    text: string,
    builderClass: BuilderClass<Arg>,
    pattern?: RegExp,
    group?: number,
    names?: string,
    comment?: boolean,
    file?: string,
    builderArg?: Arg,
];

/** Returns the source of a template's function. If the template has a mistake, reports it and returns "". */
export function compileWith<Arg>(
    report: (file: string | undefined, line: number, error: unknown, text: string) => void,
    ...[text, Builder, pattern, group, names = VARNAME, comment = false, file, arg]: CompileArgs<Arg>
): string {
    const builder = new Builder(arg);
    builder.line = 0;
    builder.setVarname(names);
    builder.setComment(comment);
    try {
        return build(text, builder, pattern, group);
    } catch (error) {
        report(file, builder.line, error, text);
        return '';
    }
}
