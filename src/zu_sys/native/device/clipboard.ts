import { never } from '../silent';

export const get = never;
export const set = never;
