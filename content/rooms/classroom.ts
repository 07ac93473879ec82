import { numbered, type Piece, piece, type Spot } from './form';

/** Eight desks in two rows. The first two stand apart, so that a classroom with few desks looks less empty. */
export function desks(prefix: string, [x, z]: Spot): Piece[] {
    const columns = [0, -3, -1.5, -4.5];
    return [0, 2].flatMap((row) =>
        columns.map((column, i) =>
            piece(numbered(`${prefix}_desk`, row * 2 + i), 'cladesk', [x + column, z + row], {
                first: row === 0 && i === 0,
                use: { use: 'class_sit', face: 'n' },
            }),
        ),
    );
}

export const water = { lineup_byused: { at: [0, 1] as Spot, use: 'water_used', face: 'n' as const, listen: true } };
export const locker = { lineup_byused: { at: [-1, 0] as Spot, use: 'locker_used', face: 'e' as const, listen: true } };
