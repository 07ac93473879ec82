import { areas, meetings, waitingPlaces } from 'content/campus/points';
import { inWorld, rooms } from 'content/rooms/all';
import type { Spot } from 'content/rooms/form';
import { makeWalkable } from './walkable';

type Attributes = [keys: string[], values: string[]];
type Cell<Keys> = [terrainId: number, x: number, z: number, attributes: Keys, indexX: number, indexZ: number, type: 1];

/** Where index 0, 0 of the grid lies in the world. */
const origin: Spot = [-35, -62];
const bounds = { minX: 0, maxX: 99, minZ: 29, maxZ: 99 };
const columns = bounds.maxX - bounds.minX + 1;
const rows = bounds.maxZ - bounds.minZ + 1;
const walkableByte = 16;

/** Offsets of a cell's four points from its middle, to the east and to the south. */
const corners = [
    [0.5, 0.5],
    [0, 0.5],
    [0.5, 0],
    [0, 0],
];

export function terrainIdAt([x, z]: Spot): number {
    const [localX, localZ] = [x - origin[0], z - origin[1]];
    const [indexX, indexZ] = [Math.floor(localX), Math.floor(localZ)];
    const slot = (localX > indexX ? 1 : 0) + (localZ > indexZ ? 2 : 0);
    return 4 * ((indexZ - bounds.minZ) * columns + indexX) + slot;
}

/**
 * Returns the attributes of the places that the rules search for, by terrain id. Waiting places are numbered from the
 * head of the queue; the two places of a meeting have the same `pair`.
 */
function markedPlaces(): Map<number, Attributes> {
    const strolls = rooms.flatMap(({ name, root, plan }) =>
        plan.stroll ? [[`school01$${name}_random`, plan.stroll.map((at) => inWorld(at, root))] as const] : [],
    );
    const marks: [number, Attributes][] = [
        ...[...Object.entries(areas), ...strolls].flatMap(([typeId, places]) =>
            places.map((at): [number, Attributes] => [terrainIdAt(at), [['typeId'], [typeId]]]),
        ),
        ...Object.entries(waitingPlaces).flatMap(([typeId, places]) =>
            places.map((at, sid): [number, Attributes] => [
                terrainIdAt(at),
                [
                    ['typeId', 'sid'],
                    [typeId, String(sid)],
                ],
            ]),
        ),
        ...Object.entries(meetings).flatMap(([event, pairs]) =>
            pairs.flatMap((places, pair) =>
                places.map((at): [number, Attributes] => [
                    terrainIdAt(at),
                    [
                        ['event', 'pair'],
                        [event, String(pair)],
                    ],
                ]),
            ),
        ),
    ];
    return new Map(marks);
}

/** The movement grid as stored in its file: cells refer to their attributes by index in `cellKeys`. */
export function makeGridFile() {
    const canStand = makeWalkable();
    const marks = markedPlaces();
    const cellKeys: Attributes[] = [[[], []]];
    const terrainData = new Array<number>(4 * columns * rows).fill(0);
    const cells: Cell<number>[] = [];
    for (let indexZ = bounds.minZ; indexZ <= bounds.maxZ; indexZ++) {
        for (let indexX = bounds.minX; indexX <= bounds.maxX; indexX++) {
            // The middle comes last: the grid looks up cells by their index, and the last one with an index replaces
            // the others.
            for (const [east, south] of corners) {
                const at: Spot = [indexX + origin[0] + east!, indexZ + origin[1] + south!];
                if (!canStand(at)) continue;
                const id = terrainIdAt(at);
                const mark = marks.get(id);
                terrainData[id] = walkableByte;
                cells.push([id, at[0], at[1], mark ? cellKeys.push(mark) - 1 : 0, indexX, indexZ, 1]);
            }
        }
    }
    return {
        isHex: false,
        isRotate: true,
        cellSize: 1,
        name: 'moveGrid',
        enableEdge: true,
        cellEdge: 0.2,
        ...bounds,
        terrainData,
        position: [origin[0], 0, origin[1]] as [number, number, number],
        cells,
        cellKeys,
    };
}

/** The movement grid as `HexUtil` takes it: each cell contains its own attributes. */
export function makeGridDescription(file = makeGridFile()) {
    const { cellKeys, cells, ...grid } = file;
    return {
        ...grid,
        cells: cells.map(([id, x, z, key, ...rest]): Cell<Attributes> => [id, x, z, cellKeys[key]!, ...rest]),
    };
}
