import { randomUUID } from 'node:crypto';
import {
    closeSync,
    existsSync,
    linkSync,
    mkdirSync,
    openSync,
    readdirSync,
    readFileSync,
    renameSync,
    rmSync,
    writeFileSync,
} from 'node:fs';
import { mkdir, open, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { rename } from '../tools/rename';

/**
 * Writes the entries of a folder to disk: a new file could lose its name in a power cut. Node.js can't do this on
 * Windows.
 */
const syncFolder = async (folder: string) => {
    if (process.platform === 'win32') return;
    const handle = await open(folder);
    await handle.sync().finally(() => handle.close());
};

/**
 * A folder of small JSON records, one file each. Files are replaced atomically, and only unsaved changes are kept in
 * memory. So no power cut loses what was `saved`, servers can share a folder, it can be deleted at any time, and
 * writing takes equally long however many records there are.
 */
export class RecordFolder<T extends object> {
    private readonly unsaved = new Map<string, T>();
    private currentFlush?: Promise<void>;
    private nextFlush?: Promise<void>;

    constructor(private readonly folder: string) {}

    read(key: string): T | undefined {
        const written = this.unsaved.get(key);
        if (written) return written;
        const file = this.fileOf(key);
        if (!existsSync(file)) return undefined;
        const text = readFileSync(file, 'utf8');
        try {
            return JSON.parse(text);
        } catch (error) {
            const aside = `${file}.damaged-${Date.now()}`;
            renameSync(file, aside);
            console.warn(`${file} could not be read and was set aside as ${aside}: ${(error as Error).message}`);
            return undefined;
        }
    }

    /**
     * Changes a record. `read` returns the new one immediately. Versions that are quickly replaced may never be written
     * to disk.
     */
    write(key: string, record: T): void {
        this.unsaved.set(key, record);
        if (this.nextFlush) return;
        this.nextFlush = this.flush(this.currentFlush);
        // Avoids an unhandled rejection: `saved` reports the error.
        this.nextFlush.catch(() => {});
    }

    /**
     * Resolves once the latest changes are on disk, and rejects if they couldn't be written. Must be called right after
     * a change: a later call may not report its error.
     */
    async saved(): Promise<void> {
        await (this.nextFlush ?? this.currentFlush);
    }

    /** Returns false if the key already has a record, which stays unchanged. */
    add(key: string, record: T): boolean {
        // `read` also moves a damaged record aside, which makes its key available again.
        if (this.read(key)) return false;
        mkdirSync(this.folder, { recursive: true });
        const draft = this.draftOf(key);
        try {
            writeFileSync(draft, JSON.stringify(record), { mode: 0o600 });
            linkSync(draft, this.fileOf(key));
        } catch (error) {
            if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
            throw error;
        } finally {
            rmSync(draft, { force: true });
        }
        this.write(key, record);
        return true;
    }

    /** Returns the record of this key, and creates it on first use. */
    readOrMake(key: string, make: () => T): T {
        const known = this.read(key);
        if (known) return known;
        this.add(key, make());
        return this.read(key)!;
    }

    private async flush(earlier?: Promise<void>): Promise<void> {
        await earlier?.catch(() => {});
        this.currentFlush = this.nextFlush;
        this.nextFlush = undefined;
        const records = [...this.unsaved];
        try {
            await mkdir(this.folder, { recursive: true });
            const attempts = records.map(([key, record]) => this.replace(key, record));
            await Promise.allSettled(attempts);
            await Promise.all(attempts);
            await syncFolder(this.folder);
        } finally {
            for (const [key, record] of records) if (this.unsaved.get(key) === record) this.unsaved.delete(key);
            this.currentFlush = undefined;
        }
    }

    private async replace(key: string, record: T): Promise<void> {
        const draft = this.draftOf(key);
        try {
            await writeFile(draft, JSON.stringify(record), { mode: 0o600, flush: true });
            await rename(draft, this.fileOf(key));
        } catch (error) {
            await rm(draft, { force: true });
            throw error;
        }
    }

    /** Returns a random name for a temporary file: servers in containers can have the same process id. */
    private draftOf(key: string): string {
        return `${this.fileOf(key)}.${randomUUID()}`;
    }

    private fileOf(key: string): string {
        if (!/^[\w-]+$/.test(key)) throw new Error(`"${key}" can't name a file`);
        return join(this.folder, `${key}.json`);
    }
}

/** Minimum time between two searches for expired names. Listing a large folder is slow, and blocks all players. */
const CLEANUP_INTERVAL_MS = 60000;

/** Names that can be used once, stored as empty files until they expire. */
export class UsedNames {
    private lastCleanup = Number.NEGATIVE_INFINITY;

    constructor(private readonly folder: string) {}

    /** Returns false if the name was already added with the same `until`. */
    add(name: string, until: number, now: number): boolean {
        mkdirSync(this.folder, { recursive: true });
        if (now - this.lastCleanup >= CLEANUP_INTERVAL_MS) this.removeExpired(now);
        try {
            closeSync(openSync(join(this.folder, `${until}-${name}`), 'wx'));
            return true;
        } catch (error) {
            if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
            throw error;
        }
    }

    private removeExpired(now: number) {
        this.lastCleanup = now;
        for (const file of readdirSync(this.folder)) {
            if (Number.parseInt(file, 10) < now) rmSync(join(this.folder, file), { force: true });
        }
    }
}
