/**
 * Removes features that Chrome 80 or Safari 14.1 doesn't have. Only the text of this function is sent to a page, so it
 * can't use anything outside it.
 */
export const makeOld = () => {
    // Shared by arrays and typed arrays. Deleting a name that an owner lacks does nothing, so the
    // list needn't fit both exactly.
    const list = 'at findLast findLastIndex toReversed toSorted toSpliced with';
    // Maps the path of an owner, starting at the global object, to the names to delete from it.
    // `Int8Array.__proto__` is the common parent of all typed arrays, which has no global name.
    const newer: Record<string, string> = {
        'Array.prototype': list,
        'Int8Array.__proto__.prototype': list,
        'String.prototype': 'at replaceAll isWellFormed toWellFormed',
        Object: 'hasOwn groupBy',
        Map: 'groupBy',
        Array: 'fromAsync',
        Promise: 'any withResolvers try',
        'Set.prototype': 'union intersection difference isSubsetOf isSupersetOf isDisjointFrom',
        'Iterator.prototype': 'map filter some every find toArray forEach reduce take drop flatMap',
        'DataView.prototype': 'getBigInt64 getBigUint64 setBigInt64 setBigUint64',
        'ArrayBuffer.prototype': 'resize transfer',
        'Element.prototype': 'replaceChildren checkVisibility',
        AbortSignal: 'any timeout',
        'AbortSignal.prototype': 'throwIfAborted',
        'Crypto.prototype': 'randomUUID',
        'IDBTransaction.prototype': 'commit',
        'Navigator.prototype': 'locks userAgentData',
        globalThis: `AggregateError FinalizationRegistry Iterator WeakRef BroadcastChannel CompressionStream
            OffscreenCanvas WebGL2RenderingContext createImageBitmap reportError requestIdleCallback scheduler
            structuredClone`,
    };
    type Owner = Record<string, unknown> | undefined;
    // Follows a path step by step and gives undefined as soon as a step is missing, such as
    // `Element` in a worker. The loop then skips that entry.
    const find = (path: string) =>
        path.split('.').reduce<Owner>((owner, name) => owner?.[name] as Owner, globalThis as unknown as Owner);
    // Entries run in the order written. `globalThis` has to stay last: it removes `Iterator`,
    // through which `Iterator.prototype` is found.
    for (const [path, names] of Object.entries(newer)) {
        const owner = find(path);
        for (const name of owner ? names.split(/\s+/) : []) delete owner![name];
    }
};
