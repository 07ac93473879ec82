import { showOf } from 'engine/crowd/body';

/** Variants, of which each pose shows one. The first one is the default. */
export const EYES = { own: showOf(1, 0), shut: showOf(1, 1), glad: showOf(1, 2), cross: showOf(1, 3) };
export const MOUTH = { own: showOf(2, 0), wide: showOf(2, 1), sad: showOf(2, 2), round: showOf(2, 3) };
export const HAND = {
    empty: showOf(3, 0),
    spoon: showOf(3, 1),
    pencil: showOf(3, 2),
    cup: showOf(3, 3),
    ladle: showOf(3, 4),
};
/** `bare` hides a student's bag, or what an adult carries, for example while sitting. */
export const BACK = { bag: showOf(4, 0), bare: showOf(4, 1) };
