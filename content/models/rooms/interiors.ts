import { fern, roundTree } from 'content/models/campus/plants';
import { desk, officeChair, workbench } from 'content/models/furniture/office';
import { globe, openBook, penCup } from 'content/models/furniture/small';
import type { Part } from 'content/models/kit/model';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import { radians } from 'content/models/kit/vector';
import {
    bookcase,
    floorCushion,
    menuBoard,
    painting,
    pinBoard,
    rug,
    sofa,
    stackOfBooks,
    trophy,
    wallClock,
    wallShelf,
} from './decor';

/** Fixed furniture and decoration, built together with the room. Positions are relative to the room's root. */
export interface Interior {
    shape: Shape;
    pads: Part[];
}

const at = (x: number, z: number, shape: Shape, turn = 0, y = 0): Interior => ({
    shape: shape.turn(0, turn).move(x, y, z),
    pads: [],
});

/** Places a thing with its contact shadow. */
const stand = (x: number, z: number, [width, depth]: [number, number], shape: Shape, turn = 0): Interior => ({
    ...at(x, z, shape, turn),
    pads: [{ ...padBelow(width, depth, x, z), turn: [0, turn, 0] }],
});

const pot = (x: number, z: number, shape: Shape): Interior => ({
    ...at(x, z, shape),
    pads: [roundPad(0.5, 0.5, x, z)],
});

const all = (...things: Interior[]): Interior => ({
    shape: join(...things.map(({ shape }) => shape)),
    pads: things.flatMap(({ pads }) => pads),
});

/** A rug with cushions, a pinboard and a clock. `wall` is the z of the north wall's inner face. */
const classroomCorner = ([x, z]: [number, number], wall: number, boardAt: number): Interior =>
    all(
        at(x, z, rug(0.98, [P.coral, P.cream, P.mint, P.cream])),
        at(x - 0.5, z + 0.25, floorCushion(P.sun, P.sunDark)),
        at(x + 0.6, z - 0.2, floorCushion(P.sun, P.sunDark)),
        at(boardAt, wall, pinBoard(), 0, 1.3),
        at(boardAt - 6, wall, wallClock(), 0, 1.72),
    );

const [cherry, cherryLight, cherryDark] = ['#C9764A', '#E39A50', '#A85A35'];

const principal = (): Interior =>
    all(
        stand(0.9, -4, [1.4, 0.7], desk(cherry, cherryLight)),
        at(0.9, -4.9, officeChair(P.coral)),
        at(1.3, -4, stackOfBooks(), 0, 0.8),
        at(0.4, -4.1, globe(0.14), 0, 0.8),
        at(0.75, -3.85, penCup(), 0, 0.8),
        stand(-1.2, -6.6, [1.7, 0.42], bookcase(1.7, 3, cherry, cherryDark, 5)),
        stand(2.2, -6.6, [1.3, 0.42], bookcase(1.3, 3, cherry, cherryDark, 9)),
        at(-1.5, -6.6, trophy(), 0, 1.42),
        at(-1, -6.6, trophy(), 0, 1.42),
        stand(3, -0.9, [1.7, 0.7], sofa(1.7, P.coral, P.sun), -90),
        at(0.6, -2, rug(1.05, [P.coral, P.cream, P.sun])),
        pot(-1.9, -0.6, fern(true)),
        pot(2.9, -2.9, roundTree()),
        at(3.38, -3.4, painting(P.sun, '#8FD3F8', P.leaf), -90, 1.4),
    );

/** A place to calm down: cushions in a ring, and plants. */
const thinkingRoom = (): Interior =>
    all(
        at(4, -6.3, rug(1.7, ['#8FB86F', '#F6EFDD', '#B9D69A', '#F6EFDD'])),
        ...[0, 60, 120, 180, 240, 300].map((a) => {
            const [light, dark] = a % 120 ? [P.mint, P.mintDark] : [P.sun, P.sunDark];
            const [x, z] = [4 + Math.cos(radians(a)) * 1.15, -6.3 + Math.sin(radians(a)) * 1.15];
            return at(x, z, floorCushion(light, dark));
        }),
        at(4, -9.88, wallShelf(2, 4), 0, 1.35),
        pot(0.8, -9.2, fern(true)),
        pot(7.3, -3.7, fern()),
        pot(7.3, -9.3, roundTree()),
        stand(7.2, -6.5, [1.8, 0.7], sofa(1.8, '#F6C9A0', P.mint), -90),
    );

export const interiors: Record<string, () => Interior> = {
    cla01: () => classroomCorner([-4.5, -6.2], -13.89, -1),
    cla04: () => classroomCorner([-6.75, -4.2], -10.89, -3),
    fin01: () =>
        all(
            at(-5, -6.39, pinBoard(), 0, 1.35),
            pot(-0.6, -0.6, roundTree()),
            pot(-6.4, -5.9, fern()),
            at(-5, -1.9, rug(0.8, [P.mint, P.cream, P.mint])),
        ),
    can01: () => at(-8.2, -27.89, menuBoard(), 0, 1.45),
    hea01: principal,
    gua01: () =>
        all(
            stand(-2.1, -2.9, [1.4, 0.7], desk(P.wood, P.deskTop)),
            at(-2.1, -3.7, officeChair(P.mint)),
            at(-2.2, -2.85, openBook(P.cobalt), 0, 0.8),
            pot(-0.55, -3.9, roundTree()),
            at(-0.12, -0.55, wallClock(), -90, 1.6),
            at(-1.9, -1.2, rug(0.55, [P.cobalt, P.cream])),
        ),
    aff01: thinkingRoom,
    ele01: () =>
        all(
            stand(-3.1, -10.4, [2.2, 0.6], workbench(2.2, 3)),
            stand(-0.55, -7, [1.8, 0.6], workbench(1.8, 5), -90),
            at(-0.12, -9.8, wallShelf(1.6, 7), -90, 1.4),
            at(-5.9, -5.9, stackOfBooks()),
        ),
    lib01: () =>
        all(
            pot(-10.9, -5.1, fern(true)),
            pot(-1.5, -5.1, roundTree()),
            at(-3.6, -6.6, rug(1, [P.sky, P.cream, P.sky])),
            // A reading corner on the floor.
            at(-10.1, -7.3, rug(0.95, [P.coral, P.cream, P.sun])),
            at(-10.45, -7.7, floorCushion(P.mint, P.mintDark)),
            at(-9.8, -6.9, floorCushion(P.sky, P.cobalt)),
            at(-10, -7.35, openBook(P.coral), 50, 0.03),
            at(-9, -13.38, painting(P.coral, '#8FD3F8', P.leaf), 0, 1.62),
            at(-6.2, -13.38, wallClock(), 0, 1.68),
            at(-3.4, -13.38, painting(P.sun, '#C9B6F5', P.mint), 0, 1.62),
            at(-1.12, -11.4, wallShelf(2, 9), -90, 1.3),
        ),
    off01: () =>
        all(at(-4, -12.89, pinBoard(), 0, 1.35), at(-2.4, -12.89, wallClock(), 0, 1.65), pot(-9.4, -3.6, fern())),
    gam01: () =>
        all(
            at(-6.4, -9.39, painting(P.pink, '#6B5BD6', P.pink), 0, 1.45),
            pot(-0.6, -1.1, fern()),
            stand(-8.4, -1.3, [1.8, 0.7], sofa(1.8, P.pink, P.sun)),
        ),
};
