import type { Module } from './modules';

/** The registrations of a package's modules as one script, and its source map. */
export const bundleModules = (modules: Module[], opening = '') => {
    const helpers = new Map(modules.flatMap((module) => [...module.helpers]));
    const script = ['(() => {', '"use strict";', ...helpers.values(), opening].join('\n').split('\n');
    const sections = modules.map((module) => {
        const names = JSON.stringify(['require', 'exports', 'module', ...module.needs]);
        const parameters = ['require', 'exports', 'module', ...module.needs.map((_name, i) => `import${i}`)];
        script.push(`_$zu.define(${JSON.stringify(module.name)}, ${names}, (${parameters.join(', ')}) => {`);
        const section = { offset: { line: script.length, column: 0 }, map: module.map };
        script.push(...module.code.split('\n'), '});');
        return section;
    });
    return { code: `${script.join('\n')}\n})();\n`, map: JSON.stringify({ version: 3, sections }) };
};
