import { readFileSync } from 'node:fs';
import { afterAll, expect, it } from 'vitest';
import { filesBelow } from '../tools/build/sources';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

afterAll(closeBrowser);

/** Takes away what Chrome 80 and Safari 14.1 don't have. */
const makeOld = () => {
    const typed = Object.getPrototypeOf(Uint8Array.prototype);
    const list = ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'];
    const newer: [object, string[]][] = [
        [Array.prototype, list],
        [typed, list],
        [String.prototype, ['at', 'replaceAll', 'isWellFormed', 'toWellFormed']],
        [Object, ['hasOwn', 'groupBy']],
        [Map, ['groupBy']],
        [Array, ['fromAsync']],
        [Promise, ['any', 'withResolvers', 'try']],
        [Set.prototype, ['union', 'intersection', 'difference', 'isSubsetOf', 'isSupersetOf', 'isDisjointFrom']],
        [
            Object.getPrototypeOf(Object.getPrototypeOf([].values())),
            ['map', 'filter', 'some', 'every', 'find', 'toArray'],
        ],
        [DataView.prototype, ['getBigInt64', 'getBigUint64', 'setBigInt64', 'setBigUint64']],
        [ArrayBuffer.prototype, ['resize', 'transfer']],
        [Element.prototype, ['replaceChildren', 'checkVisibility']],
        [AbortSignal, ['any', 'timeout']],
        [AbortSignal.prototype, ['throwIfAborted']],
        [Crypto.prototype, ['randomUUID']],
        [IDBTransaction.prototype, ['commit']],
        [Navigator.prototype, ['locks', 'userAgentData']],
        [
            globalThis,
            [
                ...['AggregateError', 'FinalizationRegistry', 'Iterator', 'WeakRef'],
                ...['BroadcastChannel', 'CompressionStream', 'OffscreenCanvas', 'WebGL2RenderingContext'],
                ...['createImageBitmap', 'reportError', 'requestIdleCallback', 'scheduler', 'structuredClone'],
            ],
        ],
    ];
    for (const [owner, names] of newer) for (const name of names) delete (owner as Record<string, unknown>)[name];
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string, ...more: unknown[]) {
        return kind === 'webgl2' ? null : Reflect.apply(getContext, this, [kind, ...more]);
    } as typeof getContext;
};

it('the school opens in browsers that are years old', async () => {
    const { errors, close } = await openSchool({ before: (page) => page.addInitScript(makeOld) });
    expect(errors).toEqual([]);
    await close();
}, 180_000);

it('no script has a pattern that old browsers cannot read: it would stop the whole script', () => {
    const scripts = filesBelow(process.env.GAME_SITE!).filter((file) => file.endsWith('.js'));
    expect(scripts.length).toBeGreaterThan(10);
    expect(scripts.filter((file) => /\(\?<[=!]/.test(readFileSync(file, 'utf8')))).toEqual([]);
});
