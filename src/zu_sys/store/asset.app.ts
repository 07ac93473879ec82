import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';
import type { DependEntry } from '../util/depend';
import { Env } from '../util/env';
import { utf8Decode } from '../util/utf8';

/** Kind of program that shows the page. */
export enum PlatformType {
    Web = 'Web',
    Win = 'Win',
    Android = 'Android',
    IOS = 'iOS',
}

type Bytes = Uint8Array | null;

const readBase64 = methodWithReply(Native.Asset, 'getBase64FromAsset', (text) =>
    Uint8Array.from(atob(text as string), (letter) => letter.charCodeAt(0)),
);

let platform: PlatformType | undefined;

const findPlatform = () => {
    const agent = Env.get<string | undefined>('user_agent');
    if (!agent) return PlatformType.Web;
    if (agent.includes('ZU_ANDROID')) return PlatformType.Android;
    if (agent.includes('ZU_IOS')) return PlatformType.IOS;
    return Env.get('exe') === true || agent.includes('ZU_WINDOWS') ? PlatformType.Win : PlatformType.Web;
};

export const getPlatformType = () => {
    platform ??= findPlatform();
    return platform;
};

const readPhone = async (path: string): Promise<Bytes> => {
    try {
        return await readBase64(path);
    } catch (reason) {
        console.warn(`Asset.getBase64FromAsset failed, path = ${path}, message = ${reason}`);
        return null;
    }
};

interface Files {
    readFile(path: string, done: (error: unknown, bytes: Uint8Array) => void): void;
}

/** Reads a file through Node.js, which the page can use on Windows. */
const readWindows = async (path: string): Promise<Bytes> => {
    const { require } = globalThis as { require?: (name: string) => Files };
    if (!require) {
        console.warn('window electron, no nodejs require in window');
        return null;
    }
    return new Promise((resolve) => require('fs').readFile(path, (error, bytes) => resolve(error ? null : bytes)));
};

const readers: Record<PlatformType, (path: string) => Promise<Bytes>> = {
    [PlatformType.Web]: async () => null,
    [PlatformType.Win]: readWindows,
    [PlatformType.Android]: readPhone,
    [PlatformType.IOS]: readPhone,
};

/** Reads a file that was installed with the app. Calls `done` with its bytes, or with null if it can't be read. */
export const getAssetFile = (path: string, done: (bytes: Bytes) => void) =>
    void readers[getPlatformType()](path).then(done);

const roots: Partial<Record<PlatformType, [setting: string, name: string]>> = {
    [PlatformType.Win]: ['windows_asset_path', 'windows'],
    [PlatformType.Android]: ['mobile_asset_path', 'mobile'],
    [PlatformType.IOS]: ['mobile_asset_path', 'mobile'],
};

let root: string | null | undefined;

const findRoot = () => {
    const [setting, name] = roots[getPlatformType()] ?? [];
    if (!setting) return null;
    const path = Env.get<string | undefined>(setting);
    if (!path) console.warn(`${name}, env can't find asset path`);
    return path || null;
};

const getRoot = () => {
    if (root === undefined) root = findRoot();
    return root;
};

/** Returns the names of the file lists. The version file contains them directly or in groups. */
const listNames = () =>
    Object.values(Env.get<object>('version') ?? {})
        .flatMap((value: unknown) => (typeof value === 'object' && value ? Object.values(value) : value))
        .filter((name) => typeof name === 'string')
        .map((name) => name.split('?')[0])
        .filter((name) => name.endsWith('.depend'));

const read = async (path: string): Promise<Bytes> => {
    const folder = getRoot();
    return folder ? new Promise((resolve) => getAssetFile(`${folder}/${path}`, resolve)) : null;
};

const readList = async (name: string): Promise<DependEntry[]> => {
    try {
        const list = JSON.parse(utf8Decode((await read(name)) ?? new Uint8Array()));
        return Array.isArray(list) ? list : [];
    } catch {
        return [];
    }
};

/** Files that were installed with the app. */
export const Asset = {
    async get(): Promise<DependEntry[]> {
        return (await Promise.all(listNames().map(readList))).flat();
    },

    read,
};
