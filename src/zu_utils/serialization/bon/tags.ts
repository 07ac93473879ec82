// Encoded values begin with a tag: the type and, if it fits, the value itself or its length.
export const NIL = 0;
export const FALSE = 1;
export const TRUE = 2;
export const ZERO = 3;
export const ONE = 4;
export const F32 = 6;
export const F64 = 7;
export const NEGATIVE = 9;
export const INTEGER = 15;
export const SMALL_INTEGER_END = 35;
export const POSITIVE = 36;
export const U64 = 40;
export const U128 = 41;
export const TEXT = 42;
export const BINARY = 111;
export const CONTAINER = 180;
export const INVALID = 249;
/**
 * Maximum length that the tag of a text, binary or container can contain. Each type also has four tags that are
 * followed by the length.
 */
export const SHORT = 64;

// Types of containers that aren't records.
export const OBJECT_TYPE = 1;
export const ARRAY_TYPE = 2;
export const MAP_TYPE = 3;

export const U16_RANGE = 2 ** 16;
export const U32_RANGE = 2 ** 32;
export const U48_RANGE = 2 ** 48;
export const SAFE_RANGE = 2 ** 53;
