import { getVersionName } from '../native/base/system_info';
import { Asset } from '../store/asset';
import { Store } from '../store/store';
import { Depend } from '../util/depend';
import { FileLoadParam } from './fileload_base';
import {
    APP_VERSION_KEY,
    changeToAssetSign,
    getSign,
    isAssetSign,
    SIGN_KEY,
    warnWriteFailed,
    writeSigns,
} from './sign';

type Signs = Record<string, string>;

/** Reads the signs of the cached files. If that fails, clears the cache, which is useless without the signs. */
const readSigns = async (store: Store) => {
    try {
        const read = [store.read<Signs>(SIGN_KEY), store.read<string>(APP_VERSION_KEY)] as const;
        const [signs, lastVersion] = await Promise.all(read);
        return { signs, lastVersion };
    } catch (error) {
        console.warn('zu_sys, the list of cached files cannot be read, so they are downloaded again', error);
        await store.clear();
        return {};
    }
};

/** Opens the cache of files. If that fails, uses one in memory, which is lost when the game is closed. */
const openStore = async (name: string) => {
    try {
        const store = await Store.createStore(name);
        return { store, ...(await readSigns(store)) };
    } catch (error) {
        console.warn('zu_sys, the file cache cannot be opened, so files are cached for this run only', error);
        return { store: Store.createMemoryStore(name) };
    }
};

/** Returns the signs of the files in the installed app, and of downloaded files that the app doesn't contain. */
const renewSigns = async (old: Signs) => {
    const signs: Signs = {};
    for (const [path, , sign] of await Asset.get()) signs[path] = changeToAssetSign(sign);
    for (const [path, sign] of Object.entries(old)) if (!isAssetSign(sign) && !(path in signs)) signs[path] = sign;
    return signs;
};

/** Makes the cache available to all loads. Deletes files that the game no longer has, or that are outdated. */
const reconcile = (store: Store, signs: Signs, isChanged: boolean) => {
    FileLoadParam.localStore = store;
    FileLoadParam.localSign = signs;
    const stale = Object.keys(signs).filter((path) => Depend.getFile(path)?.sign !== getSign(path));
    for (const path of stale) {
        delete signs[path];
        store.delete(path).catch(warnWriteFailed);
    }
    if (isChanged || stale.length) writeSigns().catch(warnWriteFailed);
};

export const Load = {
    /** Opens the cache, and deletes the files that don't match the game's file list. */
    async init(name: string, urls: string[], batchPath: string, limitLength = 924, sizeLimit = 8 * 1024 * 1024) {
        Object.assign(FileLoadParam, { urls, batchPath, limitLength, sizeLimit });
        if (FileLoadParam.localSign) return;
        const [{ store, signs, lastVersion }, version] = await Promise.all([openStore(name), getVersionName()]);
        const isNewVersion = lastVersion !== version;
        if (isNewVersion) console.log('------------------ lastVersion !== currVersion ', lastVersion, version);
        if (isNewVersion) store.write(APP_VERSION_KEY, version).catch(warnWriteFailed);
        const isRenewed = !signs || isNewVersion;
        reconcile(store, isRenewed ? await renewSigns(signs ?? {}) : signs, isRenewed);
    },

    getStore: () => FileLoadParam.localStore,

    async deleteStore() {
        if (FileLoadParam.localStore) await Store.deleteStore(FileLoadParam.localStore.dbName);
    },
};
