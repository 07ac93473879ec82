import type { FileDependInfo } from '../util/depend';

export type BinMap = Map<string, Uint8Array>;
export type OnProcess = (path: string, step: string, total: number, loaded: number, data?: Uint8Array) => void;
export type OnResult<T = BinMap> = (result: T | null, error?: unknown) => void;

/** Base class of all loads: files, progress and callbacks. Each instance is used once. */
export class FileLoad<T = BinMap> {
    readonly files = new Map<string, FileDependInfo>();
    total = 0;
    loaded = 0;
    private readonly processCallbacks: OnProcess[] = [];
    private readonly resultCallbacks: OnResult<T>[] = [];
    private outcome?: [result: T | null, error?: unknown];

    add(file: FileDependInfo) {
        this.files.set(file.path, file);
        this.total += file.size;
    }

    addProcess(callback: OnProcess) {
        this.processCallbacks.push(callback);
    }

    onProcess(path: string, step: string, total: number, loaded: number, data?: Uint8Array) {
        for (const callback of this.processCallbacks) callback(path, step, total, loaded, data);
    }

    /** Calls `callback` with the result, immediately if the load has already ended. */
    addResult(callback: OnResult<T>) {
        if (this.outcome) callback(...this.outcome);
        else this.resultCallbacks.push(callback);
    }

    onResult(result: T | null, error?: unknown) {
        this.outcome = [result, error];
        for (const callback of this.resultCallbacks) callback(result, error);
    }

    start(): Promise<unknown> | undefined {
        return undefined;
    }
}
