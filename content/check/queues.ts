import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import {
    byused_preformed_matching,
    lineup_preformed_matching,
} from 'app_b/cfg/preformed_matching/preformed_matching.struct';
import type { Check } from './school';

/** `listenType` of the queues in which characters stand and wait. In other queues, they only look for a free place. */
const queueStates = new Set(['go_paycost_lineup', 'go_diningroom_lineup']);

export const queuesHavePlaces: Check = function* (school) {
    const queues = school.rowsOf(lineup_preformed_matching);
    const uses = school.rowsOf(byused_preformed_matching);
    const listening = [...school.nodes.values()].filter(({ own }) => own.listen).map(({ uname }) => uname);
    const rules = [...queues, ...uses].map((row) => ({ row, pattern: new RegExp(row.regexp) }));
    const places = new Map<string, number>();
    for (const uname of listening) {
        const rule = rules.find(({ pattern }) => pattern.test(uname));
        if (!rule) yield `${uname}: characters step onto it, but no row of the matching tables applies to it`;
        else if (rule.row.identity !== 'lineup') places.set(rule.row.typeId, (places.get(rule.row.typeId) ?? 0) + 1);
    }
    for (const queue of queues) {
        const where = `lineup_preformed_matching ${queue.id}`;
        const heads = listening.filter((uname) => new RegExp(queue.regexp).test(uname));
        if (heads.length !== 1) yield `${where}: "${queue.regexp}" must match one node; it matches ${heads.length}`;
        const count = places.get(queue.typeId) ?? 0;
        if (count === 0)
            yield `${where}: the queue "${queue.typeId}" serves no place; characters in it would wait for ever`;
        else if (queue.capacity < count)
            yield `${where}: the queue serves only ${queue.capacity} of its ${count} places`;
        const waitingCount = [...school.cells.values()].filter(
            ({ attributes }) => attributes.typeId === queue.typeId,
        ).length;
        if (queue.hasPoint && waitingCount === 0)
            yield `${where}: the grid has no waiting place with the typeId "${queue.typeId}"`;
        if (queue.hasPoint !== queueStates.has(queue.listenType)) {
            yield `${where}: hasPoint must be ${queueStates.has(queue.listenType)} for the state "${queue.listenType}"`;
        }
    }
    for (const typeId of places.keys()) {
        if (!queues.some((queue) => queue.typeId === typeId)) yield `The places of type "${typeId}" belong to no queue`;
    }
};

/** Keys of `behavior_duration` that the code uses. */
const useKeys = [
    'off_desk_used',
    'tea_work',
    'chef_work',
    'fin_work',
    'class_sit',
    'doze_off',
    'cou_injured',
    'puppy_love',
    'event_wait',
    'play_football',
    'palyground_used',
    'shop_used',
    'eat_used',
    'diningroom_used',
    'paycost_used',
    'shujia_used',
    'water_used',
    'toilet_used',
    'wash_used',
    'locker_used',
    'special_leave',
];

export const usesEnd: Check = function* (school) {
    const durations = new Map(school.rowsOf(behavior_duration).map((row) => [row.cfgState, row.duration]));
    const used = school.rowsOf(byused_preformed_matching).map(({ usedName }) => usedName);
    for (const use of new Set([...useKeys, ...used])) {
        const seconds = durations.get(use);
        if (seconds === undefined) yield `behavior_duration: "${use}" has no row, so its place stays taken for ever`;
        else if (seconds <= 0.5) yield `behavior_duration: "${use}" lasts ${seconds} s; it must be more than 0.5`;
    }
};
