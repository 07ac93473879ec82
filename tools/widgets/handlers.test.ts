import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { parseHandler } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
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
