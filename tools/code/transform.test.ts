import { readFileSync } from 'node:fs';
import { runInThisContext } from 'node:vm';
import { build } from 'esbuild';
import { beforeAll, expect, it } from 'vitest';
import { bundleModules, bundlePackage } from './bundle';
import { readModules } from './modules';
import { compile } from './transform';

/** Compiles modules and runs them as one bundle. */
const run = async (sources: Record<string, string>) => {
    const modules = await Promise.all(
        Object.entries(sources).map(async ([name, text]) => {
            const compiled = await compile(`${name}.ts`, text);
            return { ...compiled, name, file: '', dependencies: compiled.imports };
        }),
    );
    runInThisContext(bundleModules(modules).code);
};

beforeAll(async () => {
    const { outputFiles } = await build({
        entryPoints: ['src/zu_sys/util/loader.ts'],
        bundle: true,
        write: false,
        format: 'iife',
    });
    runInThisContext(outputFiles[0].text);
});

it('keeps class names, live bindings and circular imports', async () => {
    await run({
        't/a': `
            import other, { count, raise, Shape as Form } from 't/b';
            import * as all from 't/b';
            export function early() { return 'early'; }
            export class Round extends Form { static all: Round[] = []; static of() { return Round.all; } }
            export const report = () => { raise(); return [count, all.count, other(), new Round().name()]; };`,
        't/b': `
            import { early } from 't/a';
            export let count = 0;
            export const raise = () => { count++; };
            export class Shape { name() { return this.constructor.name; } }
            export default () => early();
            export { early as again } from 't/a';`,
    });
    const { report, Round } = _$zu.require('t/a');
    expect(report()).toEqual([1, 1, 'early', 'Round']);
    expect(Round.of()).toEqual([]);
    expect(_$zu.require('t/b').again()).toBe('early');
});

it('writes class fields through accessors, so that the ECS notifies its listeners', async () => {
    const modules = await readModules([]);
    const needed = new Set<string>();
    const collect = (name: string) => {
        const module = modules.get(name);
        if (!module || needed.has(name)) return;
        needed.add(name);
        module.dependencies.forEach(collect);
    };
    collect('zu_utils/util/ecs');
    runInThisContext(bundleModules([...needed].map((name) => modules.get(name)!)).code);
    await run({
        't/mood': `
            import { Component, Entity, listenModify, World, writeNotify } from 'zu_utils/util/ecs';
            class Mood extends Component { @writeNotify value = 0; }
            const heard: number[] = [];
            class Listener {
                @listenModify([Entity, Mood])
                onMood() { heard.push(1); }
            }
            const world = new World();
            world.registerComponent(Entity, Mood, 'mood');
            world.registerSystem('listener', new Listener());
            const mood = world.fetchComponent(Entity, Mood)!;
            mood.insert(world.createEntity(Entity), new Mood());
            mood.get(1)!.value = 5;
            export { heard };`,
    });
    expect(_$zu.require('t/mood').heard).toEqual([1]);
});

it('maps lines of the bundle to lines of the source', async () => {
    const file = 'src/zu_sys/util/names.ts';
    const text = readFileSync(file, 'utf8');
    const compiled = await compile(file, text);
    const { code, map } = bundleModules([{ ...compiled, name: 'n', file, dependencies: [] }]);
    const [{ offset, map: part }] = JSON.parse(map).sections;
    const at = code.split('\n').findIndex((line) => line.includes('const fullName'));
    const before = part.mappings.split(';').slice(0, at - offset.line + 1);
    expect(sourceLine(before)).toBe(text.split('\n').findIndex((line) => line.includes('const fullName')));
});

it('bundles a package again if a module was renamed or only its source map has changed', async () => {
    const module = { ...(await compile('a.ts', 'export const a = 1;')), name: 'a', file: 'a.ts', dependencies: [] };
    const { map } = await compile('a.ts', '// one\nexport const a = 1;');
    const bundle = (change = {}) => bundlePackage('p', [{ ...module, ...change }], '', false);
    const first = bundle();
    expect(bundle()).toBe(first);
    expect(bundle({ map }).map).not.toBe(first.map);
    expect(bundle({ name: 'b', map }).code).toContain('define("b"');
});

const digits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

/** Returns the source line of the first mapping in the last generated line. */
const sourceLine = (lines: string[]) => {
    let line = 0;
    lines.forEach((text, i) => {
        const places = text ? text.split(',') : [];
        for (const place of i === lines.length - 1 ? places.slice(0, 1) : places) line += numbers(place)[2] ?? 0;
    });
    return line;
};

const numbers = (place: string) => {
    const result: number[] = [];
    let value = 0;
    let shift = 0;
    for (const sign of place) {
        const digit = digits.indexOf(sign);
        value += (digit & 31) << shift;
        shift += 5;
        if (digit & 32) continue;
        result.push(value & 1 ? -(value >> 1) : value >> 1);
        value = shift = 0;
    }
    return result;
};
