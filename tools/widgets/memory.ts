import { type Problem, Problems } from './problems';

interface Entry {
    depends: readonly unknown[];
    value: unknown;
    problems: Problem[];
}

/** Caches results between builds, with the problems that were found in them. */
export class Memory {
    private readonly entries = new Map<string, Entry>();

    /** Returns the result of `work`, which runs again only if one of the values in `depends` has changed. */
    get<T>(name: string, depends: readonly unknown[], problems: Problems, work: (found: Problems) => T): T {
        let entry = this.entries.get(name);
        if (entry?.depends.length !== depends.length || !depends.every((one, i) => one === entry?.depends[i])) {
            const found = new Problems();
            entry = { depends, value: work(found), problems: found.list };
            this.entries.set(name, entry);
        }
        problems.list.push(...entry.problems);
        return entry.value as T;
    }
}
