import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask } from 'zu_sys/native_impl/util/facade.app';
import type { DependEntry } from '../util/depend';
import { Env } from '../util/env';
import { utf8Decode } from '../util/utf8';

const readBase64 = ask(Native.Asset, 'getBase64FromAsset', (text) =>
    Uint8Array.from(atob(text as string), (letter) => letter.charCodeAt(0)),
);

/** The version file names the lists of files, alone or in groups. */
const listNames = () =>
    Object.values(Env.get<object>('version') ?? {})
        .flatMap((value: unknown) => (typeof value === 'object' && value ? Object.values(value) : value))
        .filter((name) => typeof name === 'string')
        .map((name) => name.split('?')[0])
        .filter((name) => name.endsWith('.depend'));

const read = async (path: string): Promise<Uint8Array | null> => {
    const root = Env.get<string | undefined>('mobile_asset_path');
    if (!root) return null;
    return readBase64(`${root}/${path}`).catch((reason) => {
        console.warn('the app has no such file:', path, reason);
        return null;
    });
};

const readList = async (name: string): Promise<DependEntry[]> => {
    try {
        const list = JSON.parse(utf8Decode((await read(name)) ?? new Uint8Array()));
        return Array.isArray(list) ? list : [];
    } catch {
        return [];
    }
};

/** Files that came with the installed app. */
export const Asset = {
    async get(): Promise<DependEntry[]> {
        return (await Promise.all(listNames().map(readList))).flat();
    },

    read,
};
