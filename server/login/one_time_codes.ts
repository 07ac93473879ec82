import { randomBytes } from 'node:crypto';

const MAX_CODES = 10000;

/** Values by code. Each code is valid once, for a limited time. */
export class OneTimeCodes<T> {
    private readonly entries = new Map<string, { value: T; until: number }>();

    constructor(
        private readonly lifetimeMs: number,
        private readonly now: () => number,
    ) {}

    issue(value: T): string {
        const code = randomBytes(16).toString('hex');
        this.keep(code, value);
        return code;
    }

    /** Stores a value under a code that the caller has chosen. Replaces an earlier value of this code. */
    keep(code: string, value: T): void {
        if (this.entries.size >= MAX_CODES) this.removeExpired();
        this.entries.set(code, { value, until: this.now() + this.lifetimeMs });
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
