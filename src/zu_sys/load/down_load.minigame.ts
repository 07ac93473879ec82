import type { Store } from '../store/store.minigame';
import type { FileDependInfo } from '../util/depend';
import * as Log from '../util/log';
import { FileSys, idleTimeoutFor } from '../wx/filesys.minigame';
import { fetchToMain, fetchToTemp } from '../wx/main_area.minigame';
import { isResource, WX_DEPEND_MGR } from '../wx/wxdepend.minigame';
import { Download as PlainDownload } from './down_load';
import { type BinMap, FileLoad } from './file_load';
import { FileLoadParam, getLoadSuffixInfo, SuffixType } from './fileload_base';

export { stringify } from './down_load';

type Files = Map<string, FileDependInfo>;

const name = 'zu_sys/load/down_load';

/** Placeholder for a file that the host has downloaded: its bytes stay on the device until they are needed. */
const onDevice = new Uint8Array();

/**
 * Uses small requests, few at a time: some hosts report no progress, so only the end of a request shows that the
 * download advances.
 */
class Batch extends PlainDownload {
    protected override readonly maxParallel = 3;
    protected override readonly maxBatchBytes = Math.min(100_000, FileLoadParam.sizeLimit);

    protected override idleTimeoutOf(size: number) {
        return idleTimeoutFor(size);
    }
}

/** Reserves space in the game's folder for a file. Returns false if there isn't enough. */
const reserveSpace = ({ path, size }: FileDependInfo) =>
    isResource(path) ? WX_DEPEND_MGR.requireMainResSize(size) : WX_DEPEND_MGR.requireMainSize(size);

const releaseSpace = ({ path, size }: FileDependInfo) =>
    isResource(path) ? WX_DEPEND_MGR.returnMainResSize(size) : WX_DEPEND_MGR.returnMainSize(size);

/** Resolves when no write of the file is pending. */
const whenWritten = async (path: string) => (FileLoadParam.localStore as unknown as Store).queryWritingFile(path);

const warn = (error: unknown) => {
    console.warn('FileSys.download fail');
    console.warn(error);
};

/**
 * Downloads files into the game's folder or, if it is full, to the host's temporary files. Those for the game's folder
 * come in batches, unless their type is `OBJ`.
 */
export class Download extends FileLoad {
    readonly mainCfgFiles: Files = new Map();
    readonly tempCfgFiles: Files = new Map();
    readonly mainResFiles: Files = new Map();
    readonly mainObjFiles: Files = new Map();
    readonly tempResFiles: Files = new Map();
    private readonly batches: Batch[] = [];
    private loadedBytes = 0;

    override async start(): Promise<BinMap> {
        this.format();
        const result: BinMap = new Map();
        const groups = await Promise.allSettled([
            this.downBatch(this.mainCfgFiles, result),
            this.downBatch(this.mainResFiles, result),
            this.downMainResFiles(this.mainObjFiles, result),
            this.downLoadTempCfgFiles(this.tempCfgFiles, result),
            this.downTempResFiles(this.tempResFiles, result),
        ]);
        const failed = groups.find((group) => group.status === 'rejected');
        if (failed) this.onResult(null, failed.reason);
        else this.onResult(result);
        return result;
    }

    abort() {
        for (const batch of this.batches) batch.abort();
    }

    /** Distributes the space in the game's folder. Configuration comes first. */
    format() {
        const files = [...this.files.values()];
        const sort = (file: FileDependInfo, kind: string, main: Files, temp: Files) => {
            const hasRoom = reserveSpace(file);
            (hasRoom ? main : temp).set(file.path, file);
            if (Log.cc.info(name)) Log.log(`${hasRoom ? 'main' : 'temp'}${kind} - ${file.path}`);
        };
        for (const file of files) {
            if (!isResource(file.path)) sort(file, 'Cfg', this.mainCfgFiles, this.tempCfgFiles);
        }
        for (const file of files) {
            const [, type] = getLoadSuffixInfo(file.path);
            if (type === SuffixType.RES) sort(file, 'Res', this.mainResFiles, this.tempResFiles);
            if (type === SuffixType.OBJ) sort(file, 'Obj', this.mainObjFiles, this.tempResFiles);
        }
    }

    async downBatch(files: Files, result: BinMap) {
        if (!files.size) return;
        const batch = new Batch();
        for (const file of files.values()) batch.add(file);
        this.batches.push(batch);
        batch.addProcess((path, step, _total, _loaded, data) => this.reportProgress(path, step, data));
        const outcome = new Promise<BinMap>((resolve, reject) => {
            batch.addResult((found, error) => (found ? resolve(found) : reject(error)));
        });
        batch.start();
        try {
            for (const [path, bytes] of await outcome) result.set(path, bytes);
        } finally {
            // Files that arrive after a failure are written too, and need their space until then.
            batch.settled.then(() => {
                for (const file of files.values()) whenWritten(file.path).then(() => releaseSpace(file));
            });
        }
    }

    downMainResFiles(files: Files, result: BinMap) {
        return this.downloadEach(files, async (file) => {
            await fetchToMain(file).finally(() => releaseSpace(file));
            result.set(file.path, onDevice);
        });
    }

    downLoadTempCfgFiles(files: Files, result: BinMap) {
        return this.downloadEach(files, async (file) => {
            const copy = await fetchToTemp(file);
            const bytes = new Uint8Array(
                await FileSys.readFile(copy).catch((error) => {
                    console.warn(`临时文件丢失 ${file.path}`);
                    throw error;
                }),
            );
            result.set(file.path, bytes);
            this.onProcess(file.path, 'downFile', 0, 0, bytes);
        });
    }

    downTempResFiles(files: Files, result: BinMap) {
        return this.downloadEach(files, async (file) => {
            await fetchToTemp(file);
            result.set(file.path, onDevice);
        });
    }

    /**
     * Downloads all files at the same time, each with a request of its own. Files that fail are missing in the result.
     */
    private async downloadEach(files: Files, fetch: (file: FileDependInfo) => Promise<void>) {
        const one = async (file: FileDependInfo) => {
            await fetch(file);
            this.loadedBytes += file.size;
            this.reportProgress(file.path, 'fileDownload');
        };
        await Promise.all([...files.values()].map((file) => one(file).catch(warn)));
    }

    private reportProgress(path: string, step: string, data?: Uint8Array) {
        this.loaded = this.batches.reduce((sum, { loaded }) => sum + loaded, this.loadedBytes);
        this.onProcess(path, step, this.total, this.loaded, data);
    }
}
