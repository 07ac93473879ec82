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
import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** A new name lasts when its folder is on the disk as well. Windows sees to that by itself. */
const syncFolder = async (folder: string) => {
    if (process.platform === 'win32') return;
    const handle = await open(folder);
    await handle.sync().finally(() => handle.close());
};

/**
 * A folder of small JSON records, one file each. A file is written whole or not at all, and nothing is kept in memory
 * but what is on its way to the disk: a power cut takes nothing that was `saved`, two servers can share the folder,
 * whoever deletes it begins anew, and a change costs the same however many there are.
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

    /** Everybody here reads it at once. Of many changes that come together the disk gets the last. */
    write(key: string, record: T): void {
        this.unsaved.set(key, record);
        if (this.nextFlush) return;
        this.nextFlush = this.flush(this.currentFlush);
        // Whoever waits until all is saved hears of it.
        this.nextFlush.catch(() => {});
    }

    /** Resolves when the disk has all that was written until now, and fails when it couldn't take it. */
    async saved(): Promise<void> {
        await (this.nextFlush ?? this.currentFlush);
    }

    /** False when there is a record of this key already; it stays. */
    add(key: string, record: T): boolean {
        // One that was cut off is set aside here, and leaves its name to others.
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

    /** The record of this key; the first question makes it. */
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

    /** Servers in containers can have the same process id. */
    private draftOf(key: string): string {
        return `${this.fileOf(key)}.${randomUUID()}`;
    }

    private fileOf(key: string): string {
        if (!/^[\w-]+$/.test(key)) throw new Error(`"${key}" can't name a file`);
        return join(this.folder, `${key}.json`);
    }
}

/** Looking through a folder takes the longer the more is in it, and everybody waits meanwhile. */
const CLEANUP_INTERVAL_MS = 60000;

/** Names that are good once, an empty file each, until their time is over. */
export class UsedNames {
    private lastCleanup = Number.NEGATIVE_INFINITY;

    constructor(private readonly folder: string) {}

    /** False when the name is taken. */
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
