import type { PersonModel } from './person';
import { hired } from './portrayed';
import { staff } from './staff';
import { students } from './students';

/** All people in the game, by the name of their model. */
export const people: Record<string, () => PersonModel> = { ...students, ...staff, ...hired };
