import { transform } from 'esbuild';

export interface Compiled {
    /** Body of the module's factory function. Imported modules are its parameters `import0`, `import1` and so on. */
    code: string;
    /** Names of the imported modules, as in the source. */
    imports: string[];
    /** Code of the helper functions that esbuild added, by name. */
    helpers: Map<string, string>;
    map: { version: number; sources: string[]; sourcesContent: string[]; mappings: string; names: string[] };
}

// The ECS watches fields through accessors on the prototype: standard class fields would hide them.
const compilerOptions = { experimentalDecorators: true, useDefineForClassFields: false };

const helperStart = /^var (__\w+) = /;

/** Removes and returns the helper functions that esbuild adds to each module: a bundle needs them only once. */
const cutHelpers = (lines: string[]) => {
    const helpers = new Map<string, string>();
    for (;;) {
        const name = helperStart.exec(lines[0] ?? '')?.[1];
        if (!name) return helpers;
        const end = lines.findIndex((line, i) => i > 0 && !/^[\s})]/.test(line));
        helpers.set(name, lines.splice(0, end < 0 ? lines.length : end).join('\n'));
    }
};

const exportHeader = /^var (\w+) = \{\};\n__export\(\1, \{\n([\s\S]*?)\n\}\);\n(?:.*\n)?/;
const exportEntry = /^ {2}("?)(.+?)\1: \(\) => (.+?),?$/gm;

/**
 * Turns exports into plain properties, which are faster to read than esbuild's getters. Function declarations are
 * exported before the module runs, since modules may import each other in a circle; other values after it. Re-exports
 * and variables declared with `let` keep a getter.
 */
const plainExports = (text: string) => {
    const [header, own, entries] = exportHeader.exec(text) ?? ['', '', ''];
    const code = text.slice(header.length);
    const early: string[] = [];
    const late: string[] = [];
    for (const [, , key, value] of entries.matchAll(exportEntry)) {
        const property = `exports[${JSON.stringify(key)}]`;
        const local = value.replace(/\$/g, '\\$');
        const has = (pattern: string) => new RegExp(`^${pattern}`, 'm').test(code);
        const isVariable = has(`let (?:.*, )?${local}\\b`) && !has(`let ${local} = (?:class\\b|_${local};)`);
        if (has(`(?:async )?function\\*? ${local}\\b`)) early.push(`${property} = ${value};`);
        else if (value.includes('.') || isVariable) {
            early.push(`__defProp(exports, ${JSON.stringify(key)}, { get: () => ${value}, enumerable: true });`);
        } else late.push(`${property} = ${value};`);
    }
    return [
        early.join(' '),
        code
            .replaceAll(`__reExport(${own}, `, '__reExport(exports, ')
            .replaceAll('), module.exports);', '));')
            .trimEnd(),
        ...late,
    ].join('\n');
};

/** Compiles a module to the body of its factory function. */
export const compile = async (file: string, source: string): Promise<Compiled> => {
    const result = await transform(source, {
        loader: 'ts',
        format: 'cjs',
        charset: 'utf8',
        target: 'es2020',
        sourcefile: file,
        sourcemap: 'external',
        tsconfigRaw: { compilerOptions },
    });
    const lines = result.code.replace(/^"use strict";\n/, '').split('\n');
    const helpers = cutHelpers(lines);
    const text = lines.join('\n');
    const code = plainExports(text)
        // All modules here are ES modules: their exports need no adapting.
        .replaceAll('__toESM(require(', '(require(')
        // esbuild gives a class that refers to itself a second name. Its `name` must be the one in the source.
        .replace(/^const _(\w+) = class _\1\b/gm, 'const _$1 = class $1');
    const body = text.slice(exportHeader.exec(text)?.[0].length);
    const headerLines = result.code.split('\n').length - body.split('\n').length;
    const map = JSON.parse(result.map);
    const imports: string[] = [];
    const numbered = code.replace(/\brequire\("([^"]+)"\)/g, (_call, name) => {
        if (!imports.includes(name)) imports.push(name);
        return `import${imports.indexOf(name)}`;
    });
    return {
        code: numbered,
        imports,
        helpers,
        map: { ...map, mappings: `;${map.mappings.split(';').slice(headerLines).join(';')}` },
    };
};
