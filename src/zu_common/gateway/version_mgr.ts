/*
 * Keeps counters in memory, first by kind and then by table, and saves them at intervals if it has
 * a write key. The mirror compares both kinds: fewer pushes than local changes means that
 * confirmations are still due. The timer runs until `stopTimer` is called.
 */
import { write } from 'zu_common/store/local_store';
import { CDB_VERSION, DB_VERSION } from './constant';

const WRITE_INTERVAL_MS = 30000;

/** Counts the local changes and the pushes from the server for each table. */
export class VersionMgr {
    readonly versionMap = new Map<string, Map<string, number>>();
    private readonly writeTimer?: ReturnType<typeof setInterval>;

    constructor(readonly writeKey?: string) {
        if (writeKey) this.writeTimer = setInterval(() => this.localWrite(), WRITE_INTERVAL_MS);
    }

    read(kind: string): Map<string, number> | undefined {
        return this.versionMap.get(kind);
    }

    write(kind: string, counts: Map<string, number>): void {
        this.versionMap.set(kind, counts);
    }

    localWrite(): Promise<void> {
        // Maps are turned into arrays of pairs, since `JSON.stringify` writes a map as `{}`.
        const kinds = [...this.versionMap].map(([kind, counts]) => [kind, [...counts]]);
        return write(this.writeKey!, JSON.stringify(kinds));
    }

    stopTimer(): void {
        clearInterval(this.writeTimer);
    }

    initDBVersion(table: string): void {
        this.writeVersion(table, DB_VERSION);
        this.writeVersion(table, CDB_VERSION);
    }

    /** Sets a counter to `start`, unless it is already above 0. */
    writeVersion(table: string, kind: string, start = 0): void {
        const counts = this.countsOf(kind);
        if (!counts.get(table)) counts.set(table, start);
    }

    /**
     * A table without a counter counts as 0, so its first upgrade gives 1.
     */
    getTabVersion(table: string, kind: string): number {
        return this.versionMap.get(kind)?.get(table) ?? 0;
    }

    /**
     * Takes the kind first, unlike `getTabVersion` and `writeVersion`. Both are strings, so the
     * compiler doesn't notice a swap.
     */
    upgradeVersion(kind: string, table: string): void {
        this.countsOf(kind).set(table, this.getTabVersion(table, kind) + 1);
    }

    private countsOf(kind: string): Map<string, number> {
        let counts = this.versionMap.get(kind);
        if (!counts) {
            counts = new Map();
            this.versionMap.set(kind, counts);
        }
        return counts;
    }
}
