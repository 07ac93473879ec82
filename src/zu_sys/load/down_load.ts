import { HttpDownload, type HttpError } from '../net/http';
import { CONFLICT, reportOutdatedFiles } from '../setup/update_notice';
import { BaseTools } from '../util/base_tools';
import { Depend, type DirDependInfo, type FileDependInfo } from '../util/depend';
import * as UTF8 from '../util/utf8';
import { isIntact } from './code_load';
import { savefile } from './down_load_hook';
import { type BinMap, FileLoad } from './file_load';
import { FileLoadParam } from './fileload_base';
import { warnWriteFailed, writeSigns } from './sign';

const IDLE_TIMEOUT_MS = 15000;

/** One request for many files, whose paths are written as a tree of folders. */
export class Result {
    url = '';
    f = '';
    readonly files: FileDependInfo[] = [];
    size = 0;
    /** Whether the request is full and the rest goes into the next. */
    next = false;
}

/**
 * Moves files of a folder into the request until the request is full. Writes the files of each suffix as a group, then
 * ":" and the sub-folders.
 */
export const stringify = (
    dir: DirDependInfo,
    limitLength: number,
    record: Result,
    maxBytes = FileLoadParam.sizeLimit,
) => {
    const isFull = (file: FileDependInfo, ...texts: string[]) => {
        const length = texts.reduce((sum, text) => sum + text.length, record.url.length);
        const isTooLarge = record.files.length > 0 && record.size + file.size > maxBytes;
        record.next = length > limitLength || isTooLarge;
        return record.next;
    };
    const take = (file: FileDependInfo, text: string) => {
        record.url += text;
        record.files.push(file);
        record.size += file.size;
    };
    const nameOf = (file: FileDependInfo) => BaseTools.replace(BaseTools.fileBasename(file.path));

    for (const [rawSuffix, files] of dir.suffixMap) {
        const suffix = BaseTools.replace(rawSuffix);
        const last = files.at(-1)!;
        if (isFull(last, suffix, nameOf(last))) return;
        take(last, `${suffix}(${nameOf(last)}`);
        files.pop();
        while (files.length) {
            const file = files.at(-1)!;
            if (isFull(file, nameOf(file))) break;
            take(file, `:${nameOf(file)}`);
            files.pop();
        }
        record.url += ')';
        if (record.next) return;
        dir.suffixMap.delete(rawSuffix);
    }
    record.url += ':';
    while (dir.children.length) {
        const child = dir.children.at(-1)!;
        record.url += `${BaseTools.replace(child.path.split('/').at(-2)!)}(`;
        stringify(child, limitLength, record, maxBytes);
        record.url += ')';
        if (record.next) return;
        dir.children.pop();
    }
};

/** Yields the path and content of every file in a batch. */
function* unpack(body: ArrayBuffer): Generator<[string, Uint8Array]> {
    const view = new DataView(body);
    const take = (at: number, length: number) => {
        if (length < 0 || at + length > body.byteLength) throw new Error('the batch is truncated');
        return new Uint8Array(body, at, length);
    };
    for (let at = 0; at < body.byteLength; ) {
        const nameLength = view.getInt16(at, true);
        const name = UTF8.utf8Decode(take(at + 2, nameLength));
        at += 2 + nameLength;
        const length = view.getInt32(at, true);
        yield [name, take(at + 4, length)];
        at += 4 + length;
    }
}

/** Downloads files in batches, and caches them for later starts. */
export class Download extends FileLoad {
    readonly downloadMap = new Map<string, HttpDownload>();
    /** Resolves when all requests have ended and the store has received their files, even if some have failed. */
    settled: Promise<unknown> = Promise.resolve();
    /** Maximum number of requests at the same time. */
    protected readonly maxParallel: number = Number.POSITIVE_INFINITY;
    /** Maximum size of a batch, unless a single file is larger. */
    protected readonly maxBatchBytes: number = FileLoadParam.sizeLimit;

    override async start(): Promise<BinMap | undefined> {
        const result: BinMap = new Map();
        const saves: Promise<void>[] = [];
        try {
            const batches: Promise<void>[] = [];
            for (const batch of this.splitIntoBatches()) {
                const earlier = batches[batches.length - this.maxParallel];
                const fetch = () => this.fetch(batch, result, saves);
                batches.push(earlier ? earlier.then(fetch) : fetch());
            }
            this.settled = this.storeSigns(batches, saves);
            await Promise.all(batches);
        } catch (error) {
            console.error('zu_sys, Download failed, reason = ', error);
            this.onResult(null, error);
            return undefined;
        }
        this.onResult(result);
        return result;
    }

    /** Stores the signs of all cached files, even if others failed, so that the cached ones aren't downloaded again. */
    private async storeSigns(batches: Promise<void>[], saves: Promise<void>[]) {
        await Promise.allSettled(batches);
        await Promise.all(saves);
        writeSigns().catch(warnWriteFailed);
    }

    abort() {
        for (const download of this.downloadMap.values()) download.abort();
    }

    /** Returns the time without progress after which a request fails, in milliseconds. */
    protected idleTimeoutOf(_size: number) {
        return IDLE_TIMEOUT_MS;
    }

    /** Distributes the files over requests that are neither too long nor too large. */
    private splitIntoBatches() {
        const root = new Depend.DirDependInfo('');
        const dirs = new Map([['', root]]);
        for (const file of this.files.values()) Depend.InitDir(file, dirs, true);
        const batches: Result[] = [];
        for (let hasMore = true; hasMore; ) {
            const batch = new Result();
            stringify(root, FileLoadParam.limitLength, batch, this.maxBatchBytes);
            if (batch.next && !batch.files.length) throw new Error('a path is too long for a request');
            if (batch.files.length) {
                batch.f = batch.url;
                batches.push(batch);
            }
            hasMore = batch.next;
        }
        return batches;
    }

    private async fetch({ f, size, files }: Result, result: BinMap, saves: Promise<void>[]) {
        const hash = files.reduce((previous, { sign }) => BaseTools.strHash(sign, previous), 0);
        const path = `${FileLoadParam.batchPath}s=${size}&f=${f}&h=${hash}`;
        const download = new HttpDownload(FileLoadParam.urls, path, this.idleTimeoutOf(size), this.total);
        this.downloadMap.set(path, download);
        download.onprocess = () => {
            this.loaded = [...this.downloadMap.values()].reduce((sum, { loaded }) => sum + loaded, 0);
            this.onProcess(path, 'fileDownload', this.total, this.loaded);
        };
        const wanted = new Map(files.map((file) => [file.path, file]));
        const answer = await download.start().catch((error: HttpError) => {
            if (error.status === CONFLICT) reportOutdatedFiles(files);
            throw error;
        });
        for (const [name, bytes] of unpack(answer)) {
            const file = wanted.get(name);
            if (!file) continue;
            if (!(await isIntact(file, bytes))) throw new Error(`${name} is damaged`);
            result.set(name, bytes);
            this.onProcess(name, 'downFile', this.total, this.loaded, bytes);
            saves.push(savefile(name, bytes, file.sign).catch(warnWriteFailed));
        }
    }
}
