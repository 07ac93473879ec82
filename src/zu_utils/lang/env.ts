/**
 * Values by name. For an array with a truthy first element, `get` returns that element, converted by the second one if
 * it is a function.
 */
export class Env {
    private readonly other = new Map<string, unknown>();

    get(key: string): unknown {
        const entry = this.other.get(key);
        if (!entry) return undefined;
        const [value, make] = typeof entry === 'object' ? [(entry as unknown[])[0], (entry as unknown[])[1]] : [];
        if (!value) return entry;
        return typeof make === 'function' ? make(value) : value;
    }

    set(key: string, value: unknown) {
        if (this.other.get(key) !== undefined) console.warn(`NativeObject is exist! name:${key}`);
        this.other.set(key, value);
    }
}
