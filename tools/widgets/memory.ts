import { type Problem, Problems } from './problems';

interface Entry {
    depends: readonly unknown[];
    value: unknown;
    problems: Problem[];
}

/** Keeps results from one build to the next, with the mistakes that were found on the way. */
export class Memory {
    private readonly entries = new Map<string, Entry>();

    /** What `work` gives; it runs again only when one of the things that it depends on is another than last time. */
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
