import { area_hit_cfg } from 'app_b/cfg/area_mesh_hit/area_mesh_hit.struct';
import { init_decoration } from 'app_b/cfg/basics/basics.struct';
import { getItemLoc } from 'app_b/cfg/findItem/find_item.struct';
import { guide_unlock_behavior, guide_unlock_priority } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import {
    doorAniamPreNameList,
    preformed_animation_cfg,
} from 'app_b/cfg/preformed_animation_effect/animation_effect.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { PRE_POINT } from 'app_b/constant/lineup_con';
import { NpcType } from 'app_b/constant/npc_con';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { StatisticsCfg } from 'app_c/cfg/statistics/statistics.struct';
import { TaskCfg } from 'app_c/cfg/task/task.struct';
import type { Check, School } from './school';

const classrooms = [1, 2, 3, 4, 5, 6].map((n) => ({
    room: `school01$cla0${n}`,
    start: `school01$eventPoint$cla0${n}`,
    prefix: n > 3 ? 'cla04' : 'cla01',
}));

/** Names of nodes that must exist even if no table contains them. */
const builtNames = (): string[] => [
    ...Object.values(PRE_POINT),
    ...getItemLoc(),
    ...doorAniamPreNameList(),
    'school01$light',
    'school01$can01$can01_cookben',
    ...[1, 2, 3].flatMap((n) => [`school01$can01$can01_cookben$enter0${n}`, `school01$can01$lineup_byused0${n}`]),
    'school01$fin01$fin01_table$enter02',
    'school01$fin01$fin01_computer02',
    'school01$fin01$lineup_byused02',
    ...[1, 2, 3].map((n) => `school01$cla0${n}$cla01_door02`),
    ...classrooms.flatMap(({ room, start, prefix }) => [
        ...[1, 2, 3, 4, 5, 6, 7, 8].map((n) => `${room}$${prefix}_desk0${n}`),
        ...['table$enter', 'blackbo', 'tv', 'waterdis$lineup_byused', 'lockers$lineup_byused'].map(
            (piece) => `${room}$${prefix}_${piece}`,
        ),
        `${start}_water_start`,
        `${start}_locker_start`,
    ]),
];

/** Lists up to 12 children of a missing node's nearest existing ancestor, as a hint at the right name. */
function hint(school: School, name: string): string {
    const parts = name.split('$');
    while (parts.length > 1 && !school.nodes.has(parts.join('$'))) parts.pop();
    const parent = parts.join('$');
    const children = [...school.nodes.keys()]
        .filter((uname) => uname.startsWith(`${parent}$`) && !uname.slice(parent.length + 1).includes('$'))
        .map((uname) => uname.slice(parent.length + 1));
    return `"${parent}" holds ${children.slice(0, 12).join(', ') || 'nothing'}${children.length > 12 ? ' ...' : ''}`;
}

function* missing(school: School, where: string, names: Iterable<string>) {
    for (const name of names) {
        if (name && !school.nodes.has(name)) yield `${where}: there is no node "${name}"; ${hint(school, name)}`;
    }
}

export const rulesFindTheirNodes: Check = (school) => missing(school, 'The rules', builtNames());

