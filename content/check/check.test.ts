import { init_decoration } from 'app_b/cfg/basics/basics.struct';
import { behavior_conversion_cfg } from 'app_b/cfg/behavior_conversion/behavior_conversion.struct';
import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import { CardCfg } from 'app_b/cfg/card/card_buff.struct';
import { find_model } from 'app_b/cfg/findItem/find_item.struct';
import { guide_unlock_behavior } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import { byused_preformed_matching } from 'app_b/cfg/preformed_matching/preformed_matching.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { Dialogues } from 'app_b/cfg/school_dialogues/dialogues.struct';
import { TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { RewardQA } from 'app_b/cfg/school_reward_qa/rewardQA.struct';
import { school_timeline_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { TaskCfg } from 'app_c/cfg/task/task.struct';
import type { Row } from 'content/prefabs/rows';
import { expect, test } from 'vitest';
import type { Fields, FieldsOf, RecordClass } from 'zu_utils/serialization/record';
import { checkSchool } from './check';
import type { Sources } from './school';
import { readSources } from './sources';

const sources = readSources();

test('the content has no errors', () => {
    expect(checkSchool(sources)).toEqual([]);
});

/** Returns the sources with the matching rows of one table changed, or removed if `change` is null. */
function edit<F extends Fields>(
    type: RecordClass<F>,
    where: Partial<FieldsOf<F>>,
    change: Partial<FieldsOf<F>> | null,
): Sources {
    const matches = (row: Record<string, unknown>) => Object.entries(where).every(([key, value]) => row[key] === value);
    const tables = sources.tables.map((table) => {
        if (table.type !== type) return table;
        expect(table.rows.some(matches)).toBe(true);
        return {
            ...table,
            rows: table.rows.flatMap((row) => (!matches(row) ? [row] : change ? [{ ...row, ...change }] : [])),
        };
    });
    return { ...sources, tables };
}

/** Returns the sources with one node of one prefab changed, or removed if `change` is null. */
function editNode(id: string, name: string, change: ((row: Row) => void) | null): Sources {
    const prefabs = structuredClone(sources.prefabs);
    const prefab = prefabs.find(([root]) => root![2] === id)!;
    const index = prefab.findIndex((row) => row[3] === name);
    expect(index).toBeGreaterThanOrEqual(0);
    if (change) change(prefab[index]!);
    else prefab.splice(index, 1);
    return { ...sources, prefabs };
}

const withoutCells = (blocked: (x: number, z: number) => boolean): Sources => ({
    ...sources,
    grid: { cells: sources.grid.cells.filter(([, x, z]) => !blocked(x, z)) },
});

const errors: [error: string, sources: () => Sources, message: string][] = [
    [
        'a wrong room name in the table of a new school',
        () => edit(init_decoration, { uname: 'school01$fin01' }, { uname: 'school01$fin1' }),
        'there is no node "school01$fin1"; "school01" holds schoolbg01, cla01',
    ],
    [
        'a missing desk that the rules look up',
        () => editNode('cla01', 'cla01_desk08', null),
        'no node "school01$cla02$cla01_desk08"',
    ],
    [
        'a desk between two grid points',
        () => editNode('cla04', 'cla04_desk02', (row) => (row[5][0] += 0.2)),
        'node "cla04_desk02": [-7.3, -7] must be a multiple of 0.5',
    ],
    [
        'a shelf whose user has no place to stand',
        () => editNode('lib01', 'lib01_shujia02', (row) => (row[5][2] -= 1)),
        'school01$lib01$lib01_shujia02: [-20, -16] is no point of the grid; the nearest is [-20, -15.5]',
    ],
    [
        'a wall without a door',
        () => withoutCells((x, z) => z === 12 && x >= 3 && x <= 5),
        "school01$can01$can01_table01$seat01: [0.5, 6] can't be reached from the gate",
    ],
    [
        'a waiting place under a flower pot',
        () => withoutCells((x, z) => x === 24 && z === 22),
        'The queue "fin01_lineup" has 27 waiting places, but only 26 of them are on the grid',
    ],
    [
        'a plant in a doorway',
        () => editNode('cla01', 'cla01_plants', (row) => (row[5] = [-7.5, 0, -6.5])),
        'school01$cla01$cla01_plants: [30.5, 10.5] is in a doorway',
    ],
    [
        'a plant at the side of a wide doorway',
        () => editNode('can01', 'can01_plants', (row) => (row[5] = [-5, 0, -12.5])),
        'school01$can01$can01_plants: [3, 11.5] is in a doorway',
    ],
    [
        'a plant outside its classroom',
        () => editNode('cla01', 'cla01_plants', (row) => (row[5] = [4, 0, -10])),
        'school01$cla01$cla01_plants: [42, 7] is outside its room',
    ],
    [
        'two places of use on one point',
        () => editNode('sho01', 'sho01_byused02', (row) => (row[5][0] = -3)),
        'shares the point [4, -15] with',
    ],
    [
        'a prefab that contains itself',
        () => editNode('p_cla01_waterdis', 'clawaterdis', (row) => (row[2] = 'p_cla01_waterdis')),
        'Prefab "p_cla01_waterdis" contains itself',
    ],
    [
        'a queue without its counter',
        () => edit(byused_preformed_matching, { typeId: 'fin01_lineup' }, { typeId: 'fin01' }),
        'the queue "fin01_lineup" serves no place',
    ],
    [
        'a use that never ends',
        () => edit(behavior_duration, { cfgState: 'toilet_used' }, null),
        '"toilet_used" has no row',
    ],
    [
        'a state that a role does not know',
        () => edit(behavior_conversion_cfg, { cfgState: 'counter' }, { behaviorState: 'go_kitchen' }),
        'role fin: its behaviour tree has no state "go_kitchen"',
    ],
    [
        'two lessons without a break',
        () => edit(school_timeline_cfg, { second: 270 }, null),
        'the lesson of 225 must end at 270',
    ],
    [
        'an effect that does not exist',
        () => edit(behavior_duration, { cfgState: 'chef_work' }, { effectName: ['eff_fire'] }),
        'npc_effect_cfg has no row for "eff_fire"',
    ],
    [
        'an animation that does not exist',
        () => edit(behavior_duration, { cfgState: 'eat_used' }, { animaName: 'munch' }),
        'npc_animation_cfg has no animation "munch"',
    ],
    [
        'an icon that does not exist',
        () => edit(find_model, { id: 3 }, { interact: 'find_item7' }),
        'the icon atlas has no "find_item7"',
    ],
    [
        'two rows with the same value of an index',
        () => edit(RoomPlanCfg, { uname: 'school01$cla03' }, { txt: '二班' }),
        'RoomPlanCfg: two rows have the txt "二班"',
    ],
    [
        'an index with only one row',
        () => ({
            ...sources,
            tables: sources.tables.map((table) =>
                table.type === npc_preformed_basis ? { ...table, rows: table.rows.slice(0, 1) } : table,
            ),
        }),
        'npc_preformed_basis: it is looked up by "npcType", which takes at least two rows',
    ],
    [
        'a missing candidate whom the tutorial hires',
        () => edit(subjectCfg, { id: 93012 }, null),
        'subjectCfg: the row 93012 must exist',
    ],
    [
        'a question with two equal answers',
        () => edit(RewardQA, { taskID: 8 }, { option2: '竹子' }),
        'RewardQA 8: both answers',
    ],
    [
        'a clerk with two skills',
        () => edit(financeCfg, { id: 84001 }, { skill: [102002, 102001] }),
        'financeCfg 84001: only one skill',
    ],
    [
        'a better level that costs less',
        () => edit(FacilitiesCfg, { uname: 'school01$cla02$cla01_tv', level: 3 }, { condition: [{ k: 1, v: 1 }] }),
        'costs 1; it must cost more than the ',
    ],
    [
        'one step too few for a complete school',
        () => edit(FacilitiesCfg, { uname: 'school01$gam01$gam01_pc10', level: 3 }, null),
        `complete after ${TOTAL_COM_NUM} steps; the rooms and pieces give ${TOTAL_COM_NUM - 1}`,
    ],
    [
        'rooms that require each other',
        () => edit(RoomPlanCfg, { uname: 'school01$can01' }, { deblocking: [{ k: 2, v: 'school01$sho01' }] }),
        '"school01$sho01" requires a room that requires this one',
    ],
    [
        'a wish for something that no classroom has',
        () => edit(guide_unlock_behavior, { behavior: 'go_lockers' }, { style: { k: 3, v: 'piano' } }),
        'no node "school01$cla01$cla01_piano"',
    ],
    [
        'a room view without a first choice',
        () => editNode('sho01', 'sho01_cashier', (row) => row[9].pop()),
        'exactly one piece with "default"; it has 0',
    ],
    ['two cards with one effect', () => edit(CardCfg, { id: 10601 }, { cardID: 7 }), 'cardID 7 belongs to card 1050'],
    [
        'a title that is too long for the shelf',
        () => edit(library_booksCfg, { id: 10205 }, { name: '三角形和它的家' }),
        'only 6 characters',
    ],
    ['a book without a shelf', () => edit(library_booksCfg, { id: 10205 }, { shelf_level: 7 }), 'there is no shelf 7'],
    ['a task that leads nowhere', () => edit(TaskCfg, { id: 5 }, { next: 99 }), 'the chain leads to task 99'],
    [
        'a task for more desks than there are',
        () => edit(TaskCfg, { id: 1 }, { condition: [{ k: 3, v: 'cla01\\$cla01_desk', x: 9 }] }),
        'needs 9 nodes that match cla01\\$cla01_desk, but the school has 8',
    ],
    [
        'a guide that ends in the middle',
        () => edit(Dialogues, { tid: 114001 }, { event: 'goBuildKitchn' }),
        'Dialogues 114001: there is no step "goBuildKitchn"',
    ],
    [
        'a character without a type',
        () => editNode('p_mod_chef01', 'p_mod_chef01', (row) => row[9].pop()),
        'the root row of "p_mod_chef01" needs the attribute "npcType"',
    ],
    [
        'a piece with the name of a character',
        () => editNode('off01', 'off01_copier', (row) => (row[3] = 'off01_model')),
        'school01$off01$off01_model: "mod" and "npc" in a name mark objects that move',
    ],
    [
        'a battle buff with an unknown effect',
        () => edit(BuffModel, { id: 8 }, { upEffectFunc: 'kil' }),
        'BuffModel 8 (呼呼大睡): there is no effect "kil"',
    ],
];

test.each(errors)('finds %s', (_, broken, message) => {
    expect(checkSchool(broken()).join('\n')).toContain(message);
});
