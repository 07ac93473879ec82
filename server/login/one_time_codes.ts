import { randomBytes } from 'node:crypto';

const MAX_CODES = 10000;

/** Codes that stand for something: each is good once, for a while. */
export class OneTimeCodes<T> {
    private readonly entries = new Map<string, { value: T; until: number }>();

    constructor(
        private readonly lifetime: number,
        private readonly now: () => number,
    ) {}

    issue(value: T): string {
        const code = randomBytes(16).toString('hex');
        this.keep(code, value);
        return code;
    }

    /** Under a name of the caller's own; a later value takes the place of an earlier one. */
    keep(code: string, value: T): void {
        if (this.entries.size >= MAX_CODES) this.removeExpired();
        this.entries.set(code, { value, until: this.now() + this.lifetime });
    }

    peek(code: string): T | undefined {
        const entry = this.entries.get(code);
        return entry && entry.until >= this.now() ? entry.value : undefined;
    }

    consume(code: string): T | undefined {
        const value = this.peek(code);
        this.entries.delete(code);
        return value;
    }

    private removeExpired(): void {
        for (const [code, { until }] of this.entries) if (until < this.now()) this.entries.delete(code);
        if (this.entries.size >= MAX_CODES) this.entries.clear();
    }
}
