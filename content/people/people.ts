import type { PersonModel } from './person';
import { hired } from './portrayed';
import { pupils } from './pupils';
import { staff } from './staff';

/** Everybody whom the game can show, by the name of the model. */
export const people: Record<string, () => PersonModel> = { ...pupils, ...staff, ...hired };
