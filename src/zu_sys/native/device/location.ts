import { never, nothing } from '../silent';

export const get = never;
export const register = nothing;
export const unregister = nothing;
