import { Depend, type FileDependInfo } from '../util/depend';
import { FileSys } from '../wx/filesys.minigame';
import { forgetMain } from '../wx/main_area.minigame';
import { WX_DEPEND_MGR } from '../wx/wxdepend.minigame';
import { FileLoadParam } from './fileload_base';

export const SIGN_KEY = FileLoadParam.SIGN_KEY;

/** What has arrived in this run is there already, though it may still wait to be written. */
const arrivedSign = (path: string) => FileLoadParam.localSign?.[path];

/** The sign of the copy that is kept of this path, in the game's folder or among the host's temporary files. */
export const getSign = (path: string) => {
    const arrived = arrivedSign(path);
    if (arrived) return arrived;
    const kept = WX_DEPEND_MGR.readMain(path);
    if (kept) return kept.sign;
    const lent = WX_DEPEND_MGR.readTemp(path);
    return lent && FileSys.isFileExist(lent.path) ? lent.sign : undefined;
};

const remove = (path: string) =>
    FileSys.deleteFile(path).catch((error) => console.warn('zu_sys, an old file cannot be removed', error));

/** Whether the kept copy is the current one. An old one goes at once, and leaves its room to others. */
export const checkLocalSign = ({ sign }: FileDependInfo, path: string) => {
    if (getSign(path) === sign) return true;
    const kept = WX_DEPEND_MGR.readMain(path);
    const lent = WX_DEPEND_MGR.readTemp(path);
    if (kept) {
        forgetMain(path);
        remove(FileSys.formatMainPath(path));
    } else if (lent && lent.sign !== sign) remove(lent.path);
    return false;
};

export const isLocal = (path: string) => {
    const file = Depend.getFile(path);
    return file && file.sign === getSign(path);
};

/** Whether the file has to be read from among the host's temporary ones. */
export const isAsset = (path: string) => !WX_DEPEND_MGR.readMain(path) && !arrivedSign(path);

export const formatSign = (_sign?: unknown) => '';

export const hasCachedFiles = () => Object.keys(WX_DEPEND_MGR.mainInfo).length > 0;

export const warnWriteFailed = (error: unknown) => console.warn('zu_sys, the file store cannot be written', error);

/** The ledger knows the signs: what this starts is the writing of the files that have arrived. */
export const writeSigns = () => FileLoadParam.localStore!.write(SIGN_KEY, FileLoadParam.localSign);

export const setLocalSign = async (files: FileDependInfo[]) => {
    for (const file of files) WX_DEPEND_MGR.addMain(file);
    WX_DEPEND_MGR.writeDepend();
};

/** The signs of kept files as one value, for whoever hands them on. */
export const Sign = { SIGN_KEY, getSign, checkLocalSign, isLocal, setLocalSign, isAsset, formatSign };
