import {
    byused_direction_matching,
    byused_preformed_matching,
    lineup_preformed_matching,
} from 'app_b/cfg/preformed_matching/preformed_matching.struct';
import { rooms } from 'content/rooms/all';
import type { Facing, Place } from 'content/rooms/form';
import { counted, rows } from './rows';

interface UsePlace extends Omit<Place, 'at'> {
    uname: string;
}

/** Every place of use, with the full name of its node. */
export const usePlaces: UsePlace[] = rooms.flatMap(({ name: room, plan }) =>
    plan.pieces.flatMap(({ name, use, places }): UsePlace[] => {
        const uname = `school01$${room}$${name}`;
        return [
            ...(use ? [{ uname, ...use }] : []),
            ...Object.entries(places).map(([place, { use, face, listen }]) => ({
                uname: `${uname}$${place}`,
                use,
                face,
                listen,
            })),
        ];
    }),
);

/** A queue: where it starts, the state in which characters join it, and the places that it serves. */
interface Queue {
    start: string;
    takes: string;
    type: string;
    places: RegExp;
    /** Whether the grid has waiting places, marked with the queue's type. */
    hasWaitingPlaces?: boolean;
}

const classrooms = [1, 2, 3, 4, 5, 6].flatMap((n): Queue[] => [
    {
        start: `cla0${n}_water_start`,
        takes: 'go_waterdis',
        type: `cla0${n}_water`,
        places: new RegExp(`cla0${n}\\$cla0\\d_waterdis\\$lineup_byused$`),
    },
    {
        start: `cla0${n}_locker_start`,
        takes: 'go_lockers',
        type: `cla0${n}_locker`,
        places: new RegExp(`cla0${n}\\$cla0\\d_lockers\\$lineup_byused$`),
    },
]);

export const queues: Queue[] = [
    {
        start: 'fin01_lineup_start',
        takes: 'go_paycost_lineup',
        type: 'fin01_lineup',
        places: /fin01\$lineup_byused02$/,
        hasWaitingPlaces: true,
    },
    {
        start: 'can01_lineup_start',
        takes: 'go_diningroom_lineup',
        type: 'school01$can01',
        places: /can01\$lineup_byused0\d$/,
        hasWaitingPlaces: true,
    },
    {
        start: 'can01_lineup_byused_start',
        takes: 'go_diningroom_eat',
        type: 'can01_seat',
        places: /can01_table\d\d\$seat\d\d$/,
    },
    { start: 'off01_lineup_start', takes: 'go_processing_jobs', type: 'off01_desk', places: /off01_desk\d\d$/ },
    { start: 'cou01_lineup_start', takes: 'go_playground', type: 'cou01_toy', places: /cou01\$cou01_[a-z]+\d\d$/ },
    {
        start: 'gents_lineup_start',
        takes: 'go_toilet',
        type: 'was01_gents',
        places: /was01_(toilets0[1-4]|urinal0\d)$/,
    },
    { start: 'ladies_lineup_start', takes: 'go_toilet', type: 'was01_ladies', places: /was01_toilets0[5-8]$/ },
    { start: 'washbasin_lineup_start', takes: 'go_washbasin', type: 'was01_basin', places: /was01_washbasin0\d$/ },
    { start: 'sho_enter', takes: 'go_shop', type: 'sho01_counter', places: /sho01_byused\d\d$/ },
    { start: 'lib01_enter', takes: 'go_library', type: 'lib01_shelf', places: /lib01_shujia0\d$/ },
    { start: 'gam01_enter', takes: 'go_cybercafe', type: 'gam01_pc', places: /gam01_pc\d\d$/ },
    ...classrooms,
];

const served = ({ places }: Queue) => usePlaces.filter(({ uname, listen }) => listen && places.test(uname));

const lineups = rows(
    lineup_preformed_matching,
    counted(
        queues.map((queue) => ({
            regexp: `eventPoint\\$${queue.start}$`,
            typeId: queue.type,
            capacity: served(queue).length,
            listenType: queue.takes,
            hasPoint: queue.hasWaitingPlaces ?? false,
        })),
    ),
    { identity: 'lineup', uname: '' },
);

const uses = rows(
    byused_preformed_matching,
    counted(
        queues.map((queue) => ({
            regexp: queue.places.source,
            typeId: queue.type,
            usedName: served(queue)[0]?.use ?? '',
        })),
    ),
    { identity: 'byused' },
);

export const directions: Record<Facing, [number, number, number]> = {
    n: [0, 0, -1],
    s: [0, 0, 1],
    e: [1, 0, 0],
    w: [-1, 0, 0],
};

/** One row for each direction, with the rooms and names of all places that face it. */
const looks = rows(
    byused_direction_matching,
    counted(
        (Object.keys(directions) as Facing[]).map((face) => {
            const places = usePlaces.filter((place) => place.face === face);
            const names = places.map(({ uname }) => uname.split('$').slice(1).join('\\$'));
            return { regexp: `\\$(${names.join('|')})$`, direction: directions[face] };
        }),
    ),
    { target: '' },
);

export const queueTables = [lineups, uses, looks];
