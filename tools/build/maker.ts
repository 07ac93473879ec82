import { createHash, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { link, mkdir, readFile, utimes, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { parentPort } from 'node:worker_threads';
import { rename } from '../rename';

/**
 * One producer of game files: tables, models, pictures, screens, code.
 * Its output is reused until one of its source files or a file that it reads changes.
 */
export interface Maker {
    name: string;
    /** Path of the module that exports `make(job)`. Its imports needn't be listed in `reads`. */
    module: string;
    /** Files and folders that `make` reads from disk, relative to the repository's root. */
    reads?: string[];
    /** Files below `reads` whose changes don't matter. */
    ignores?: RegExp;
    /** Earlier makers whose files this one reads through `job.made(name)`. */
    after?: string[];
    /** Whether its thread keeps running between builds, with the module's variables as a cache. */
    warm?: boolean;
    /**
     * Whether the game is updated after an edit without waiting for this maker. The maker's files follow in a later
     * update.
     */
    slow?: boolean;
    /** Number of threads that make sketches: rough files that the game shows until a slow maker is done. */
    sketchers?: number;
    /** Whether `make` writes different files for pages that are updated after edits (`job.isLive`). */
    live?: boolean;
}

export interface JobData {
    name: string;
    out: string;
    /** Final path of `out`, which is renamed once it is complete. */
    finalPath?: string;
    made: Record<string, string>;
    cache: string;
    /** Hash and imports of each source file of the maker, by path. */
    modules?: Record<string, { hash: string; imports: string[] }>;
    isLive?: boolean;
    isSketch?: boolean;
    share?: [index: number, count: number];
}

export const hashOf = (...parts: (string | Uint8Array)[]) => {
    const hash = createHash('sha256');
    for (const part of parts) hash.update(part).update('\0');
    return hash.digest('hex').slice(0, 24);
};

/** Random suffix for temporary files. A process id isn't unique: builds in two containers can have the same one. */
export const draftSuffix = randomBytes(6).toString('hex');

type MakePiece = () => Promise<string | Uint8Array> | string | Uint8Array;

let pieces = 0;

/** Last content of each path, and the file with it. Unchanged content is linked instead of written again. */
const written = new Map<string, { content: string | Uint8Array; file: string }>();

/** Argument of `make`: the maker's folders, options and cache. */
export class Job {
    /** The folder for this maker's files. A file's path below this folder is also its path in the built game. */
    readonly out: string;
    /** Whether to write files for pages that are updated after edits. Always false for makers without `live`. */
    readonly isLive: boolean;
    /** Whether rough files suffice, since the finished ones replace them soon. */
    readonly isSketch: boolean;

    constructor(private readonly data: JobData) {
        this.out = data.out;
        this.isLive = data.isLive === true;
        this.isSketch = data.isSketch === true;
    }

    /** Returns this thread's part of `things` if several threads share the job, and otherwise all of them. */
    shareOf<T>(things: T[]) {
        const [index, count] = this.data.share ?? [0, 1];
        return things.filter((_thing, i) => i % count === index);
    }

    /** Returns the folder with the files of an earlier maker named in `after`. */
    made(name: string) {
        const folder = this.data.made[name];
        if (!folder) throw new Error(`"${this.data.name}" reads the files of "${name}" without naming it in "after"`);
        return folder;
    }

    /** Returns a hash of one of the maker's source files and everything that it imports, except packages. */
    hashOfModule(file: string) {
        const { name, modules = {} } = this.data;
        if (!modules[file]) throw new Error(`${file} is no part of "${name}"`);
        const files = new Set([file]);
        for (const one of files) for (const imported of modules[one].imports) files.add(imported);
        return hashOf(...[...files].map((one) => modules[one].hash));
    }

    async write(path: string, content: string | Uint8Array) {
        const file = join(this.out, path);
        await mkdir(dirname(file), { recursive: true });
        if (!(await this.linkUnchanged(path, content, file))) await writeFile(file, content);
    }

    /** Links `file` to the last run's file if the content is the same. Returns whether this was done. */
    private async linkUnchanged(path: string, content: string | Uint8Array, file: string) {
        const last = written.get(path);
        if (this.data.finalPath) written.set(path, { content, file: join(this.data.finalPath, path) });
        if (!last || !isDeepStrictEqual(last.content, content)) return false;
        return link(last.file, file).then(
            () => true,
            () => false,
        );
    }

    /** Reports a problem in the sources that doesn't stop the build. */
    warn(message: string) {
        parentPort?.postMessage({ warning: message });
    }

    /**
     * Returns the result of `make` from the cache if it was called with the same `key` before. For slow single pieces,
     * such as a picture or a model. In a sketch, `sketch` replaces `make` and its result isn't cached.
     */
    async cached(key: string, make: MakePiece, sketch?: MakePiece): Promise<Buffer> {
        const file = join(this.data.cache, `${this.data.name}-${hashOf(key)}`);
        if (existsSync(file)) {
            // Marks the piece as used: `removeOldPieces` checks the modification time.
            await utimes(file, new Date(), new Date());
            return readFile(file);
        }
        if (sketch && this.isSketch) return Buffer.from((await sketch()) as Uint8Array);
        const content = Buffer.from((await make()) as Uint8Array);
        await mkdir(this.data.cache, { recursive: true });
        const draft = `${file}.${draftSuffix}.${pieces++}`;
        await writeFile(draft, content);
        await rename(draft, file);
        return content;
    }
}
