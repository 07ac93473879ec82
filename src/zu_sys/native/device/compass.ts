import { nothing } from '../silent';

export const register = nothing;
export const unregister = nothing;
