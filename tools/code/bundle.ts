import type { Module } from './modules';

/**
 * The lines before and after a module's code that register it. What it needs is there as `import0`, `import1` and so on.
 * The bracket before the function tells browsers that it runs soon: else they read its text twice.
 */
export const register = (name: string, needs: string[]) => {
    const names = JSON.stringify(['require', 'exports', 'module', ...needs]);
    const parameters = ['require', 'exports', 'module', ...needs.map((_name, i) => `import${i}`)].join(', ');
    return [`_$zu.define(${JSON.stringify(name)}, ${names}, (function (${parameters}) {`, '}));'];
};

/** Lets a running module take in new functions: what follows an edit runs in its scope, and may replace them. */
const openToEdits = (code: string) =>
    `${code.replace(/^const (?=[\w$]+ = )/gm, 'let ')}\nmodule.edit = (code) => eval(code);`;

interface Bundle {
    code: string;
    map: string;
}

/** The registrations of a package's modules as one script, and its source map. */
export const bundleModules = (modules: Module[], opening = '', isLive = false): Bundle => {
    const helpers = new Set(modules.flatMap((module) => [...module.helpers.values()]));
    const script = ['(() => {', '"use strict";', ...[...helpers].sort(), opening].join('\n').split('\n');
    const sections = modules.map((module) => {
        const [start, end] = register(module.name, module.dependencies);
        script.push(start);
        const section = { offset: { line: script.length, column: 0 }, map: module.map };
        script.push(...(isLive ? openToEdits(module.code) : module.code).split('\n'), end);
        return section;
    });
    return { code: `${script.join('\n')}\n})();\n`, map: JSON.stringify({ version: 3, sections }) };
};

const bundles = new Map<string, { parts: unknown[]; bundle: Bundle }>();

/** The bundle of a package, which is put together again only when something in it has changed. */
export const bundlePackage = (name: string, modules: Module[], opening: string, isLive: boolean): Bundle => {
    const parts = [opening, isLive, ...modules.flatMap(({ code, dependencies }) => [code, ...dependencies])];
    let last = bundles.get(name);
    if (last?.parts.length !== parts.length || !parts.every((part, i) => part === last?.parts[i])) {
        last = { parts, bundle: bundleModules(modules, opening, isLive) };
        bundles.set(name, last);
    }
    return last.bundle;
};
