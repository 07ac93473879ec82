import type { Spot } from 'content/rooms/form';

/** Points that rules and behaviour look up by name, in world coordinates. The classrooms add their own. */
export const eventPoints: Record<string, Spot> = {
    sch_enter: [19, 24],
    sch_leave: [10, 32],
    fin01_lineup_start: [24.5, 19],
    can01_lineup_start: [5.5, 13],
    can01_lineup_byused_start: [2.5, 1.5],
    off01_lineup_start: [20, -8.5],
    cou01_lineup_start: [-10, 6],
    gents_lineup_start: [-9.5, -10.5],
    ladies_lineup_start: [-5.5, -10.5],
    washbasin_lineup_start: [-5.5, -9.5],
    check_sho_enter: [2, -5.5],
    sho_enter: [2, -8.5],
    sho_leave: [0.5, -5.5],
    check_lib_enter: [-22.5, -5.5],
    lib01_show: [-18, -5.5],
    lib01_enter: [-19.5, -8.5],
    lib01_leave: [-20.5, -6],
    check_can_enter: [2.5, 13],
    gam01_enter: [55, 24.5],
    blackhouse_enter: [-23, -21],
    npc_event_truant: [-13, -15],
    sch_ad_npc: [24.5, 14.5],
    find02: [-13, -8.5],
    find03: [22, 15],
};

/** Returns places one unit apart, from one end of a straight stretch to the other. */
function stretch([fromX, fromZ]: Spot, [toX, toZ]: Spot): Spot[] {
    const [dx, dz] = [Math.sign(toX - fromX), Math.sign(toZ - fromZ)];
    const length = Math.max(Math.abs(toX - fromX), Math.abs(toZ - fromZ));
    return Array.from({ length: length + 1 }, (_, i) => [fromX + i * dx, fromZ + i * dz]);
}

/** Waiting places of queues, the head first. */
export const waitingPlaces: Record<string, Spot[]> = {
    // From the counter down the aisle to the door, then in rows on School street: players see from afar that the queue
    // is long and needs a second cook.
    school01$can01: [
        [5, 1],
        ...stretch([4, 1], [4, 11]),
        ...stretch([4, 14], [-7, 14]),
        ...stretch([-7, 15], [8, 15]),
        ...stretch([8, 16], [-1, 16]),
    ],
    // Through the door of the finance office into rows on its forecourt.
    fin01_lineup: [
        ...stretch([28, 20], [27, 20]),
        ...stretch([25, 20], [21, 20]),
        ...stretch([21, 21], [25, 21]),
        ...stretch([25, 22], [21, 22]),
        ...stretch([21, 23], [25, 23]),
        ...stretch([25, 24], [21, 24]),
    ],
};

/** Places to choose from at random. */
export const areas: Record<string, Spot[]> = {
    // Behind the school bus.
    nightStops: [7, 7.5, 8, 8.5, 9, 9.5, 10.5, 11, 11.5, 12, 12.5, 13].map((x): Spot => [x, 32]),
    leftPoint: stretch([49, 30], [53, 30]),
    rightPoint: stretch([-5, 30], [-1, 30]),
    // biome-ignore format: a list of places
    teacherRandomMoveGrid: [
        [16, -8.5], [17, -8], [18, -8.5], [22, -8.5], [23, -8], [24, -8.5], [16, -16.5], [20, -16.5], [22, -16.5], [23, -16.5],
        [24, -16], [24, -13.5], [16, -13.5], [16, -11],
    ],
    playgroundGride: [-21, -19.5, -18, -16.5, -15, -13.5, -12].flatMap((x) =>
        [9, 10.5, 12, 13.5, 15, 16.5, 18].map((z): Spot => [x, z]),
    ),
};

/** Pairs of places where two students meet for a fight or as a couple. */
export const meetings: Record<string, [Spot, Spot][]> = {
    fight: [
        [
            [-24, 19],
            [-23, 19],
        ],
        [
            [-10, 19],
            [-9, 19],
        ],
    ],
    love: [
        [
            [10, 4],
            [11, 4],
        ],
        [
            [27, 4],
            [28, 4],
        ],
    ],
};

/** Starting positions of characters. The rules have their own copy; this one is only checked against the grid. */
export const arrivals: Record<string, Spot> = {
    'students, visitors': [51, 30],
    'student 2, guided parent': [16, 30],
    'student 1, sponsor': [22, 30],
    'finance officer': [32, 21],
    teachers: [21, -16],
    'chef 1': [-1, -2.5],
    'chef 2': [1, -2.5],
    'chef 3': [3, -2.5],
    'library student': [-12, -10],
};
