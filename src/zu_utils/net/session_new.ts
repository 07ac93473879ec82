/** Session values of a user. */
export class Session {
    constructor(
        private readonly id: string,
        private readonly map: Map<string, string>,
    ) {}

    set(key: string, value: string): void {
        this.map.set(key, value);
    }

    /**
     * An empty stored value counts as missing because of `||`: with a fallback of 'x', the result
     * is 'x'.
     */
    get(key: string, fallback?: string): string | undefined {
        return this.map.get(key) || fallback;
    }

    getId(): string {
        return this.id;
    }
}
