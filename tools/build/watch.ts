import { type FSWatcher, readdirSync, statSync, watch } from 'node:fs';
import { join, sep } from 'node:path';

const isFolder = (path: string) => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

/**
 * Tells of everything that changes below a folder. Linux can only follow single folders: what Node.js puts together
 * from them there follows files, and goes deaf to one that Git or an editor has replaced.
 */
export const watchBelow = (root: string, onChange: () => void) => {
    if (process.platform !== 'linux') return void watch(root, { recursive: true }, onChange);
    const watchers = new Map<string, FSWatcher>();
    const forget = (folder: string) => {
        for (const [path, watcher] of watchers) {
            if (path !== folder && !path.startsWith(folder + sep)) continue;
            watcher.close();
            watchers.delete(path);
        }
    };
    const follow = (folder: string) => {
        const watcher = watch(folder, (event, name) => {
            if (event === 'rename' && name) renew(join(folder, name));
            onChange();
        });
        watchers.set(folder, watcher);
        for (const entry of readdirSync(folder, { withFileTypes: true })) {
            if (entry.isDirectory()) follow(join(folder, entry.name));
        }
    };
    /** Under the same name can be another folder now, or none. */
    const renew = (path: string) => {
        forget(path);
        try {
            if (isFolder(path)) follow(path);
        } catch (error) {
            forget(path);
            // One that has gone again is no loss.
            if ((error as NodeJS.ErrnoException).code !== 'ENOENT') console.error(error);
        }
    };
    follow(root);
};
