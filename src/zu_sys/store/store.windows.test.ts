import { beforeEach, expect, it, vi } from 'vitest';
import { makeRuntime } from './runtime.fixture';

const files = new Map<string, Uint8Array<ArrayBuffer>>();

const newStore = async (style: 'Data' | 'File', name = 'any') => {
    vi.resetModules();
    for (const [call, func] of Object.entries(makeRuntime(files))) vi.stubGlobal(call, func);
    const { Store, StoreType } = await import('./store.windows');
    return Store.createStore(name, '_db', StoreType[style]);
};

beforeEach(() => files.clear());

it.each(['Data', 'File'] as const)('keeps values of every kind over a restart, as %s', async (style) => {
    const values = { '': 'text', 'a/b.bin': new Uint8Array([0, 255]), number: 3.5, list: [1, { a: 2 }], none: '' };
    const store = await newStore(style);
    for (const [key, value] of Object.entries(values)) await store.write(key, value);
    await store.write(7, 'seven');
    expect(await store.read(7)).toBe('seven');
    await store.delete(7);
    const reopened = await newStore(style);
    for (const [key, value] of Object.entries(values)) expect(await reopened.read(key)).toEqual(value);
    const seen = new Set<string | undefined>();
    await reopened.iterate((record) => seen.add(record?.key));
    expect(seen).toEqual(new Set([...Object.keys(values), undefined]));

    await expect(store.write('key', true)).rejects.toThrow('data format is invalid');
    await reopened.delete('number');
    expect([await reopened.has('number'), await reopened.has('none')]).toEqual([false, true]);
    expect(await reopened.read('number')).toBeUndefined();
    await reopened.clear();
    expect(await reopened.read('a/b.bin')).toBeUndefined();
});

it('rejects file names that lead out of its folder', async () => {
    const store = await newStore('File');
    await expect(store.write('a/../../evil.exe', 'x')).rejects.toThrow('not a valid file name');
    await expect(store.write('..\\evil.exe', 'x')).rejects.toThrow('not a valid file name');
});
