import { FileSys } from 'zu_sys/wx/filesys.minigame';
import { requestVersion } from './versions';

/** Like `findVersion` of browsers, but stores the file list in a file. */
export const findVersion = (name: string, domains: string[], root: string, versionPath: string, form?: string) => {
    const file = `${name}/.depend`;
    const key = `${name}_version`;
    const formKey = `${name}_form`;
    const memory: Parameters<typeof requestVersion>[0] = {
        async read() {
            const depend = localStorage.getItem(key);
            if (!depend) return undefined;
            const version = { depend, form: localStorage.getItem(formKey) || undefined };
            return { version, list: JSON.parse(await FileSys.readFile<string>(file, 'utf8')) };
        },
        async write({ version, list }) {
            // Removes the old version first, since it must not refer to a list that is only partly written.
            localStorage.removeItem(key);
            await FileSys.writeFile(file, JSON.stringify(list), 'utf8');
            localStorage.setItem(formKey, version.form ?? '');
            localStorage.setItem(key, version.depend);
        },
    };
    return requestVersion(memory, domains, root, versionPath, form);
};
