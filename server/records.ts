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
import { join } from 'node:path';

/**
 * A folder of small JSON records, one file each. A file is written whole or not at all, and nothing is kept in memory:
 * a stop at any moment loses nothing, two servers can share the folder, whoever deletes it begins anew, and a change
 * costs the same however many there are.
 */
export class RecordFolder<T extends object> {
    constructor(private readonly folder: string) {}

    read(key: string): T | undefined {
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

    write(key: string, record: T): void {
        renameSync(this.draft(key, record), this.fileOf(key));
    }

    /** False when there is a record of this key already; it stays. */
    add(key: string, record: T): boolean {
        const draft = this.draft(key, record);
        try {
            linkSync(draft, this.fileOf(key));
            return true;
        } catch (error) {
            if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
            throw error;
        } finally {
            rmSync(draft);
        }
    }

    /** The record of this key; the first question makes it. */
    readOrMake(key: string, make: () => T): T {
        const known = this.read(key);
        if (known) return known;
        this.add(key, make());
        return this.read(key)!;
    }

    private draft(key: string, record: T): string {
        const file = `${this.fileOf(key)}.${process.pid}`;
        mkdirSync(this.folder, { recursive: true });
        writeFileSync(file, JSON.stringify(record), { mode: 0o600 });
        return file;
    }

    private fileOf(key: string): string {
        if (!/^[\w-]+$/.test(key)) throw new Error(`"${key}" can't name a file`);
        return join(this.folder, `${key}.json`);
    }
}

/** Looking through a folder takes the longer the more is in it, and everybody waits meanwhile. */
const CLEAN_EVERY = 60000;

/** Names that are good once, an empty file each, until their time is over. */
export class UsedNames {
    private cleaned = Number.NEGATIVE_INFINITY;

    constructor(private readonly folder: string) {}

    /** False when the name is taken. */
    add(name: string, until: number, now: number): boolean {
        mkdirSync(this.folder, { recursive: true });
        if (now - this.cleaned >= CLEAN_EVERY) this.clean(now);
        try {
            closeSync(openSync(join(this.folder, `${until}-${name}`), 'wx'));
            return true;
        } catch (error) {
            if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
            throw error;
        }
    }

    private clean(now: number) {
        this.cleaned = now;
        for (const file of readdirSync(this.folder)) {
            if (Number.parseInt(file, 10) < now) rmSync(join(this.folder, file), { force: true });
        }
    }
}
