import type { FileDependInfo } from '../util/depend';
import * as Log from '../util/log';
import { FileSys } from './filesys.minigame';
import { addToMain, removeFromMain } from './main_area.minigame';
import { WX_DEPEND_MGR } from './wxdepend.minigame';

const name = 'zu_sys/wx/write_file_queue';

const logInfo = (message: string, ...values: unknown[]) => Log.cc.info(name) && Log.log(message, ...values);

/** Writes downloaded files one after another, with a pause in between to avoid delayed frames. */
export class WriteFileQueue {
    readonly queue = new Map<string, { data: Uint8Array; info: FileDependInfo }>();
    concurrent = 0;
    readonly max_concurrent = 1;
    readonly delay = 50;
    timer?: ReturnType<typeof setTimeout>;
    writing = false;

    private constructor(
        readonly pathFormatCall: (path: string) => string,
        readonly writeSuccCall: (path: string, isWritten: boolean) => void,
    ) {}

    /** `done` is called for every file that has left the queue, even if it couldn't be written. */
    static create(formatPath: (path: string) => string, done: (path: string, isWritten: boolean) => void) {
        return new WriteFileQueue(formatPath, done);
    }

    /** Queues a file. If it is already waiting, replaces its content. */
    add(info: FileDependInfo, data: Uint8Array) {
        this.queue.set(info.path, { data, info });
    }

    start() {
        if (this.timer !== undefined || this.writing) return;
        this.writing = true;
        logInfo('store write start', this.queue.size);
        this.next();
    }

    /** Writes a file immediately, without the queue and the ledger. */
    async writeData(path: string, data: ArrayBuffer | string) {
        logInfo('=========== Write Data:', path);
        try {
            await FileSys.writeFile(this.pathFormatCall(path), data);
            logInfo('=========== Write Data Succ:', path);
        } catch (error) {
            logInfo('=========== Write Data Fail:', path, error);
        }
    }

    private next() {
        while (this.concurrent < this.max_concurrent) {
            const [entry] = this.queue.values();
            if (!entry) return this.end();
            const { data, info } = entry;
            this.queue.delete(info.path);
            removeFromMain(info.path);
            if (data.byteLength + WX_DEPEND_MGR.getUsedMainAllSize() > WX_DEPEND_MGR.getMaxMainAllSize()) {
                console.warn('本地空间不足');
                this.clear(info.path);
                this.writeSuccCall(info.path, false);
                // Continues with the other files, which may fit.
                continue;
            }
            this.concurrent++;
            this.write(info, data);
        }
    }

    private async write(info: FileDependInfo, data: Uint8Array) {
        const { path } = info;
        const { byteLength } = data;
        logInfo('=========== Write File:', this.queue.size, path);
        let isWritten = true;
        try {
            await FileSys.writeFile(this.pathFormatCall(path), data.slice().buffer);
            addToMain(info);
        } catch (error) {
            isWritten = false;
            this.clear(path);
            console.error(`writeFile FAIL ${path} : ${byteLength}/${WX_DEPEND_MGR.getUsedMainAllSize()}`);
            console.error(error);
        }
        this.concurrent--;
        this.timer = setTimeout(() => {
            this.timer = undefined;
            this.next();
        }, this.delay);
        this.writeSuccCall(path, isWritten);
    }

    /** Deletes the old or incomplete version of a file that couldn't be written: it would take up space unnoticed. */
    private clear(path: string) {
        FileSys.deleteFile(this.pathFormatCall(path)).catch(() => {});
    }

    private end() {
        this.writing = false;
        logInfo('write file queue is clean');
    }
}
