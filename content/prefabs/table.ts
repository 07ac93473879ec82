import { eventPoints } from 'content/campus/points';
import { inWorld, roomPlans, rooms } from 'content/rooms/all';
import type { Spot } from 'content/rooms/form';
import { allPeoplePrefabs } from './people';
import { allPiecePrefabs, levelsOf, looks } from './pieces';
import { allRoomPrefabs } from './rooms';
import { type Node, type Prefab, prefab } from './rows';

/** Rooms that stand before anything is loaded from a save. */
const alwaysThere = new Set(['gua01', 'hea01', 'aff01']);
const closed = { close: '1' };

function schoolPrefab(): Prefab {
    const nodes = rooms.flatMap(({ name, root: [x, z], plan }): Node[] => {
        const at: Node['at'] = [x, 0, z];
        const room = { name, pid: plan.id, at, attributes: alwaysThere.has(name) ? {} : closed };
        return plan.lockSign
            ? [room, { name: `${name}lock`, pid: `p_${plan.id}_lock`, at, attributes: closed }]
            : [room];
    });
    return prefab(
        'school01',
        {},
        [
            { name: 'schoolbg01', pid: 'schoolbg01' },
            ...nodes,
            { name: 'eventPoint', pid: 'p_event_point' },
            { name: 'light', pid: 'p_school_light' },
        ],
        'sce_school01',
    );
}

/** Event points of the whole school: those of the campus, and the `starts` of the rooms. */
export const allEventPoints = (): Record<string, Spot> => ({
    ...eventPoints,
    ...Object.fromEntries(
        rooms.flatMap(({ name, root, plan }) =>
            Object.entries(plan.starts ?? {}).map(([start, at]) => [`${name}_${start}_start`, inWorld(at, root)]),
        ),
    ),
});

/** Whether characters join a queue at this point. Such points react to characters that step onto them. */
const isQueueHead = (name: string) => /_start$|^(sho|lib01|gam01)_enter$/.test(name);

const eventPointPrefab = () =>
    prefab(
        'p_event_point',
        {},
        Object.entries(allEventPoints()).map(([name, [x, z]]) => ({
            name,
            pid: isQueueHead(name) ? 'p_point' : 'p_mark',
            at: [x, 0, z],
        })),
    );

/** All prefabs of the school. Each is a group of its own, since `NodeLib` takes groups. */
export const makePrefabTable = (): Prefab[][] =>
    [
        schoolPrefab(),
        ...allRoomPrefabs(),
        ...allPiecePrefabs(),
        eventPointPrefab(),
        prefab('p_school_light', {}, [{ name: 'm_light07', pid: 'm_light07' }]),
        prefab('p_point', { listen: '1' }, []),
        prefab('p_mark', {}, []),
        prefab('lineup_byused', { listen: '1' }, []),
        prefab('p_door', { animation: '1' }, [{ name: 'cladoor', pid: 'cladoor' }]),
        prefab('p_gate', { animation: '1' }, [{ name: 'gua01_gate', pid: 'gua01_gate' }]),
        ...allPeoplePrefabs(),
    ].map((tree) => [tree]);

/** Ids of all models in the prefabs, and of those for upgraded pieces. */
export function modelIds(): string[] {
    const trees = makePrefabTable().flat();
    const prefabs = new Set(trees.map(([root]) => root![2]));
    const placed = trees.flatMap((tree) => tree.slice(1).map((row) => row[2]));
    const better = roomPlans.flatMap(({ pieces }) => pieces.flatMap((piece) => looks(piece.model, levelsOf(piece))));
    return [...new Set([...placed, ...better])].filter((pid) => pid && !prefabs.has(pid)).sort();
}
