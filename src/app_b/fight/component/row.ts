/** Object that is described by a table row. `get` prefers a property of the object to that of the row. */
export class FromRow<R extends { id: number }> {
    readonly id: number;

    constructor(readonly model: R) {
        this.id = model.id;
    }

    get<K extends keyof R>(key: K): R[K] {
        return (Object.hasOwn(this, key) ? (this as unknown as R) : this.model)[key];
    }
}
