import { expect, it, vi } from 'vitest';
import { type Known, requestVersion, type Version } from './versions';

/** Responses of the server by path. */
let served: Record<string, unknown>;

vi.mock('./load_json', () => ({
    async loadJson(_domains: string[], path: string) {
        const [file] = path.slice(1).split('?');
        if (!(file in served)) throw new Error('no connection');
        return served[file];
    },
}));

const before: Known = { version: { depend: 'a', form: 'old' }, list: [['a', 1, 'a', null]] };
const after: Known = { version: { depend: 'b', form: 'old' }, list: [['b', 1, 'b', null]] };

it.each<[string, string | undefined, Version | undefined, Known | undefined | Error]>([
    ['accepts tables with new content', 'old', after.version, after],
    ['rejects tables that the game cannot read', 'old', { depend: 'b', form: 'new' }, undefined],
    ['accepts all tables if the code comes with them', undefined, { depend: 'b', form: 'new' }, after],
    ['uses the last tables without a connection', 'old', undefined, before],
    ['requires new tables after the game was updated', 'new', undefined, new Error('no connection')],
])('%s', async (_what, form, version, result) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    served = version ? { version, b: after.list } : {};
    const write = vi.fn(async () => {});
    const request = requestVersion({ read: async () => before, write }, [], '/', 'version', form);
    if (result instanceof Error) await expect(request).rejects.toThrow(result.message);
    else expect((await request)?.list).toEqual(result?.list);
    expect(write).toBeCalledTimes(result === after ? 1 : 0);
});

it('renews a list that an older game has stored without its form, and uses it only with a connection', async () => {
    const old: Known = { ...after, version: { depend: 'b' } };
    const write = vi.fn(async () => {});
    const requestWith = () => requestVersion({ read: async () => old, write }, [], '/', 'version', 'old');
    served = {};
    await expect(requestWith()).rejects.toThrow('no connection');
    served = { version: after.version, b: after.list };
    await requestWith();
    expect(write).toHaveBeenCalledWith(after);
});
