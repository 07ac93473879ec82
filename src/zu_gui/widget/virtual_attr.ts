type Comparable = { equal(other: unknown): boolean };

const isComparable = (value: unknown): value is Comparable =>
    typeof (value as Comparable | null | undefined)?.equal === 'function';

/** Whether two attribute values are equal, by their own `equal` method if both have one. */
export const equalAttr = (a: unknown, b: unknown) => (isComparable(a) && isComparable(b) ? a.equal(b) : a === b);

/** Optional base class for attributes of virtual nodes. */
export class VirtualAttr {}
