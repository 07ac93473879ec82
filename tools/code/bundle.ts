import type { Module } from './modules';

/**
 * Returns the lines before and after a module's code that register it. Dependencies are parameters: `import0`,
 * `import1` and so on. The parenthesis before the function makes browsers compile it at once instead of parsing it
 * twice.
 */
export const register = (name: string, dependencies: string[]) => {
    const names = JSON.stringify(['require', 'exports', 'module', ...dependencies]);
    const parameters = ['require', 'exports', 'module', ...dependencies.map((_name, i) => `import${i}`)].join(', ');
    return [`_$zu.define(${JSON.stringify(name)}, ${names}, (function (${parameters}) {`, '}));'];
};

/**
 * Adds `module.edit()`, which can replace functions in the module's scope after an edit. Constants become variables.
 */
const makeEditable = (code: string) =>
    `${code.replace(/^const (?=[\w$]+ = )/gm, 'let ')}\nmodule.edit = (code) => eval(code);`;

interface Bundle {
    code: string;
    map: string;
}

/** Joins the registrations of a package's modules into one script with a source map. */
export const bundleModules = (modules: Module[], opening = '', isLive = false): Bundle => {
    const helpers = new Set(modules.flatMap((module) => [...module.helpers.values()]));
    const script = ['(() => {', '"use strict";', ...[...helpers].sort(), opening].join('\n').split('\n');
    const sections = modules.map((module) => {
        const [start, end] = register(module.name, module.dependencies);
        script.push(start);
        const section = { offset: { line: script.length, column: 0 }, map: module.map };
        script.push(...(isLive ? makeEditable(module.code) : module.code).split('\n'), end);
        return section;
    });
    return { code: `${script.join('\n')}\n})();\n`, map: JSON.stringify({ version: 3, sections }) };
};

const bundles = new Map<string, { parts: unknown[]; bundle: Bundle }>();

/** Bundles a package, or returns its last bundle if nothing has changed since. */
export const bundlePackage = (name: string, modules: Module[], opening: string, isLive: boolean): Bundle => {
    // Unchanged files keep their source map object.
    const parts = [opening, isLive, ...modules.flatMap((one) => [one.name, one.code, one.map, ...one.dependencies])];
    let last = bundles.get(name);
    if (last?.parts.length !== parts.length || !parts.every((part, i) => part === last?.parts[i])) {
        last = { parts, bundle: bundleModules(modules, opening, isLive) };
        bundles.set(name, last);
    }
    return last.bundle;
};
