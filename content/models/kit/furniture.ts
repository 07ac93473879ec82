import { furnitureShade, type Model, type Part } from './model';
import { Lit, type Shape } from './shape';

export type Level = 1 | 2 | 3;
export type Models = Record<string, () => Model>;

/** Lets the room's lamps light a shape at night. */
export function indoors(shape: Shape): Shape {
    shape.lits = shape.lits.map((lit) => (lit === Lit.outdoors ? Lit.indoors : lit));
    return shape;
}

/** Creates a piece of furniture. `shape` is lit by the room's lamps at night, and must not move. */
export const furniture = (shape: Shape, ...others: Part[]): Model => ({
    parts: [{ name: 'body', shape: indoors(shape), shading: furnitureShade, still: true }, ...others],
});

/** The three looks of a facility: `name`, `name_2`, `name_3`. */
export const levels = (name: string, make: (level: Level) => Model): Models => ({
    [name]: () => make(1),
    [`${name}_2`]: () => make(2),
    [`${name}_3`]: () => make(3),
});
