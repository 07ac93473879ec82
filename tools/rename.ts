import { rename as renameOnce } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';

const MAX_ATTEMPTS = 30;

/**
 * Renames a file or folder, and replaces an existing file. Windows refuses this while a program reads the file or one
 * in the folder, as virus scanners do with new files. It is then tried again for about four seconds.
 */
export const rename = async (from: string, to: string) => {
    for (let attempt = 1; ; attempt++) {
        try {
            return await renameOnce(from, to);
        } catch (error) {
            const isBlocked = ['EPERM', 'EACCES', 'EBUSY'].includes((error as NodeJS.ErrnoException).code ?? '');
            if (process.platform !== 'win32' || !isBlocked || attempt === MAX_ATTEMPTS) throw error;
        }
        await wait(10 * attempt);
    }
};
