import { Depend, type FileDependInfo } from '../util/depend';
import { FileSys } from '../wx/filesys.minigame';
import { removeFromMain } from '../wx/main_area.minigame';
import { WX_DEPEND_MGR } from '../wx/wxdepend.minigame';
import { FileLoadParam } from './fileload_base';

export const SIGN_KEY = FileLoadParam.SIGN_KEY;

/** Returns the sign of a file that was downloaded in a batch in this run, even if the file isn't written yet. */
const downloadedSign = (path: string) => FileLoadParam.localSign?.[path];

/** Returns the sign of the cached file: in memory, in the game's folder or among the host's temporary files. */
export const getSign = (path: string) => {
    const downloaded = downloadedSign(path);
    if (downloaded) return downloaded;
    const stored = WX_DEPEND_MGR.readMain(path);
    if (stored) return stored.sign;
    const temporary = WX_DEPEND_MGR.readTemp(path);
    return temporary && FileSys.isFileExist(temporary.path) ? temporary.sign : undefined;
};

const remove = (path: string) =>
    FileSys.deleteFile(path).catch((error) => console.warn('zu_sys, an old file cannot be removed', error));

/** Whether the cached file is current. Deletes an outdated one immediately to free its space. */
export const checkLocalSign = ({ sign }: FileDependInfo, path: string) => {
    if (getSign(path) === sign) return true;
    const stored = WX_DEPEND_MGR.readMain(path);
    const temporary = WX_DEPEND_MGR.readTemp(path);
    if (stored) {
        removeFromMain(path);
        remove(FileSys.formatMainPath(path));
    } else if (temporary && temporary.sign !== sign) remove(temporary.path);
    return false;
};

export const isLocal = (path: string) => {
    const file = Depend.getFile(path);
    return file && file.sign === getSign(path);
};

/** Whether a cached file must be read from the host's temporary files. */
export const isAsset = (path: string) => !WX_DEPEND_MGR.readMain(path) && !downloadedSign(path);

export const formatSign = (_sign?: unknown) => '';

export const hasCachedFiles = () => Object.keys(WX_DEPEND_MGR.mainInfo).length > 0;

export const warnWriteFailed = (error: unknown) => console.warn('zu_sys, the file store cannot be written', error);

/** Starts writing the downloaded files. Their signs are stored by `WX_DEPEND_MGR`, not here. */
export const writeSigns = () => FileLoadParam.localStore!.write(SIGN_KEY, FileLoadParam.localSign);

export const setLocalSign = async (files: FileDependInfo[]) => {
    for (const file of files) WX_DEPEND_MGR.addMain(file);
    WX_DEPEND_MGR.writeDepend();
};

/** Functions for the signs of cached files. */
export const Sign = { SIGN_KEY, getSign, checkLocalSign, isLocal, setLocalSign, isAsset, formatSign };
