import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import type { BehaviorState, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { globalBtLibList } from 'app_b/tempdata/bt_data';
import { schoolDice } from 'app_b/utils/dice_tool';
import { mutualConversion } from 'app_b/utils/path_tool';
import type { HexCell } from 'zu_common/hexmapruntime/hexcell';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { BehaviorTree } from 'zu_common/scene/component/behavior';
import type { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import type { BehaviorLib } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import type { Multi } from 'zu_utils/util/ecs';

const MODULE = 'app_b/utils/ext_tool';

// ---- queues and facilities

/** Turns an entity into a queue. With `hasPoint`, characters wait at the grid cells that are marked with `typeId`. */
export function addLineupC(
    eid: number,
    typeId: string,
    capacity: number,
    listenState: string,
    [lines]: [Multi<LineUpC>],
    hasPoint: boolean,
    _uname?: string,
) {
    const line = new LineUpC();
    Object.assign(line, { typeId, capacity, listenState });
    if (hasPoint) {
        const order = (cell: HexCell) => Number.parseInt(cell.readData('sid') ?? '', 10);
        const cells = HexUtil.getMGrid()?.searchWithKeyValue('typeId', typeId) ?? [];
        line.points = [...cells].sort((a, b) => order(a) - order(b)).map(({ position }) => position);
        line.direction = [0, 0, 0];
    }
    lines.insert(eid, line);
}

/** Turns an entity into a facility. `useTime` is in simulated milliseconds; without it, the user ends the use. */
export function addbyUsedC(
    eid: number,
    typeId: string,
    useTime: number | undefined,
    terrainIds: readonly number[],
    direction: number[],
    facilities: Multi<ByUsedC>,
) {
    const facility = new ByUsedC();
    const grid = HexUtil.getMGrid();
    Object.assign(facility, {
        typeId,
        positions: terrainIds.map((id) => grid?.getPositionByTerrainID(id)),
        directions: terrainIds.map(() => direction),
        useTimeMin: useTime ?? 0,
        useTimeMax: useTime ?? 0,
        listenState: 'go_using',
    });
    facilities.insert(eid, facility);
}

/** Sends a character to a facility, which stays reserved until the character has used it or does something else. */
export function sendToUse(
    facility: number,
    index: PreferbEntytyIndex,
    behavior: BehaviorState | undefined,
    data: NpcFreeDataC | undefined,
    state = 'go_using',
) {
    behavior?.set(state);
    data?.setBehavior('byusedId', facility);
    data?.setBehavior('currentTarget', index.getUnameByEntry(facility));
}

type People = [PreferbEntytyIndex, Multi<BehaviorState>, Multi<NpcFreeDataC>];

/** Sends the waiting characters to their current places in the queue. */
export function moveUp(line: LineUpC, [, states, freeData]: People) {
    const standing = Math.min(line.users.length, line.points.length - 1);
    for (let i = 0; i < standing; i++) {
        const walker = line.users[i];
        states.get(walker)?.set('go_lineup');
        freeData.get(walker)?.setBehavior('currentPoint', mutualConversion(line.points[i], true));
    }
}

/** Sends the first character of the queue to a free facility. */
export function dealFirst(line: LineUpC, facility: number, people: People) {
    const walker = line.points.length > 0 ? line.users.shift() : undefined;
    if (walker === undefined) return;
    const [index, states, freeData] = people;
    line.byUsedMap.set(facility, (line.byUsedMap.get(facility) ?? 1) - 1);
    sendToUse(facility, index, states.get(walker), freeData.get(walker));
    moveUp(line, people);
}

/**
 * Sends an arriving character to a free facility. If there is none, sends the character to the end of the queue, or to
 * the school gate if the queue is full.
 */
export function dealWithLine(
    line: LineUpC,
    index: PreferbEntytyIndex,
    behavior: BehaviorState,
    data: NpcFreeDataC,
    walker: number,
) {
    for (const [facility, free] of line.byUsedMap) {
        if (free <= 0) continue;
        line.byUsedMap.set(facility, free - 1);
        sendToUse(facility, index, behavior, data);
        return;
    }
    const place = line.users.length;
    if (place + 1 >= line.points.length) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('队伍人数过长');
        behavior.set('go_schoolgate');
        // The character joins the queue although it walks to the gate.
        line.users.push(walker);
        return;
    }
    behavior.set('go_lineup');
    line.users.push(walker);
    data.setBehavior('currentPoint', mutualConversion(line.points[place], true));
    data.setBehavior('currentDirection', line.direction ?? null);
}

interface NextStates {
    free: string;
    full: string;
}

const NEXT_STATES: Record<string, NextStates> = {
    go_playground: { free: 'go_playground_horizontal', full: 'go_playground_random' },
    go_diningroom_eat: { free: 'go_diningroom_eat_ok', full: 'go_diningroom_eat_err' },
};
const DEFAULT_NEXT_STATES: NextStates = { free: 'go_using', full: 'go_leave_lineup' };

/** Sends a character to a random free facility of a group without waiting places, such as the playground. */
export function specialLine(
    [line, behavior, data, index]: [LineUpC, BehaviorState, NpcFreeDataC, PreferbEntytyIndex],
    state = '',
) {
    const { free, full } = NEXT_STATES[state] ?? DEFAULT_NEXT_STATES;
    const facility = line.randomuBysed((min, max) => schoolDice().life.nextInt(min, max));
    if (facility === undefined) {
        behavior.set(full);
        return;
    }
    line.byUsedMap.set(facility, 0);
    sendToUse(facility, index, behavior, data, free);
}

/** Ends a use. The next waiting character is sent to the facility before this returns. */
export function removeByused(facility: ByUsedC, walker: number, data?: NpcFreeDataC | null) {
    const slot = facility.users.indexOf(walker);
    if (slot < 0) return;
    facility.users[slot] = 0;
    facility.timeouts[slot] = 0;
    facility.value = { userId: walker, using: false };
    data?.setBehavior('byusedId', null);
}

// ---- behaviour trees

const trees = new Map<string, BehaviorTree>();

/** Behaviour trees by role. */
export const BehaviorTreeManager = {
    getTree: (role: string) => trees.get(role),

    addTree(role: string, tree: BehaviorTree) {
        trees.set(role, tree);
    },
};

/**
 * Builds the behaviour trees of all roles. The trees are registered immediately, but only complete when the promise
 * resolves.
 */
export async function addGlobalBtLib(library: BehaviorLib) {
    const builds = globalBtLibList.flatMap(Object.entries).map(([role, cfg]) => {
        const tree = new BehaviorTree();
        library.map.set(role, tree);
        BehaviorTreeManager.addTree(role, tree);
        return tree.init(null, null, cfg);
    });
    await Promise.all(builds);
}
