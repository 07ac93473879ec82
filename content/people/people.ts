import type { PersonModel } from './person';
import { hired } from './portrayed';
import { staff } from './staff';
import { students } from './students';

/** Everybody whom the game can show, by the name of the model. */
export const people: Record<string, () => PersonModel> = { ...students, ...staff, ...hired };
