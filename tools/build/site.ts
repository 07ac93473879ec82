import { createHash } from 'node:crypto';
import { statSync } from 'node:fs';
import { copyFile, mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { rename } from '../rename';
import { draftSuffix, hashOf } from './maker';
import { hashOfRecordFormats } from './record_formats';
import { filesBelow } from './sources';

export interface SiteFile {
    path: string;
    size: number;
    /** Hash of the content, by which changes are detected. */
    sign: string;
}

export const signOf = (content: Buffer | string) => createHash('sha256').update(content).digest('hex').slice(0, 24);

const indexFile = '.files.json';
/** Lists the files that a build is about to change. It only remains if the build is interrupted. */
const pendingFile = '.unsure.json';

/**
 * Number of file lists to keep. Builds can follow each other within a second, and a page may still request the list of
 * an earlier one.
 */
const KEPT_LISTS = 4;

/** Number of files copied at the same time. An interrupted build leaves at most this many temporary files behind. */
const MAX_PARALLEL_COPIES = 8;

const readJson = async <T>(file: string, fallback: T): Promise<T> => {
    try {
        return JSON.parse(await readFile(file, 'utf8'));
    } catch {
        return fallback;
    }
};

/** Signs by inode, size and time. Runs of a maker can share unchanged files as hard links. */
const signs = new Map<string, string>();

const signOfFile = async (file: string): Promise<[size: number, sign: string]> => {
    const { ino, size, mtimeMs } = await stat(file);
    const key = `${ino} ${size} ${mtimeMs}`;
    const sign = signs.get(key) ?? signOf(await readFile(file));
    signs.set(key, sign);
    return [size, sign];
};

/** Lists the files of a maker's run. They never change, so the list is cached in the same folder. */
const listFolder = async (folder: string): Promise<SiteFile[]> => {
    const index = join(folder, indexFile);
    const known = await readJson<SiteFile[] | null>(index, null);
    if (known) return known;
    const paths = filesBelow(folder).map((file) => relative(folder, file).replaceAll('\\', '/'));
    const files = await Promise.all(
        paths
            .filter((path) => !path.startsWith('.'))
            .map(async (path) => {
                const [size, sign] = await signOfFile(join(folder, path));
                return { path, size, sign };
            }),
    );
    await writeFile(index, JSON.stringify(files));
    return files;
};

// The page, source maps and licences: the game's own loader never requests them.
const isOutsideList = (path: string) => /\.(html|txt)$/.test(path) || path.startsWith('maps/');

/** Replaces a file in one step, so that readers get the old or the new content, never a part. */
const replaceFile = async (file: string, write: (draft: string) => Promise<void>) => {
    await mkdir(dirname(file), { recursive: true });
    const draft = `${file}.${draftSuffix}`;
    await write(draft);
    await rename(draft, file);
};

const writeAtomically = (file: string, content: string) => replaceFile(file, (draft) => writeFile(draft, content));

/** Replaces the mark in "code.js?{{sign}}" by the file's sign, so that browsers can cache the file. */
const signPage = (text: string, files: Map<string, SiteFile>) =>
    text.replace(/([\w/.-]+)\?\{\{sign\}\}/g, (_mark, path) => `${path}?${files.get(path)?.sign}`);

/** Removes all but the latest lists of files. Pages that read the version file before this build request older ones. */
const removeOldLists = async (site: string) => {
    const lists = (await readdir(site)).filter((name) => name.endsWith('.depend')).map((name) => join(site, name));
    const times = new Map(lists.map((file) => [file, statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0]));
    lists.sort((a, b) => times.get(b)! - times.get(a)!);
    await Promise.all(lists.slice(KEPT_LISTS).map((file) => rm(file, { force: true })));
};

/** Copies changed files from the makers' folders to `site`, removes old ones, and writes the version and file list. */
export const assemble = async (folders: string[], site: string) => {
    const files = new Map<string, SiteFile & { from: string; text?: string }>();
    for (const folder of folders) {
        for (const file of await listFolder(folder)) {
            const twin = files.get(file.path);
            if (twin) throw new Error(`two makers write ${file.path}: ${twin.from} and ${folder}`);
            files.set(file.path, { ...file, from: folder });
        }
    }
    const form = hashOfRecordFormats();
    const before = new Map<string, string | undefined>();
    for (const { path, sign } of await readJson<SiteFile[]>(join(site, indexFile), [])) before.set(path, sign);
    for (const path of await readJson<string[]>(join(site, pendingFile), [])) before.set(path, undefined);
    const pages = [...files.values()].filter(({ path }) => path.endsWith('.html'));
    for (const page of pages) {
        page.text = signPage(await readFile(join(page.from, page.path), 'utf8'), files);
        page.sign = signOf(page.text);
    }
    const changed = [...files.values()].filter((file) => before.get(file.path) !== file.sign);
    const gone = [...before.keys()].filter((path) => !files.has(path));
    await writeAtomically(join(site, pendingFile), JSON.stringify([...changed.map(({ path }) => path), ...gone]));
    const copy = async (first: number) => {
        for (let i = first; i < changed.length; i += MAX_PARALLEL_COPIES) {
            const { path, from, text } = changed[i];
            await replaceFile(join(site, path), (draft) =>
                text ? writeFile(draft, text) : copyFile(join(from, path), draft),
            );
        }
    };
    await Promise.all(Array.from({ length: MAX_PARALLEL_COPIES }, (_, first) => copy(first)));
    await Promise.all(gone.map((path) => rm(join(site, path), { force: true })));

    // Sorted, because the version depends on the order and makers finish in any order.
    const list = [...files.values()].map(({ path, size, sign }) => ({ path, size, sign }));
    list.sort((a, b) => (a.path < b.path ? -1 : 1));
    const entries = list
        .filter(({ path }) => !isOutsideList(path))
        .map(({ path, size, sign }) => [path, size, sign, null]);
    const depend = JSON.stringify(entries);
    const name = `${hashOf(depend)}.depend`;
    await writeAtomically(join(site, name), depend);
    await writeAtomically(join(site, 'game.version'), JSON.stringify({ depend: name, form }));
    await writeAtomically(join(site, indexFile), JSON.stringify(list));
    await removeOldLists(site);
    await rm(join(site, pendingFile), { force: true });
    return { changed: changed.map(({ path }) => path), gone, count: files.size };
};
