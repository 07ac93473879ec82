type Comparable = { equal(other: unknown): boolean };

const isComparable = (value: unknown): value is Comparable =>
    typeof (value as Comparable | null | undefined)?.equal === 'function';

/** Values that know how to compare themselves do so. */
export const equalAttr = (a: unknown, b: unknown) => (isComparable(a) && isComparable(b) ? a.equal(b) : a === b);

/** What an attribute of a virtual node may derive from. */
export class VirtualAttr {}
