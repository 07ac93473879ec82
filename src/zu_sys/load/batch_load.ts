import { BaseTools, type Matcher } from '../util/base_tools';
import { Depend, type DirDependInfo, type FileDependInfo } from '../util/depend';
import * as Log from '../util/log';
import { canUseWasm } from '../util/mod';
import { decide, LoadPolicy } from './batch_load_hook';
import { handleBinMap } from './cfg_tools';
import { CodeLoad } from './code_load';
import { Download } from './down_load';
import { type BinMap, FileLoad } from './file_load';
import { FileLoadParam, findLoad, isEssential, waitLoad } from './fileload_base';
import { LocalLoad } from './local_load';
import { PackageLoad } from './package_load';

export { LoadPolicy };

type Filters = [include: Matcher[], exclude: Matcher[]];

/** By load: a promise that resolves once the files have been processed, for other batches that need them. */
const outcomes = new WeakMap<FileLoad, Promise<unknown>>();

const resultOf = (load: FileLoad) =>
    new Promise<BinMap>((resolve, reject) => {
        load.addResult((files, error) => (files ? resolve(files) : reject(error)));
    });

const isUsable = (path: string) => {
    const folder = path.split('/')[0];
    if (/^\w+_asm$/.test(folder)) return !canUseWasm();
    return !/^\w+_wasm$/.test(folder) || canUseWasm();
};

/** Loads whole packages (folders ending in "/") and single files. Batches that need the same file share its load. */
export class BatchLoad extends FileLoad<unknown[]> {
    readonly dirOrFiles: string[];
    readonly fileFilters: Filters = [[], []];
    readonly dirFilters: Filters = [[], []];
    readonly loads = new Set<FileLoad>();
    resLoadPolicy = LoadPolicy.No;
    objectLoadPolicy = LoadPolicy.No;
    codeLoadPolicy = LoadPolicy.All;
    cfgLoadPolicy = LoadPolicy.All;

    localLoad = new LocalLoad();
    download = new Download();
    codeLoad = new CodeLoad();
    packageLoad = new PackageLoad();
    private pending: Promise<unknown>[] = [];

    constructor(entries: string[]) {
        super();
        this.dirOrFiles = entries.filter(isUsable);
    }

    /**
     * Adds a filter for paths relative to the requested folder. "!" in front excludes them, "/" at the end filters
     * folders.
     */
    addFilter(pattern: string) {
        const isExclude = pattern.startsWith('!');
        const filters = pattern.endsWith('/') ? this.dirFilters : this.fileFilters;
        filters[isExclude ? 1 : 0].push(BaseTools.pattern(isExclude ? pattern.slice(1) : pattern));
    }

    /**
     * Loads code and configuration, and resources according to the policies. Resolves with undefined at the first
     * failure, while other loads may still be running.
     */
    override start(resPolicy = LoadPolicy.No, objectPolicy = LoadPolicy.No): Promise<unknown[] | undefined> {
        return this.load(resPolicy, objectPolicy, LoadPolicy.All);
    }

    /** Like `start`, but with the policy `No` for code and configuration, and by default `DownOnly` for resources. */
    startRes(resPolicy = LoadPolicy.DownOnly, objectPolicy = LoadPolicy.DownOnly): Promise<unknown[] | undefined> {
        return this.load(resPolicy, objectPolicy, LoadPolicy.No);
    }

    waitFor(work: Promise<unknown>) {
        this.pending.push(work);
    }

    /** Waits for a running load that contains the file, or adds the file to `own`. */
    joinOrAdd<L extends FileLoad>(file: FileDependInfo, active: Set<L>, own: L) {
        const other = findLoad(file, active);
        if (!other) own.add(file);
        else if (!this.loads.has(other)) {
            this.waitFor(outcomes.get(other) ?? resultOf(other));
            this.track(other);
        }
    }

    private async load(resPolicy: LoadPolicy, objectPolicy: LoadPolicy, otherPolicy: LoadPolicy) {
        this.resLoadPolicy = resPolicy;
        this.objectLoadPolicy = objectPolicy;
        this.codeLoadPolicy = otherPolicy;
        this.cfgLoadPolicy = otherPolicy;
        try {
            for (const path of this.dirOrFiles) this.sort(path);
            this.run(this.localLoad, FileLoadParam.localLoadSet, (files) => this.processCached(files));
            this.run(this.download, FileLoadParam.downLoadSet, (files) => this.processDownloaded(this.download, files));
            this.run(this.codeLoad, FileLoadParam.codeLoadSet);
            if (this.packageLoad.packages.size) {
                this.waitFor(waitLoad(this.packageLoad, FileLoadParam.packageLoadSet, this.packageLoad.start()!));
                this.track(this.packageLoad);
            }
            const results = await Promise.all(this.pending);
            this.onResult(results);
            return results;
        } catch (error) {
            console.error('zu_sys, BatchLoad failed, reason = ', error);
            this.onResult(null, error);
            return undefined;
        }
    }

    private sort(path: string) {
        if (path.endsWith('/')) {
            this.packageLoad.addPackage(path);
            this.walk(path, Depend.getDir(path));
            return;
        }
        const file = Depend.getFile(path);
        if (file) decide(this, file);
        else if (Log.cc.warn('zu_sys/load/batch_load')) Log.log('batchload, invalid file, ', path);
    }

    private walk(root: string, dir: DirDependInfo | undefined) {
        if (!dir) return;
        const [include, exclude] = this.dirFilters;
        const path = dir.path.slice(root.length);
        const accepts = (matcher: Matcher) => matcher.test(path);
        if (!include.every(accepts) || exclude.some(accepts)) return;
        for (const file of dir.files) {
            if (BaseTools.filter(file.path.slice(root.length), ...this.fileFilters)) decide(this, file);
        }
        for (const child of dir.children) this.walk(root, child);
    }

    /** Starts a load of this batch. The batch waits until the files of the load have been processed. */
    private run<L extends FileLoad>(load: L, active: Set<L>, processFiles?: (files: BinMap) => Promise<void>) {
        if (!load.files.size) return;
        const outcome = resultOf(load).then(processFiles);
        outcomes.set(load, outcome);
        waitLoad(load, active, load.start() as Promise<unknown>);
        this.waitFor(outcome);
        this.track(load);
    }

    /** Processes cached files. Downloads those whose cached copy is missing or damaged. */
    private async processCached(files: BinMap) {
        const retried = new Download();
        for (const [path, file] of this.localLoad.files) if (!files.has(path)) retried.add(file);
        const work = handleBinMap(files);
        if (retried.files.size) {
            const result = resultOf(retried);
            waitLoad(retried, FileLoadParam.downLoadSet, retried.start());
            await this.processDownloaded(retried, await result);
        }
        await work;
    }

    private async processDownloaded(load: Download, files: BinMap) {
        const missing = [...load.files.keys()].filter((path) => !files.has(path));
        if (missing.some(isEssential)) throw new Error(`no server has ${missing.join(', ')}`);
        if (missing.length) console.error(`no server has ${missing.join(', ')}: the game continues without them`);
        await handleBinMap(files);
    }

    private track(load: FileLoad) {
        this.loads.add(load);
        this.total += load.total;
        this.loaded += load.loaded;
        load.addProcess((path, step) => {
            this.loaded = [...this.loads].reduce((sum, { loaded }) => sum + loaded, 0);
            this.onProcess(path, step, this.total, this.loaded);
        });
    }
}
