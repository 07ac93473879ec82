import { never, nothing } from '../silent';

export { NetWrokType } from '../util/enum';

export const getType = never;
export const onStatusChange = nothing;
export const offStatusChange = nothing;
