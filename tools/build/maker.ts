import { createHash, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { link, mkdir, readFile, rename, utimes, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { parentPort } from 'node:worker_threads';

/**
 * One producer of game files: tables, models, pictures, screens, code.
 * It runs again only when its own code, what that imports, or a file that it reads has changed.
 */
export interface Maker {
    name: string;
    /** The module that exports `make(job)`. Whatever it imports counts as its source by itself. */
    module: string;
    /** Files and folders that `make` reads from disk, counted from the repository's root. */
    reads?: string[];
    /** Files among them that change nothing here. */
    ignores?: RegExp;
    /** Earlier makers whose files this one reads through `job.made(name)`. */
    after?: string[];
    /** Stays in memory between two builds, with its module's variables, so that the next one is quick. */
    warm?: boolean;
    /** After an edit the game is shown without waiting for this one; its files follow. */
    slow?: boolean;
    /** So many threads stay in memory to sketch what a slow maker has to make: the game shows that meanwhile. */
    sketchers?: number;
    /** Makes something of its own for pages that follow edits. */
    live?: boolean;
}

export interface JobData {
    name: string;
    out: string;
    /** Where the files will lie when all are there. */
    place?: string;
    made: Record<string, string>;
    cache: string;
    /** The files of the maker's code: the hash of each, and those that it imports. */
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

/** No other build puts it behind the names of its drafts. Those in containers can have the same process id. */
export const ownMark = randomBytes(6).toString('hex');

type MakePiece = () => Promise<string | Uint8Array> | string | Uint8Array;

let pieces = 0;

/** What this maker wrote last, and where it lies: most files stay the same from one edit to the next. */
const written = new Map<string, { content: string | Uint8Array; file: string }>();

/** What a maker gets to work with. */
export class Job {
    /** The folder for this maker's files. The game loads each by its path below it. */
    readonly out: string;
    /** Whether pages follow each edit, and need what that takes. */
    readonly isLive: boolean;
    /** Whether somebody waits to see an edit, and the finished files follow. */
    readonly isSketch: boolean;

    constructor(private readonly data: JobData) {
        this.out = data.out;
        this.isLive = data.isLive === true;
        this.isSketch = data.isSketch === true;
    }

    /** Where several threads do the job: the things that are this one's. */
    shareOf<T>(things: T[]) {
        const [index, count] = this.data.share ?? [0, 1];
        return things.filter((_thing, i) => i % count === index);
    }

    /** The folder with the files of an earlier maker named in `after`. */
    made(name: string) {
        const folder = this.data.made[name];
        if (!folder) throw new Error(`"${this.data.name}" reads the files of "${name}" without naming it in "after"`);
        return folder;
    }

    /** Changes with a file of the maker's code, and with all that it imports. */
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
        if (!(await this.repeat(path, content, file))) await writeFile(file, content);
    }

    /** Lets the file of the last run stand here as well, if it is the same and still there. */
    private async repeat(path: string, content: string | Uint8Array, file: string) {
        const last = written.get(path);
        if (this.data.place) written.set(path, { content, file: join(this.data.place, path) });
        if (last?.content !== content) return false;
        return link(last.file, file).then(
            () => true,
            () => false,
        );
    }

    /** Tells whoever builds that something is wrong with the sources, though the work goes on. */
    warn(message: string) {
        parentPort?.postMessage({ warning: message });
    }

    /**
     * For slow single pieces (a picture, a model): what `make` gives is kept for as long as `key` stays the same. In a
     * sketch, `sketch` stands in for a piece that hasn't been made yet.
     */
    async cached(key: string, make: MakePiece, sketch?: MakePiece): Promise<Buffer> {
        const file = join(this.data.cache, `${this.data.name}-${hashOf(key)}`);
        if (existsSync(file)) {
            // What is still in use stays when old pieces are forgotten.
            await utimes(file, new Date(), new Date());
            return readFile(file);
        }
        if (sketch && this.isSketch) return Buffer.from((await sketch()) as Uint8Array);
        const content = Buffer.from((await make()) as Uint8Array);
        await mkdir(this.data.cache, { recursive: true });
        const draft = `${file}.${ownMark}.${pieces++}`;
        await writeFile(draft, content);
        await rename(draft, file);
        return content;
    }
}
