import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { parseHandler } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { readScripts } from './scripts';
import { nameOf, readSources } from './sources';

/** Attributes that name a method: for events, and for the end of an animation ("name-end-method"). */
const HANDLERS = /\s(?:on|ev)-\w+="([^"]+)"|\sanim="\w+-\w+-(\w+)"/g;

/** Callbacks that pop-ups receive from their caller. */
const CALLBACKS = ['ok', 'cancel', 'process'];

/** Returns the methods that a template names directly. Expressions in it may name others. */
const methodsIn = (template: string) =>
    [...template.replace(/\{\{.*?\}\}/g, '0').matchAll(HANDLERS)]
        .map(([, event, end]) => end ?? parseHandler(event).method)
        .filter((method) => /^[a-z]/i.test(method) && !CALLBACKS.includes(method));

test('every screen has the methods that its template calls', async () => {
    const missing: string[] = [];
    for (const source of readSources().filter(({ ts, tpl }) => ts && tpl)) {
        const exports = Object.values(await import(resolve(`${source.file}.ts`)));
        const isScreen = (one: unknown) => typeof one === 'function' && one.prototype instanceof Widget;
        const Screen = (exports.find(isScreen) ?? Widget) as new () => object;
        const forelet = exports.find((one) => one instanceof Forelet) as object | undefined;
        const answers = (method: string) =>
            method in Screen.prototype || (forelet && method in forelet) || method in new Screen();
        const unknown = methodsIn(source.tpl!).filter((method) => !answers(method));
        missing.push(...unknown.map((method) => `${nameOf(source)}: ${method}`));
    }
    expect(missing).toEqual([]);
}, 120_000);

/** Props that a template reads. A misspelt one shows nothing, without an error. */
const VALUE = /\bit\.(\w+)/g;

test('every value that a template reads has a name that occurs elsewhere too', () => {
    const sources = readSources().filter(({ tpl }) => tpl);
    const others = [...readScripts().map(({ text }) => text), ...sources.map(({ tpl }) => tpl!.replace(VALUE, ''))];
    const words = new Set(others.flatMap((text) => text.match(/\w+/g) ?? []));
    const unknown = sources.flatMap((source) =>
        [...source.tpl!.matchAll(VALUE)]
            .filter(([, value]) => !words.has(value))
            .map(([it]) => `${nameOf(source)}: ${it}`),
    );
    // Nothing shows this widget.
    expect(unknown).toEqual(['app_c-mix_gui-progress-progress: it.progressWidth']);
});
