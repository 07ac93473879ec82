import { Script } from 'node:vm';

interface Edit {
    /** Code that registers the module's new version, for pages in which the module hasn't run yet. */
    whole?: string;
    /**
     * Code that changes the running module, evaluated in the module's scope. Without it, pages in which the module has
     * run must reload.
     */
    script?: string;
}

/** Code that open pages run to update themselves, by module name. */
export type Edits = Record<string, Edit>;

interface Module {
    name: string;
    /** Code of declarations and imports, by name. The key of an export is its own code. */
    declared: Map<string, string>;
    /** Top-level statements that aren't in `declared`, in order. */
    actions: string[];
}

const moduleStart = /^(?=_\$zu\.define\(".+", \[.*\], \(function \()/m;
const moduleHead = /^_\$zu\.define\((".+?"), (\[.*?\]), .*$/m;
const moduleEnd = '}));';

const declaration = /^(?:(?:async )?function\*? |class |let |var )([\w$]+)\b/;
const importing = /^var ([\w$]+) = import(\d+);$/;
const exporting = /^exports\["(.+?)"\] = ([\w$]+);$/;
/** Comments on lines of their own. */
const comments = /^\s*(?:\/\/.*|\/\*(?:[^*]|\*(?!\/))*\*\/)$/gm;

/** Whether a module couldn't be compiled: its code then only throws the error. */
const isBroken = (section: string) => section.split('\n')[1]?.startsWith('throw new Error(');

/** Whether a statement is complete: code that ends within a template string can't be parsed. */
const isComplete = (code: string) => {
    try {
        return !!new Script(code);
    } catch {
        return false;
    }
};

/** Returns the top-level statements of a module. Each begins on an unindented line. */
const cut = (lines: string[]) => {
    const statements: string[] = [];
    for (const line of lines) {
        if (line.startsWith('exports[')) statements.push(...line.split(/(?<=;) (?=exports\[)/));
        else if (!statements.length || (/^[^\s})\]]/.test(line) && isComplete(statements.at(-1)!)))
            statements.push(line);
        else statements[statements.length - 1] += `\n${line}`;
    }
    return statements.map((text) => text.trimEnd()).filter(Boolean);
};

const read = (section: string): Module => {
    const lines = section.replace(comments, '').split('\n');
    const [, name, names] = moduleHead.exec(section)!;
    const dependencies: string[] = JSON.parse(names).slice(3);
    const module: Module = { name: JSON.parse(name), declared: new Map(), actions: [] };
    for (const statement of cut(lines.slice(1, lines.lastIndexOf(moduleEnd)))) {
        const [, imported, index] = importing.exec(statement) ?? [];
        const key = imported ?? declaration.exec(statement)?.[1] ?? exporting.exec(statement)?.[0];
        // Names the module instead of its index, which changes with the imports before it.
        const text = imported
            ? `let ${imported} = require(${JSON.stringify(dependencies[Number(index)])});`
            : statement;
        if (key === undefined) module.actions.push(text);
        else module.declared.set(key, text);
    }
    return module;
};

const isFunction = (text: string) => /^(?:async )?function\b|^let [\w$]+ = (?:async )?(?:\(.*\)|[\w$]+) =>/.test(text);
const hasMembers = (text: string) => /^class |^let [\w$]+ = (?:class\b|\{)/.test(text);

const pureCalls = /\b(?:(?:Math|Number|Object|String)\.\w+|new (?:Map|Set)(?=\(\[))\(/g;
/** Whether a value can be computed again: it calls no functions except those in `pureCalls`. */
const isPlain = (text: string) => /^let [\w$]+ = /.test(text) && !/[\w$)\]]\(/.test(text.replace(pureCalls, '('));

const mentions = (text: string, name: string) =>
    new RegExp(`(?<![\\w$.])${name.replace(/[$.]/g, '\\$&')}\\b`).test(text);

/** A member that only runs when it is called. The compiler indents members by two spaces. */
const method =
    /^ {2}(?!constructor\()(?:(?:async|get|set) )?\*?[\w$]+(?:\(|: (?:async )?(?:function\b|\(.*\) =>|[\w$]+ =>))/;
/** Whether a class or an object reads `name` outside its methods, so that existing objects keep the old value. */
const keepsValue = (text: string, name: string) =>
    text.split(/\n(?= {2}[^\s})\]])/).some((member) => !method.test(member) && mentions(member, name));

/** Returns the value of a declaration as an expression. */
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

/** Returns code that assigns a value to a variable of the module and to its exports. */
const assign = (module: Module, name: string, value: string) =>
    [`${name} = ${value};`, ...exportsOf(module, name).map(({ line }) => line)].join(' ');

/** Returns code of a function that assigns a value, if it gets one, and returns the current value. */
const placeOf = (module: Module, name: string) =>
    `(now = ${name}) => { ${assign(module, name, 'now')} return ${name}; }`;

/**
 * Returns code that reports when a function that reads `name` runs. Returns undefined if the module also reads it
 * outside functions and methods.
 */
const watch = (module: Module, name: string, change: string): string[] | undefined => {
    if (module.actions.some((text) => mentions(text, name))) return undefined;
    const lines: string[] = [];
    for (const [key, text] of module.declared) {
        if (key === name || exporting.test(key) || !mentions(text, name)) continue;
        if (isFunction(text)) lines.push(`live.watch(${change}, ${key}, ${placeOf(module, key)});`);
        else if (hasMembers(text) && !keepsValue(text, name))
            lines.push(`live.watchMembers(${change}, ${key}, ${JSON.stringify(name)});`);
        else return undefined;
    }
    return lines;
};

const isSame = (some: string[], others: string[]) =>
    some.length === others.length && some.every((text, i) => text === others[i]);

/** Whether unchanged code refers to a new name. Running code can't see variables that are declared later. */
const isAwaited = ({ declared }: Module, name: string, old: Module) =>
    [...declared].some(([key, text]) => key !== name && old.declared.get(key) === text && mentions(text, name));

/**
 * Wraps the changes of a module into a script. The next script runs in the scope of this one, through `module.edit`.
 * `sourceURL` names the script in stack traces and developer tools.
 */
const scriptOf = (name: string, lines: string[]) =>
    `((live) => {\n${lines.join('\n')}\nmodule.edit = (code) => eval(code);\n})\n//# sourceURL=edits/${name}.js`;

/** Returns one module as a script, with the helpers of its bundle. `section` may also contain the bundle's end. */
const wholeOf = (name: string, helpers: string, section: string) =>
    `${helpers}${section.slice(0, section.lastIndexOf(moduleEnd))}${moduleEnd}\n})();\n//# sourceURL=edits/${name}.js`;

/** The code that open pages have. */
export class KnownCode {
    /** Code by module name, and the helpers before the first module by path of the bundle. */
    private readonly sections = new Map<string, string>();
    private lines = new Map<string, string[]>();

    /** Returns the edits that update open pages to these bundles, or undefined if every page must reload. */
    update(bundles: (readonly [path: string, text: string])[]): Edits | undefined {
        this.lines = new Map();
        const changed: { name: string; before?: string; section: string; helpers: string }[] = [];
        let hasNewHelpers = false;
        for (const [path, text] of bundles) {
            const [helpers, ...modules] = text.split(moduleStart);
            hasNewHelpers ||= helpers !== this.sections.get(path);
            this.sections.set(path, helpers);
            for (const section of modules) {
                const name = JSON.parse(moduleHead.exec(section)![1]);
                const before = this.sections.get(name);
                // Pages keep the old code until the error is fixed.
                if (before === section || (before !== undefined && isBroken(section))) continue;
                this.sections.set(name, section);
                changed.push({ name, before, section, helpers });
            }
        }
        if (hasNewHelpers) return undefined;
        const refused = changed.filter(({ before, section }) => !before || !this.change(read(before), read(section)));
        const edits: Edits = {};
        for (const [name, lines] of this.lines) edits[name] = { script: scriptOf(name, lines) };
        for (const one of changed) {
            const { name, helpers, section } = one;
            const script = refused.includes(one) ? undefined : scriptOf(name, this.lines.get(name) ?? []);
            edits[name] = { whole: wholeOf(name, helpers, section), script };
        }
        return edits;
    }

    private write(module: string, ...lines: string[]) {
        this.lines.set(module, [...(this.lines.get(module) ?? []), ...lines]);
    }

    /** Adds the edits for a running module. Returns false if it can't be changed without a reload. */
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

    /** Adds edits that change a value and watch the functions that read it, also in modules that import it. */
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
