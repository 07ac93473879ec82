/*
 * Checks that changed source text reaches modules that are already running, or that a reload is
 * demanded where it can't. Sample modules are compiled, bundled and run in this process; an edit
 * rewrites their text and bundles them again, `KnownCode` works out the difference, and `take`
 * applies it. Objects created before the edit show whether they got the new code. Edits of one
 * page build on each other, so their order within a test matters.
 */
import { runInThisContext } from 'node:vm';
import { expect, it } from 'vitest';
import 'zu_sys/util/loader';
import { bundleModules } from '../../tools/code/bundle';
import { broken } from '../../tools/code/modules';
import { compile } from '../../tools/code/transform';
import { type Edits, KnownCode } from './edits';
import { prepareEdits } from './page/code';
import { UnusedChanges } from './page/unused';

type Sources = Record<string, string>;

const bundle = async (sources: Sources) => {
    const modules = Object.entries(sources).map(async ([name, text]) => {
        // Turns a syntax error into a module that throws its message, so that the bundle is still
        // built.
        const compiled = await compile(`${name}.ts`, text).catch((error) => broken(name, error.message));
        return { ...compiled, name, file: '', dependencies: compiled.imports };
    });
    return bundleModules(await Promise.all(modules), '', true).code;
};

/**
 * Prepares and applies the edits in one go, and returns the record of changes that haven't been
 * used yet. A refusal by `prepareEdits` is thrown before a running module is touched.
 */
const take = (edits: Edits) => {
    const unused = new UnusedChanges();
    prepareEdits(edits, unused)();
    return unused;
};

/**
 * The second line of `rhyme` is unindented and starts with `let`, so a split by lines alone would
 * take it for a declaration. `Sign` and `Bell` read a constant in a method and also outside, where
 * existing objects keep the old value.
 */
const clock = `
    import { step } from 'NAME/rates';
    const speed = 2;
    const listeners: (() => void)[] = [];
    const rhyme = () => \`Tick,
let it tock\`;
    export const sing = () => rhyme();
    export class Clock {
        time = 0;
        protected pace() { return speed * step; }
        tick() { this.time += this.pace(); return this.time; }
    }
    export class Loud extends Clock { override tick() { return super.tick() * 10; } }
    const show = (time: number) => \`\${time} Uhr\`;
    export const Shop = { open: 0, sell() { return this.open++; }, size: 3 };
    const width = 4;
    export const Sign = {
        width,
        area() { return width * width; }
    };
    const pitch = 3;
    export class Bell { tone = pitch; ring() { return pitch; } }
    export function tell(clock: Clock) { return show(clock.tick()); }
    listeners.push(() => {});`;
const rates = 'export const step = 1; export const twice = () => step * 2;';

/**
 * Gives each page its own module names, as all pages share one global `_$zu`.
 */
let count = 0;

/** Loads the modules `clock` and `rates`, and creates a `Clock` and a `Loud`. */
const openPage = async () => {
    const name = `edits${count++}`;
    const sources: Sources = { [`${name}/clock`]: clock.replace('NAME', name), [`${name}/rates`]: rates };
    const code = new KnownCode();
    const first = await bundle(sources);
    // Records what the page runs. Without this call, the helpers of `x.js` would count as new at
    // the first edit, and `update` would return undefined.
    code.update([['x.js', first]]);
    runInThisContext(first);
    const modules = _$zu.require(`${name}/clock`);
    const living = { clock: new modules.Clock(), loud: new modules.Loud() };
    // Brings `clock.time` to 2 * 1 = 2 and, with the next line, `Shop.open` to 1, so that a test
    // notices if an edit resets state. `loud` stays at 0.
    living.clock.tick();
    modules.Shop.sell();
    return {
        modules,
        ...living,
        async edit(from: string, to: string, module = 'clock') {
            const file = `${name}/${module}`;
            sources[file] ??= '';
            expect(sources[file]).toContain(from);
            // Replaces only the first match: `tick() {` is found in `Clock`, not in `Loud`.
            sources[file] = sources[file].replace(from, to.replace('NAME', name));
            return code.update([['x.js', await bundle(sources)]]);
        },
    };
};

type Page = Awaited<ReturnType<typeof openPage>>;

