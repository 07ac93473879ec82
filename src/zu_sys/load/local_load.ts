import { Asset } from '../store/asset';
import type { FileDependInfo } from '../util/depend';
import { isIntact } from './code_load';
import { type BinMap, FileLoad } from './file_load';
import { FileLoadParam } from './fileload_base';
import { isAsset } from './sign';

const readCached = async (file: FileDependInfo) => {
    const { path } = file;
    try {
        const bytes = await (isAsset(path) ? Asset.read(path) : FileLoadParam.localStore!.read<Uint8Array>(path));
        if (bytes && !(await isIntact(file, bytes))) throw new Error('it is damaged');
        return bytes;
    } catch (error) {
        console.warn('zu_sys, LoadLoad failed, reason = ', error, path);
        return null;
    }
};

/** Reads cached or installed files. The result omits missing and unreadable ones, and those that `isIntact` rejects. */
export class LocalLoad extends FileLoad {
    override async start(): Promise<BinMap> {
        const result: BinMap = new Map();
        const read = async (file: FileDependInfo) => {
            const { path, size } = file;
            const bytes = await readCached(file);
            if (bytes) result.set(path, bytes);
            this.loaded += size;
            this.onProcess(path, 'fileLocalLoad', this.total, this.loaded, bytes ?? undefined);
        };
        await Promise.all([...this.files.values()].map(read));
        this.onResult(result);
        return result;
    }
}
