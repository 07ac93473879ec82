import { Store } from '../store/store.minigame';
import { Depend } from '../util/depend';
import { Env } from '../util/env';
import { FileSys } from '../wx/filesys.minigame';
import { removeFromMain, removeUnlisted } from '../wx/main_area.minigame';
import { WX_DEPEND_MGR } from '../wx/wxdepend.minigame';
import { FileLoadParam } from './fileload_base';

interface Limits {
    MaxMainAllSize?: number;
    MaxMainCfgSize?: number;
}

const MiB = 1024 * 1024;
/** Part of `MaxMainAllSize` that the game leaves unused. */
const UNUSED_BYTES = 10 * MiB;
const MIN_BYTES = 20 * MiB;
const DEFAULT_BYTES = 40 * MiB;

const setQuotas = ({ MaxMainAllSize, MaxMainCfgSize }: Limits = {}) => {
    const all = MaxMainAllSize ? Math.max(MaxMainAllSize, MIN_BYTES) - UNUSED_BYTES : DEFAULT_BYTES;
    WX_DEPEND_MGR.setMaxMainAllSize(all);
    WX_DEPEND_MGR.setMaxMainResSize(all - (MaxMainCfgSize || 10 * MiB));
};

/** Deletes files that the game no longer has, or that an interrupted download has left. */
const removeStaleFiles = async () => {
    for (const path of Object.keys(WX_DEPEND_MGR.mainInfo)) if (!Depend.getFile(path)) removeFromMain(path);
    if (!FileSys.isFileExist(FileSys.projectName)) return;
    await removeUnlisted('').catch((error) => console.warn('zu_sys, old files cannot be removed', error));
};

export const Load = {
    projectName: '',
    localStore: null as Store | null,

    /** Opens the folder of cached files, and deletes stale ones. Further calls only change the settings. */
    async init(name: string, urls: string[], batchPath: string, limitLength = 924, sizeLimit = 8 * MiB) {
        if (Load.localStore) return Load.format(Load.localStore, urls, batchPath, limitLength, sizeLimit);
        Load.projectName = name;
        FileSys.projectName = name;
        WX_DEPEND_MGR.mainDependFilePath = FileSys.formatMainPath('depend_main.depend');
        setQuotas(Env.get<{ minigame?: Limits } | undefined>('platform')?.minigame);
        const store = await Store.createStore(name).catch((error) => {
            throw new Error(`Store 初始化失败 ${error}`);
        });
        store.useForRes = true;
        try {
            await WX_DEPEND_MGR.readDependFile();
        } catch (error) {
            throw new Error(`微信本地depend初始化失败 ${error}`);
        }
        await removeStaleFiles();
        Load.localStore = store;
        await Load.format(store, urls, batchPath, limitLength, sizeLimit);
    },

    async format(store: Store, urls: string[], batchPath: string, limitLength = 924, sizeLimit = 8 * MiB) {
        Object.assign(FileLoadParam, { urls, batchPath, limitLength, sizeLimit });
        if (!FileLoadParam.localSign) Object.assign(FileLoadParam, { localStore: store, localSign: {} });
    },

    getStore: () => FileLoadParam.localStore,

    async deleteStore() {
        if (FileLoadParam.localStore) await Store.deleteStore(FileLoadParam.localStore.dbName);
    },
};
