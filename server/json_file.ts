import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** A small file of JSON, read once and written whole, so that a stop in the middle leaves the old one. */
export class JsonFile<T extends object> {
    readonly data: T;

    constructor(
        private readonly path: string,
        fresh: T,
    ) {
        this.data = { ...fresh, ...this.read() };
    }

    save(): void {
        mkdirSync(dirname(this.path), { recursive: true });
        const next = `${this.path}.next`;
        writeFileSync(next, JSON.stringify(this.data), { mode: 0o600 });
        renameSync(next, this.path);
    }

    private read(): Partial<T> {
        if (!existsSync(this.path)) return {};
        try {
            return JSON.parse(readFileSync(this.path, 'utf8'));
        } catch (error) {
            const aside = `${this.path}.damaged-${Date.now()}`;
            renameSync(this.path, aside);
            console.warn(`${this.path} could not be read and was set aside as ${aside}: ${(error as Error).message}`);
            return {};
        }
    }
}
