import { type FSWatcher, readdirSync, statSync, watch } from 'node:fs';
import { join, sep } from 'node:path';

const isFolder = (path: string) => statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

/**
 * Calls `onChange` after each change below a folder. Linux can only watch single folders. The recursive mode of Node.js
 * watches files there, and misses changes to a file that Git or an editor has replaced.
 */
export const watchBelow = (root: string, onChange: () => void) => {
    if (process.platform !== 'linux') return void watch(root, { recursive: true }, onChange);
    const watchers = new Map<string, FSWatcher>();
    const unwatch = (folder: string) => {
        for (const [path, watcher] of watchers) {
            if (path !== folder && !path.startsWith(folder + sep)) continue;
            watcher.close();
            watchers.delete(path);
        }
    };
    const watchFolder = (folder: string) => {
        const watcher = watch(folder, (event, name) => {
            if (event === 'rename' && name) rewatch(join(folder, name));
            onChange();
        });
        watchers.set(folder, watcher);
        for (const entry of readdirSync(folder, { withFileTypes: true })) {
            if (entry.isDirectory()) watchFolder(join(folder, entry.name));
        }
    };
    /** Watches the folder that is now at `path`, if there is one. */
    const rewatch = (path: string) => {
        unwatch(path);
        try {
            if (isFolder(path)) watchFolder(path);
        } catch (error) {
            unwatch(path);
            // ENOENT: the folder has been removed again.
            if ((error as NodeJS.ErrnoException).code !== 'ENOENT') console.error(error);
        }
    };
    watchFolder(root);
};
