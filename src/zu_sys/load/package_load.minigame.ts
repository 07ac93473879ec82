import { retry } from '../net/retry';
import { Env } from '../util/env';
import { callHost } from '../wx/call_host.minigame';
import { FileLoad } from './file_load';
import { FileLoadParam } from './fileload_base';

interface SubPackage {
    name: string;
    /** The folder that it holds, "zu_gui/" for one. */
    root: string;
}

/** What one package counts for in the progress. */
const share = 1000;

/** Packages whose code has been asked for in this run: the host loads each of them once. */
const loadingPackages = new Map<string, Promise<void>>();

/** Lets the host bring in the packages that hold these folders. */
export class PackageLoad extends FileLoad<true> {
    readonly packages = new Set<string>();
    readonly packageList: string[] = [];

    addPackage(folder: string) {
        const list = Env.get<{ minigame?: { subpackages?: SubPackage[] } }>('platform')?.minigame?.subpackages ?? [];
        const name = list.find(({ root }) => root === folder)?.name;
        if (!name || this.packages.has(name)) return;
        this.packages.add(name);
        this.packageList.push(name);
        this.total += share;
    }

    override async start(): Promise<true> {
        for (const name of this.packageList.splice(0)) {
            const before = this.loaded;
            const arrival = loadingPackages.get(name) ?? this.loadPackage(name, before);
            loadingPackages.set(name, arrival);
            await arrival;
            this.reportProgress(name, before + share);
        }
        this.onResult(true);
        return true;
    }

    /** The game can't go on without: a package that fails is asked for until it comes. */
    private loadPackage(name: string, before: number) {
        const load = async () => {
            console.info(`加载分包开始：${name}`);
            await callHost((answer) => {
                const task = wx.loadSubpackage({ name, ...answer });
                task?.onProgressUpdate?.(({ totalBytesWritten, totalBytesExpectedToWrite }) =>
                    this.reportProgress(name, before + (share * totalBytesWritten) / (totalBytesExpectedToWrite || 1)),
                );
            });
            console.info(`加载分包成功：${name}`);
        };
        const warn = (error: unknown) => console.warn(`zu_sys, the package ${name} has not come, asking again`, error);
        return retry(load, () => true, warn);
    }

    private reportProgress(name: string, loaded: number) {
        this.loaded = loaded;
        this.onProcess(name, 'codeLoad', this.total, loaded);
    }
}

/** Fails for a module that no package brings: the tables of the servers may be newer than the game on this device. */
export const requireLoadedModule = async (name: string) => {
    const arriving = [...FileLoadParam.packageLoadSet].map((load) => new Promise((done) => load.addResult(done)));
    await Promise.all(arriving);
    if (!_$zu._modules.get(name)?.isDef) throw new Error(`the packages bring no module ${name}`);
};
