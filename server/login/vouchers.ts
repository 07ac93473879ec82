import { randomBytes } from 'node:crypto';

const MOST = 10000;

/** Codes that stand for something: each is good once, for a while. */
export class Vouchers<T> {
    private readonly given = new Map<string, { value: T; until: number }>();

    constructor(
        private readonly lifetime: number,
        private readonly now: () => number,
    ) {}

    give(value: T): string {
        const code = randomBytes(16).toString('hex');
        this.keep(code, value);
        return code;
    }

    /** Under a name of the caller's own; a later value takes the place of an earlier one. */
    keep(code: string, value: T): void {
        if (this.given.size >= MOST) this.forgetOld();
        this.given.set(code, { value, until: this.now() + this.lifetime });
    }

    see(code: string): T | undefined {
        const entry = this.given.get(code);
        return entry && entry.until >= this.now() ? entry.value : undefined;
    }

    take(code: string): T | undefined {
        const value = this.see(code);
        this.given.delete(code);
        return value;
    }

    private forgetOld(): void {
        for (const [code, { until }] of this.given) if (until < this.now()) this.given.delete(code);
        if (this.given.size >= MOST) this.given.clear();
    }
}
