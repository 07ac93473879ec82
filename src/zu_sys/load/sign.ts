import { Depend, type FileDependInfo } from '../util/depend';
import { FileLoadParam } from './fileload_base';

export const SIGN_KEY = FileLoadParam.SIGN_KEY;
export const APP_VERSION_KEY = 'APP_VERSION';

/** Prefix of the sign (content hash) of a file that came with the installed app. */
const assetMark = '-';

export const isAssetSign = (sign?: string) => !!sign?.startsWith(assetMark);

export const changeToAssetSign = (sign: string) => (isAssetSign(sign) ? sign : assetMark + sign);

const rawSign = (path: string) => {
    const signs = FileLoadParam.localSign;
    return signs && Object.hasOwn(signs, path) ? signs[path] : undefined;
};

/** Returns the sign of the cached file. */
export const getSign = (path: string) => {
    const sign = rawSign(path);
    return isAssetSign(sign) ? sign!.slice(assetMark.length) : sign;
};

export const isAsset = (path: string) => isAssetSign(rawSign(path));

export const checkLocalSign = (file: FileDependInfo, path: string) => file.sign === getSign(path);

export const isLocal = (path: string) => {
    const file = Depend.getFile(path);
    return file && checkLocalSign(file, path);
};

export const hasCachedFiles = () => Object.keys(FileLoadParam.localSign ?? {}).length > 0;

export const warnWriteFailed = (error: unknown) => console.warn('zu_sys, the file store cannot be written', error);

export const writeSigns = () => FileLoadParam.localStore!.write(SIGN_KEY, FileLoadParam.localSign);

export const setLocalSign = (files: FileDependInfo[]) => {
    for (const { path, sign } of files) FileLoadParam.localSign![path] = sign;
    return writeSigns();
};

/** Functions for the signs (content hashes) of cached files. */
export const Sign = {
    SIGN_KEY,
    APP_VERSION_KEY,
    getSign,
    checkLocalSign,
    isLocal,
    setLocalSign,
    isAsset,
    changeToAssetSign,
    isAssetSign,
};
