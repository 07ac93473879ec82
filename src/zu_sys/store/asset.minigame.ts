import type { DependEntry } from '../util/depend';
import { FileSys } from '../wx/filesys.minigame';
import { WX_DEPEND_MGR } from '../wx/wxdepend.minigame';

/** Files that the host has downloaded to its temporary folder. */
export const Asset = {
    async get(): Promise<DependEntry[]> {
        return [];
    },

    async read(path: string): Promise<Uint8Array> {
        const entry = WX_DEPEND_MGR.readTemp(path);
        if (!entry) throw `临时目录不存在文件: ${path}`;
        return new Uint8Array(await FileSys.readFile(entry.path));
    },
};