export const tablesNameNodes: Check = function* (school) {
    for (const row of school.rowsOf(init_decoration)) {
        yield* missing(school, `init_decoration ${row.id}`, [row.uname, row.isTips]);
        if (row.pid && school.nodes.has(row.uname) && school.nodes.get(row.uname)!.pid !== row.pid) {
            yield `init_decoration ${row.id}: "${row.uname}" is placed as "${school.nodes.get(row.uname)!.pid}", not "${row.pid}"`;
        }
    }
    for (const row of school.rowsOf(RoomPlanCfg)) {
        const tips = row.nextTips.flatMap(({ k, v }) => [k, v]);
        const needed = row.deblocking.flatMap((need) => (need.k === 2 ? [need.v] : []));
        yield* missing(school, `RoomPlanCfg ${row.id}`, [
            row.uname,
            row.deleteUname,
            row.playAnimationUname,
            ...tips,
            ...needed,
        ]);
        if (row.deleteUname !== `${row.uname}lock`) {
            yield `RoomPlanCfg ${row.id}: deleteUname must be "${row.uname}lock"; screens build this name themselves`;
        }
        if (!school.prefab(row.effPid)?.some((node) => node[9].includes('levelup'))) {
            yield `RoomPlanCfg ${row.id}: the prefab "${row.effPid}" needs a child with the attribute "levelup" for the build effect`;
        }
    }
    for (const row of school.rowsOf(area_hit_cfg)) yield* missing(school, `area_hit_cfg ${row.id}`, [row.perUname]);
    for (const row of school.rowsOf(FacilitiesCfg)) {
        yield* missing(school, `FacilitiesCfg ${row.id}`, [row.room, row.uname]);
    }
    for (const row of school.rowsOf(StatisticsCfg)) yield* missing(school, `StatisticsCfg ${row.id}`, [row.uname]);
    for (const row of school.rowsOf(preformed_animation_cfg)) {
        yield* missing(school, `preformed_animation_cfg ${row.id}`, [row.preName]);
    }
    for (const row of school.rowsOf(RecruitCfg)) {
        // `beforeRoom` is the name of a room or, in the row for teachers, a pattern that matches the classrooms.
        if (row.npcType !== NpcType.tea) yield* missing(school, `RecruitCfg ${row.id}`, [row.beforeRoom]);
        else if (school.names(new RegExp(row.beforeRoom)).length !== classrooms.length) {
            yield `RecruitCfg ${row.id}: beforeRoom "${row.beforeRoom}" must match the ${classrooms.length} classrooms and nothing in them`;
        }
    }
};

export const tasksCanBeDone: Check = function* (school) {
    for (const row of school.rowsOf(TaskCfg)) {
        const where = `TaskCfg ${row.id} (${row.name})`;
        for (const { k, v, x = 1 } of row.condition) {
            if (k === 1 || k === 4) yield* missing(school, where, [String(v)]);
            if (k !== 3) continue;
            const found = school.names(new RegExp(String(v))).length;
            if (found < x) yield `${where}: needs ${x} nodes that match ${v}, but the school has ${found}`;
        }
        if (row.interactType) yield* missing(school, where, [`school01$${row.interactType}`]);
        const choosesRoom = row.condition.some(({ k }) => k === 3);
        if (!choosesRoom) yield* missing(school, where, [row.target]);
        else if (school.names(new RegExp(row.target)).length === 0) {
            yield `${where}: no room matches the target "${row.target}"`;
        }
    }
};

export const wishesLeadSomewhere: Check = function* (school) {
    for (const row of school.rowsOf(guide_unlock_behavior)) {
        if (row.style.k === 2) yield* missing(school, `guide_unlock_behavior ${row.id}`, [`school01$${row.style.v}`]);
    }
    const requested = [
        ...school.rowsOf(guide_unlock_behavior).flatMap(({ style }) => (style.k === 3 && style.v ? [style.v] : [])),
        ...school.rowsOf(guide_unlock_priority).flatMap(({ priority }) => priority),
    ];
    for (const { room, prefix } of classrooms) {
        yield* missing(
            school,
            'Things that students ask for in their classroom',
            requested.map((facility) => `${room}$${prefix}_${facility}`),
        );
    }
};

export const peopleHaveBodies: Check = function* (school) {
    for (const row of school.rowsOf(npc_preformed_basis)) {
        for (const pid of row.pidList) {
            const body = school.prefab(pid);
            if (!body) yield `npc_preformed_basis ${row.id}: there is no prefab "${pid}"`;
            else if (!body[0]![9].includes('npcType')) {
                yield `npc_preformed_basis ${row.id}: the root row of "${pid}" needs the attribute "npcType", or the scene never turns it into a character`;
            }
        }
    }
};
