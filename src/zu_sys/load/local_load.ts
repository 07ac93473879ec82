import { Asset } from '../store/asset';
import { type BinMap, FileLoad } from './file_load';
import { FileLoadParam } from './fileload_base';
import { isAsset } from './sign';

/** Reads files of which a current copy is kept. */
export class LocalLoad extends FileLoad {
    override async start(): Promise<BinMap | undefined> {
        const result: BinMap = new Map();
        const read = async (path: string, size: number) => {
            const bytes = await (isAsset(path) ? Asset.read(path) : FileLoadParam.localStore!.read<Uint8Array>(path));
            result.set(path, bytes as Uint8Array);
            this.loaded += size;
            this.onProcess(path, 'fileLocalLoad', this.total, this.loaded, bytes ?? undefined);
        };
        try {
            await Promise.all([...this.files.values()].map(({ path, size }) => read(path, size)));
        } catch (error) {
            console.error('zu_sys, LoadLoad failed, reason = ', error);
            this.onResult(null, error);
            return undefined;
        }
        this.onResult(result);
        return result;
    }
}
