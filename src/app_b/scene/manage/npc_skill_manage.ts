import { floatOperation } from 'app_a/util/tool';
import type { skillCfg } from 'app_b/cfg/skill/skillCfg.struct';
import { NpcType } from 'app_b/constant/npc_con';
import type { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import type { NpcAttrC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import type { AcheveBindClassC, SubjectBonus } from 'app_b/ecs/component/school_fun_c';
import { getSkillCfg } from 'app_b/ecs/utils/cfg_tool';
import { schoolDice } from 'app_b/utils/dice_tool';
import type { Multi } from 'zu_utils/util/ecs';

export interface SkillContext {
    /** The subject of the lesson, or "All". */
    subType: string;
    classRoom: string;
    freedata: Multi<NpcFreeDataC>;
    npcType: Multi<NpcTypeC>;
    npcAttr: Multi<NpcAttrC>;
    achevement: AcheveBindClassC;
    /** Set to calculate the values for the appointment screen, where every subject counts and every chance succeeds. */
    isShow?: boolean;
    /** Behaviour state of a student. */
    behaviorState?: string | null;
}

type Skill = (context?: SkillContext) => number | boolean;

/** Knowledge of a classroom's teachers. Missing teachers have no entry. */
interface Teachers {
    Chinese?: number;
    Math?: number;
    master?: number;
}

/** Returns the classroom's bonuses that a skill changes, if any. */
type Lesson = (teachers: Teachers, value: number) => Partial<SubjectBonus> | undefined;

let rows: ReturnType<typeof getSkillCfg> = new Map();

/** Values of a skill that is no longer in the table. Employees may still have such a skill, but it has no effect. */
const REMOVED_SKILL: Pick<skillCfg, 'subType' | 'value' | 'parameter'> = { subType: [], value: 0, parameter: 0 };
const rowOf = (id: number) => rows.get(id) ?? REMOVED_SKILL;
const strength = (id: number) => Math.abs(rowOf(id).value);
const share = (know: number | undefined, value: number) => floatOperation(know ?? 0, Math.abs(value), 'mul');
const succeeds = ({ parameter }: { parameter: number }) => schoolDice().life.nextFloat(0, 1) < parameter;

function findTeachers({ classRoom, freedata, npcType, npcAttr }: SkillContext): Teachers {
    const teachers: Teachers = {};
    for (const [eid, { ftype }] of npcType.iter()) {
        if (ftype !== NpcType.tea) continue;
        const data = freedata.get(eid);
        if (data?.getFreeData('classRoom') !== classRoom) continue;
        const know = npcAttr.get(eid)?.getAttr('know') ?? 0;
        const subject = data.getFreeData('subject');
        if (subject === 'Chinese' || subject === 'Math') teachers[subject] = know;
        if (data.getFreeData('master')) teachers.master = know;
    }
    return teachers;
}

/** Creates a class master's skill, which changes the bonuses of lessons in the master's classroom. */
const lesson =
    (id: number, bonusOf: Lesson, byChance = false): Skill =>
    (context) => {
        if (!context) return 0;
        const { achevement, classRoom, isShow = false, subType } = context;
        const row = rowOf(id);
        if (!isShow && (!row.subType.includes(subType) || (byChance && !succeeds(row)))) return 0;
        const bonus = bonusOf(findTeachers(context), row.value);
        if (bonus) {
            achevement.setClassInfo(classRoom, { ...achevement.getClassInfo(classRoom, isShow), ...bonus }, isShow);
        }
        return 0;
    };

const luckyLesson = (id: number, bonusOf: Lesson) => lesson(id, bonusOf, true);

/** Creates a skill that notices, with some probability, that a student is in this state. */
const notices =
    (id: number, state: string): Skill =>
    (context) =>
        context?.behaviorState === state && succeeds(rowOf(id));

const skills = {
    fundamentalsOfMathematics: lesson(101001, ({ Math }, v) => (Math === undefined ? undefined : { math: v })),
    mathematicalLogic: luckyLesson(101002, ({ Math, master }, v) =>
        Math === undefined || master === undefined ? undefined : { math: share(master, v) },
    ),
    proofTheory: luckyLesson(101003, ({ Math }, v) => (Math === undefined ? undefined : { math: share(Math, v) })),
    theBasisOfLiterature: lesson(101004, ({ Chinese }, v) => (Chinese === undefined ? undefined : { chinese: v })),
    literaryTheory: luckyLesson(101005, ({ Chinese, master }, v) =>
        Chinese === undefined || master === undefined ? undefined : { chinese: share(master, v) },
    ),
    aestheticsOfLiteratureAndArt: luckyLesson(101006, ({ Chinese }, v) =>
        Chinese === undefined ? undefined : { chinese: share(Chinese, v) },
    ),
    haveAnAgileImagination: lesson(101007, (_teachers, v) => ({ chinese: v, math: v })),
    successInLearning: lesson(101008, ({ master }, v) =>
        master === undefined ? undefined : { chinese: share(master, v), math: share(master, v) },
    ),
    beWealthyInKnowledge: lesson(101009, ({ Chinese, Math }, v) => ({
        ...(Chinese !== undefined && { chinese: share(Chinese, v) }),
        ...(Math !== undefined && { math: share(Math, v) }),
    })),
    hawkEye: notices(101010, 'doze_off'),
    quickWithTheirHands: notices(101011, 'play_truant'),
    ableAndEfficient: () => floatOperation(1, strength(102001), 'sub'),
    famousSchoolAndTeacher: () => rowOf(102002).value,
    skillComesFromPractice: () => floatOperation(1, strength(103001), 'sub'),
    deliciousFood: () => rowOf(103002).value,
} satisfies Record<string, Skill>;

/** Effects of the staff's skills, by `eventName` in the skill table. */
export const NpcSkillList = {
    ...skills,

    init() {
        rows = getSkillCfg();
    },

    clearBuff(classRoom: string, achevement: AcheveBindClassC) {
        achevement.setClassInfo(classRoom, { chinese: 0, math: 0 });
    },
};

export const findSkill = (eventName: string): Skill | undefined => (skills as Record<string, Skill>)[eventName];

/** Returns what a skill of a chef or clerk adds to an amount; 0 if no employee has it. */
export function addedBySkill(school: SchoolSkillC, id: number): number {
    const [first] = school.getOtherSkill(id) ?? [];
    return Number(findSkill(first)?.() ?? 0);
}

/** Returns the factor by which a skill of chefs or clerks changes a duration; 1 if no employee has it. */
export const scaledBySkill = (school: SchoolSkillC, id: number): number =>
    (school.getOtherSkill(id) ?? []).reduce((factor, name) => factor * Number(findSkill(name)?.() ?? 1), 1);