// The clock shows 2 before each edit.
it.each<[string, [from: string, to: string, module?: string], (page: Page) => unknown, unknown]>([
    ['a method', ['speed * step', 'speed * 5'], ({ clock }) => clock.tick(), 12],
    ['a method that calls the inherited one', ['* 10', '* 100'], ({ loud }) => loud.tick(), 200],
    [
        'a new method',
        ['tick() {', 'tock() { return 7; }\ntick() { return this.tock();'],
        ({ clock }) => clock.tick(),
        7,
    ],
    [
        'an exported function',
        ['return show(', "return 'ab ' + show("],
        (page) => page.modules.tell(page.clock),
        'ab 4 Uhr',
    ],
    ['a function of the module', [' Uhr', ' h'], (page) => page.modules.tell(page.clock), '4 h'],
    ['the first line of a text', ['Tick', 'Tack'], ({ modules }) => modules.sing(), 'Tack,\nlet it tock'],
    [
        'a line of a text that looks like code',
        ['it tock', 'it be'],
        ({ modules }) => modules.sing(),
        'Tick,\nlet it be',
    ],
    ['an object with a state', ['this.open++', 'this.open + 5'], ({ modules }) => modules.Shop.sell(), 6],
    ['a value in an object', ['size: 3', 'size: 4'], ({ modules }) => [modules.Shop.size, modules.Shop.open], [4, 1]],
    ['a number', ['speed = 2', 'speed = 3'], ({ clock }) => clock.tick(), 5],
    ['a number of another module', ['step = 1', 'step = 4', 'rates'], ({ clock }) => clock.tick(), 10],
])('applies %s to the running game', async (_what, [from, to, module], look, seen) => {
    const page = await openPage();
    const edits = await page.edit(from, to, module);
    const unused = take(edits!);
    // A change stays in the record until `look` uses it. With `step = 4`, the tick runs `pace`,
    // which marks the change as used and returns 2 * 4, so the clock shows 10.
    expect(unused.isEmpty).toBe(false);
    expect(look(page)).toEqual(seen);
    expect(unused.isEmpty).toBe(true);
});

it('applies an edit that uses the previous one', async () => {
    const { clock, edit } = await openPage();
    take((await edit('{ step }', '{ step, twice }'))!);
    take((await edit('export function', 'const more = () => 2 * twice();\nexport function'))!);
    // `more` is a variable of the previous script, visible here because each script is evaluated
    // in the scope of the one before. The tick adds 2 * (1 * 2) to 2.
    take((await edit('speed * step', 'more()'))!);
    expect(clock.tick()).toBe(6);
    take((await edit('2 * twice', '3 * twice'))!);
    expect(clock.tick()).toBe(12);
});

it('applies a new module that is written in several edits before it is used', async () => {
    const { clock, edit } = await openPage();
    take((await edit('', '', 'wind'))!);
    take((await edit('', 'export const winds = [1];\nwinds.push(2);', 'wind'))!);
    // Changes a top-level statement, which would force a reload if `wind` had run. Until then its
    // whole definition is replaced.
    take((await edit('push(2)', 'push(7)', 'wind'))!);
    await edit('const speed', "import { winds } from 'NAME/wind';\nconst speed");
    take((await edit('speed * step', 'winds[1]'))!);
    expect(clock.tick()).toBe(9);
});

it('requires a reload when a missing name that running code uses is declared', async () => {
    const { clock, edit } = await openPage();
    take((await edit('speed * step', 'speed * lacking'))!);
    expect(() => clock.tick()).toThrow('lacking');
    // The running `pace` can't see variables that a later script declares, so this edit gets no
    // script.
    const edits = await edit('const speed', 'const lacking = 1;\nconst speed');
    expect(() => take(edits!)).toThrow('at the start');
});

it('ignores changed comments', async () => {
    const { edit } = await openPage();
    expect(take((await edit('tick() {', '/** Now. */\ntick() { // soon\n'))!).isEmpty).toBe(true);
});

it('keeps the last valid code until a syntax error is fixed', async () => {
    const { clock, edit } = await openPage();
    // The broken text isn't recorded, so the next edit is compared with `speed * step`.
    expect(await edit('speed * step', 'speed *')).toEqual({});
    take((await edit('speed *', 'speed * 3'))!);
    expect(clock.tick()).toBe(8);
});

it.each([
    ['a top-level statement', 'listeners.push(() => {});', 'listeners.push(() => {}, () => {});'],
    [
        'a value that a top-level statement has read',
        'const listeners: (() => void)[] = [];',
        'const listeners = [() => {}];',
    ],
    ['a value that an object contains', 'width = 4', 'width = 5'],
    ['a value that a constructor reads', 'pitch = 3', 'pitch = 5'],
])('requires a reload after a change of %s', async (_what, from, to) => {
    // `prepareEdits` refuses these edits because `KnownCode` gives them no script.
    const edits = await (await openPage()).edit(from, to);
    expect(() => take(edits!)).toThrow('at the start');
});

it('requires a reload when existing objects were constructed differently', async () => {
    // This edit does get a script; `refill` throws when it compares the classes without their
    // methods.
    const edits = await (await openPage()).edit('time = 0', 'time = 5');
    expect(() => take(edits!)).toThrow('constructor');
});
