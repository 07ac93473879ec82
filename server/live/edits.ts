interface Edit {
    /** Registers the module as it is now, in pages where it hasn't run yet. */
    whole?: string;
    /** Changes the running module, in the scope of its code. There is none where more has changed than it can take in. */
    script?: string;
}

/** What pages run to get new code, by the names of modules. */
export type Edits = Record<string, Edit>;

interface Module {
    name: string;
    /** Texts of what it declares, imports and exports, by name. */
    declared: Map<string, string>;
    /** What it does besides, in order. */
    actions: string[];
}

const moduleStart = /^(?=_\$zu\.define\(".+", \[.*\], \(function \()/m;
const moduleHead = /^_\$zu\.define\((".+?"), (\[.*?\]), .*$/m;
const moduleEnd = '}));';

const declaration = /^(?:(?:async )?function\*? |class |let |var )([\w$]+)\b/;
const importing = /^var ([\w$]+) = import(\d+);$/;
const exporting = /^exports\["(.+?)"\] = ([\w$]+);$/;
/** Comments that have lines of their own. */
const comments = /^\s*(?:\/\/.*|\/\*(?:[^*]|\*(?!\/))*\*\/)$/gm;

/** Stands in for a module that couldn't be compiled. */
const isBroken = (section: string) => section.split('\n')[1]?.startsWith('throw new Error(');

/** The statements at the top of a module: each begins at the start of a line. */
const cut = (lines: string[]) => {
    const statements: string[] = [];
    for (const line of lines) {
        if (line.startsWith('exports[')) statements.push(...line.split(/(?<=;) (?=exports\[)/));
        else if (!statements.length || /^[^\s})\]]/.test(line)) statements.push(line);
        else statements[statements.length - 1] += `\n${line}`;
    }
    return statements.map((text) => text.trimEnd()).filter(Boolean);
};

const read = (section: string): Module => {
    const lines = section.replace(comments, '').split('\n');
    const [, name, names] = moduleHead.exec(section)!;
    const needs: string[] = JSON.parse(names).slice(3);
    const module: Module = { name: JSON.parse(name), declared: new Map(), actions: [] };
    for (const statement of cut(lines.slice(1, lines.lastIndexOf(moduleEnd)))) {
        const [, imported, index] = importing.exec(statement) ?? [];
        const key = imported ?? declaration.exec(statement)?.[1] ?? exporting.exec(statement)?.[0];
        // The number of an import changes with those before it.
        const text = imported ? `let ${imported} = require(${JSON.stringify(needs[Number(index)])});` : statement;
        if (key === undefined) module.actions.push(text);
        else module.declared.set(key, text);
    }
    return module;
};

const isFunction = (text: string) => /^(?:async )?function\b|^let [\w$]+ = (?:async )?(?:\(.*\)|[\w$]+) =>/.test(text);
const hasMembers = (text: string) => /^class |^let [\w$]+ = (?:class\b|\{)/.test(text);

const pureCalls = /\b(?:(?:Math|Number|Object|String)\.\w+|new (?:Map|Set)(?=\(\[))\(/g;
/** A value that can be worked out again: no other code runs for it. */
const isPlain = (text: string) => /^let [\w$]+ = /.test(text) && !/[\w$)\]]\(/.test(text.replace(pureCalls, '('));

const mentions = (text: string, name: string) =>
    new RegExp(`(?<![\\w$.])${name.replace(/[$.]/g, '\\$&')}\\b`).test(text);

/** The value of a declaration, without the name that it gives. */
const valueOf = (text: string) =>
    text
        .replace(/^let [\w$]+ = /, '')
        .replace(/^class [\w$]+/, 'class')
        .replace(/;$/, '');

const exportsOf = ({ declared }: Module, name: string) =>
    [...declared.keys()].flatMap((key) => {
        const [line, exported, own] = exporting.exec(key) ?? [];
        return own === name ? [{ line, exported }] : [];
    });

/** Gives a name of the module its new value, also for those who import it. */
const assign = (module: Module, name: string, value: string) =>
    [`${name} = ${value};`, ...exportsOf(module, name).map(({ line }) => line)].join(' ');

/** A function that does so, and tells which value there is. */
const placeOf = (module: Module, name: string) =>
    `(now = ${name}) => { ${assign(module, name, 'now')} return ${name}; }`;

/** Lines that tell when code that reads `name` runs; nothing when something has read it for good. */
const watch = (module: Module, name: string, change: string): string[] | undefined => {
    if (module.actions.some((text) => mentions(text, name))) return undefined;
    const lines: string[] = [];
    for (const [key, text] of module.declared) {
        if (key === name || exporting.test(key) || !mentions(text, name)) continue;
        if (isFunction(text)) lines.push(`live.watch(${change}, ${key}, ${placeOf(module, key)});`);
        else if (hasMembers(text)) lines.push(`live.watchMembers(${change}, ${key}, ${JSON.stringify(name)});`);
        else return undefined;
    }
    return lines;
};

const isSame = (some: string[], others: string[]) =>
    some.length === others.length && some.every((text, i) => text === others[i]);

/** Code that runs already looks for this name in vain: it can't see what is declared later. */
const isAwaited = ({ declared }: Module, name: string, old: Module) =>
    [...declared].some(([key, text]) => key !== name && old.declared.get(key) === text && mentions(text, name));

/** What a script declares must be in sight of the next one. Stacks and the browser's tools name it like the module. */
const scriptOf = (name: string, lines: string[]) =>
    `((live) => {\n${lines.join('\n')}\nmodule.edit = (code) => eval(code);\n})\n//# sourceURL=edits/${name}.js`;

/** A module with the helpers of its bundle; the last one of a bundle has its closing line, too. */
const wholeOf = (name: string, opening: string, section: string) =>
    `${opening}${section.slice(0, section.lastIndexOf(moduleEnd))}${moduleEnd}\n})();\n//# sourceURL=edits/${name}.js`;

/** The game's code as open pages have it. */
export class KnownCode {
    /** Texts of the modules by name, and what stands before them in each bundle by its path. */
    private readonly sections = new Map<string, string>();
    private lines = new Map<string, string[]>();

    /** Takes in bundles, and tells how pages get their code. Gives nothing where they have to begin anew. */
    update(bundles: (readonly [path: string, text: string])[]): Edits | undefined {
        this.lines = new Map();
        const changed: { name: string; before?: string; section: string; opening: string }[] = [];
        let isOpenedAnew = false;
        for (const [path, text] of bundles) {
            const [opening, ...modules] = text.split(moduleStart);
            isOpenedAnew ||= opening !== this.sections.get(path);
            this.sections.set(path, opening);
            for (const section of modules) {
                const name = JSON.parse(moduleHead.exec(section)![1]);
                const before = this.sections.get(name);
                // Pages go on with what they have until the mistake is mended.
                if (before === section || (before !== undefined && isBroken(section))) continue;
                this.sections.set(name, section);
                changed.push({ name, before, section, opening });
            }
        }
        if (isOpenedAnew) return undefined;
        const refused = changed.filter(({ before, section }) => !before || !this.change(read(before), read(section)));
        const edits: Edits = {};
        for (const [name, lines] of this.lines) edits[name] = { script: scriptOf(name, lines) };
        for (const one of changed) {
            const { name, opening, section } = one;
            const script = refused.includes(one) ? undefined : scriptOf(name, this.lines.get(name) ?? []);
            edits[name] = { whole: wholeOf(name, opening, section), script };
        }
        return edits;
    }

    private write(module: string, ...lines: string[]) {
        this.lines.set(module, [...(this.lines.get(module) ?? []), ...lines]);
    }

    /** False when more has changed than a running module can take in. */
    private change(old: Module, now: Module): boolean {
        if (!isSame(old.actions, now.actions)) return false;
        for (const [name, text] of now.declared) {
            const before = old.declared.get(name);
            if (before === text) continue;
            const value = valueOf(text);
            const both = (test: (text: string) => boolean) => before !== undefined && test(before) && test(text);
            if (before === undefined && isAwaited(now, name, old)) return false;
            if (before === undefined) this.write(now.name, text);
            else if (both(isFunction)) {
                this.write(now.name, `live.replace(${value}, ${placeOf(now, name)});`);
            } else if (both(hasMembers)) {
                this.write(now.name, `live.refill(${name}, ${valueOf(before!)}, ${value});`);
            } else if (!both(isPlain) || !this.changeValue(now, name, value)) return false;
        }
        return true;
    }

    /** A value works through the code that reads it, here and wherever it is imported. */
    private changeValue(module: Module, name: string, value: string): boolean {
        const change = JSON.stringify(`${module.name} ${name}`);
        const own = watch(module, name, change);
        if (!own) return false;
        this.write(module.name, `live.change(${change});`, assign(module, name, value), ...own);
        return exportsOf(module, name).every(({ exported }) =>
            [...this.sections.values()]
                .filter((section) => section.includes(`"${module.name}"`) && section.includes(`.${exported}`))
                .map(read)
                .every((user) => {
                    const from = `require(${JSON.stringify(module.name)});`;
                    const imports = [...user.declared].filter(([, text]) => text.endsWith(from));
                    return imports.every(([imported]) => {
                        const lines = watch(user, `${imported}.${exported}`, change);
                        if (lines?.length) this.write(user.name, ...lines);
                        return lines;
                    });
                }),
        );
    }
}
