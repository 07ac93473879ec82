import { never } from '../silent';

export const scan = never;
