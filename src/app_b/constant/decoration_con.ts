/** Matches the names of the teachers' tables. Each classroom has exactly one. */
export const CLASS_REGULAR = /\w\$cla\d\d\$cla\d\d_table/;

/** Property of a node to look up: position, rotation or scaling. */
export const SPACE_INFO = { p: 1, r: 2, s: 3 } as const;

export const CURRENCY_TYPE = { gold: 1 } as const;

export const BeforeCondType = { gold: 1, room: 2 } as const;

export const UnlockConditionType = { gold: 1 } as const;

export const FACILITIES_ATTRIBUTE_TYPE = { income: 1, mood: 2, time: 3 } as const;
