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

/** The registrations of a package's modules as one script, and its source map. */
export const bundleModules = (modules: Module[], opening = '') => {
    const helpers = new Map(modules.flatMap((module) => [...module.helpers]));
    const script = ['(() => {', '"use strict";', ...helpers.values(), opening].join('\n').split('\n');
    const sections = modules.map((module) => {
        const [start, end] = register(module.name, module.needs);
        script.push(start);
        const section = { offset: { line: script.length, column: 0 }, map: module.map };
        script.push(...module.code.split('\n'), end);
        return section;
    });
    return { code: `${script.join('\n')}\n})();\n`, map: JSON.stringify({ version: 3, sections }) };
};
