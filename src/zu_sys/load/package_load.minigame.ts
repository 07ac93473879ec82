import { retry } from '../net/retry';
import { Env } from '../util/env';
import { callHost } from '../wx/call_host.minigame';
import { FileLoad } from './file_load';
import { FileLoadParam } from './fileload_base';

interface SubPackage {
    name: string;
    /** The folder that the package contains, such as "zu_gui/". */
    root: string;
}

/** Number by which each package increases the progress. */
const PACKAGE_SHARE = 1000;

/** Packages that were requested in this run. The host loads each of them only once. */
const loadingPackages = new Map<string, Promise<void>>();

/** Makes the host load the packages that contain the added folders. */
export class PackageLoad extends FileLoad<true> {
    readonly packages = new Set<string>();
    readonly packageList: string[] = [];

    addPackage(folder: string) {
        const list = Env.get<{ minigame?: { subpackages?: SubPackage[] } }>('platform')?.minigame?.subpackages ?? [];
        const name = list.find(({ root }) => root === folder)?.name;
        if (!name || this.packages.has(name)) return;
        this.packages.add(name);
        this.packageList.push(name);
        this.total += PACKAGE_SHARE;
    }

    override async start(): Promise<true> {
        for (const name of this.packageList.splice(0)) {
            const before = this.loaded;
            const loading = loadingPackages.get(name) ?? this.loadPackage(name, before);
            loadingPackages.set(name, loading);
            await loading;
            this.reportProgress(name, before + PACKAGE_SHARE);
        }
        this.onResult(true);
        return true;
    }

    /** Loads a package. Retries until it succeeds, since the game can't run without it. */
    private loadPackage(name: string, before: number) {
        const load = async () => {
            console.info(`加载分包开始：${name}`);
            await callHost((answer) => {
                const task = wx.loadSubpackage({ name, ...answer });
                task?.onProgressUpdate?.(({ totalBytesWritten, totalBytesExpectedToWrite }) =>
                    this.reportProgress(
                        name,
                        before + (PACKAGE_SHARE * totalBytesWritten) / (totalBytesExpectedToWrite || 1),
                    ),
                );
            });
            console.info(`加载分包成功：${name}`);
        };
        const warn = (error: unknown) =>
            console.warn(`zu_sys, the package ${name} could not be loaded, retrying`, error);
        return retry(load, () => true, warn);
    }

    private reportProgress(name: string, loaded: number) {
        this.loaded = loaded;
        this.onProcess(name, 'codeLoad', this.total, loaded);
    }
}

/**
 * Waits for the running package loads, then throws if the module isn't there: the server's tables may be newer than the
 * installed game.
 */
export const requireLoadedModule = async (name: string) => {
    const runningLoads = [...FileLoadParam.packageLoadSet].map((load) => new Promise((done) => load.addResult(done)));
    await Promise.all(runningLoads);
    if (!_$zu._modules.get(name)?.isDef) throw new Error(`the packages bring no module ${name}`);
};
