import { nothing } from '../silent';

export const register = nothing;
