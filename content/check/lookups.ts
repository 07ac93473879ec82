import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import { guide_unlock_behavior, rest_unlock } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import {
    add_mood_porbability,
    interactive_event_after,
    interactive_event_cfg,
} from 'app_b/cfg/interactive_event_cfg/interactive_event_cfg.struct';
import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import {
    npc_animation_cfg,
    npc_effect_cfg,
    preformed_animation_cfg,
} from 'app_b/cfg/preformed_animation_effect/animation_effect.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { RewardQA } from 'app_b/cfg/school_reward_qa/rewardQA.struct';
import { school_timeline_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { skillCfg } from 'app_b/cfg/skill/skillCfg.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { DecPropTypeCfg } from 'app_c/cfg/decPropType/DecPropType.struct';
import { cellsOf, type Table } from 'content/tables/rows';
import type { Check } from './school';

const nameOf = ({ type }: Table): string => type._$info.name.split('.')[1]!;

/** Fields whose values must be unique, besides the key. Most of them have an index, which needs at least two rows. */
const indexes = new Map<unknown, string[]>([
    [RoomPlanCfg, ['uname', 'deleteUname', 'txt']],
    [guide_unlock_behavior, ['behavior']],
    [rest_unlock, ['facility']],
    [npc_preformed_basis, ['npcType']],
    [school_timeline_cfg, ['second']],
    [DecPropTypeCfg, ['prop']],
    [RecruitCfg, ['npcType']],
    [interactive_event_cfg, ['eventType']],
    [interactive_event_after, ['eventType']],
    [npc_animation_cfg, ['animaName']],
    [preformed_animation_cfg, ['preName']],
    [behavior_duration, ['cfgState']],
    [npc_effect_cfg, ['effName']],
]);

const fieldName = ({ type }: Table, index: number) => type._$info.fields[index]?.name;
const keyOf = ({ type }: Table): string | undefined => type._$info.notes?.get('primary');

export const rowsCanBeFound: Check = function* ({ sources }) {
    for (const table of sources.tables) {
        const name = nameOf(table);
        const extra = indexes.get(table.type) ?? [];
        if (table.rows.length === 0) yield `${name}: the game doesn't keep empty tables; add a row`;
        else if (extra.length && table.rows.length < 2) {
            yield `${name}: it is looked up by "${extra[0]}", which takes at least two rows`;
        }
        const key = keyOf(table);
        for (const field of key ? [key, ...extra] : extra) {
            const seen = new Set<unknown>();
            for (const row of table.rows) {
                if (seen.has(row[field]))
                    yield `${name}: two rows have the ${field} ${JSON.stringify(row[field])}; only one is found`;
                seen.add(row[field]);
            }
        }
        for (const row of table.rows) {
            const gap = cellsOf(table, row).indexOf(undefined);
            if (gap >= 0) yield `${name} ${row[key ?? 'id']}: the field "${fieldName(table, gap)}" has no value`;
        }
    }
};

const required: [type: unknown, name: string, ids: number[]][] = [
    [subjectCfg, 'subjectCfg', [92001, 93012, 92002]],
    [financeCfg, 'financeCfg', [83001, 82001, 82002]],
    [cookCfg, 'cookCfg', [72001, 72002, 72003]],
    [add_mood_porbability, 'add_mood_porbability', [1, 2, 3, 4, 5]],
    [library_booksCfg, 'library_booksCfg', [10201]],
];

/** Checks that the rows in `required` exist: the rules look them up by id. */
export const knownRowsExist: Check = function* ({ sources }) {
    for (const [type, name, ids] of required) {
        const rows = sources.tables.find((table) => table.type === type)?.rows ?? [];
        for (const id of ids)
            if (!rows.some((row) => row.id === id))
                yield `${name}: the row ${id} must exist, because the rules look it up`;
    }
};

const skillEvents: Record<number, string> = {
    101001: 'fundamentalsOfMathematics',
    101002: 'mathematicalLogic',
    101003: 'proofTheory',
    101004: 'theBasisOfLiterature',
    101005: 'literaryTheory',
    101006: 'aestheticsOfLiteratureAndArt',
    101007: 'haveAnAgileImagination',
    101008: 'successInLearning',
    101009: 'beWealthyInKnowledge',
    101010: 'hawkEye',
    101011: 'quickWithTheirHands',
    102001: 'ableAndEfficient',
    102002: 'famousSchoolAndTeacher',
    103001: 'skillComesFromPractice',
    103002: 'deliciousFood',
};

export const staffCanBeHired: Check = function* (school) {
    const skills = new Map(school.rowsOf(skillCfg).map(({ id, eventName }) => [id, eventName]));
    for (const [id, event] of Object.entries(skillEvents)) {
        if (skills.get(Number(id)) !== event) yield `skillCfg ${id}: its eventName must be "${event}"`;
    }
    const offers = [
        { name: 'subjectCfg', rows: school.rowsOf(subjectCfg), max: 3 },
        { name: 'financeCfg', rows: school.rowsOf(financeCfg), max: 1 },
        { name: 'cookCfg', rows: school.rowsOf(cookCfg), max: 1 },
    ];
    for (const { name, rows, max } of offers) {
        for (const { id, skill } of rows) {
            for (const each of skill) if (!skills.has(each)) yield `${name} ${id}: there is no skill ${each}`;
            if (skill.length > max)
                yield `${name} ${id}: only one skill is allowed; two make the work slower instead of faster`;
        }
        for (const weight of ['weight', 'adWeight'] as const) {
            const drawn = rows.filter((row) => row[weight] > 0).length;
            if (drawn < 4)
                yield `${name}: ${drawn} rows have a ${weight}; a draw of three needs at least four to choose from`;
        }
    }
};

/** Number of questions that the quiz must have, with ids from 1. */
const questionCount = 799;

export const quizIsComplete: Check = function* (school) {
    const questions = school.rowsOf(RewardQA);
    const ids = new Set(questions.map(({ taskID }) => taskID));
    for (let id = 1; id <= questionCount; id++)
        if (!ids.has(id)) yield `RewardQA: question ${id} of ${questionCount} is missing`;
    for (const { taskID, option1, option2 } of questions) {
        if (option1 === option2) yield `RewardQA ${taskID}: both answers are "${option1}"`;
    }
};
