import { never, nothing } from '../silent';

export const NetWrokType = { wifi: 0, '2g': 1, '3g': 2, '4g': 3, '5g': 4, unknown: 5, none: 6 } as const;

export const getType = never;
export const onStatusChange = nothing;
export const offStatusChange = nothing;
