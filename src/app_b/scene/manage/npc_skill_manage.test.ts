import { NpcType } from 'app_b/constant/npc_con';
import { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { NpcAttrC, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { AcheveBindClassC } from 'app_b/ecs/component/school_fun_c';
import { getSkillCfg } from 'app_b/ecs/utils/cfg_tool';
import { openEmptySchool } from 'app_b/utils/places.fixture';
import { beforeAll, describe, expect, it } from 'vitest';
import { Entity, Multi } from 'zu_utils/util/ecs';
import { addedBySkill, findSkill, NpcSkillList, scaledBySkill } from './npc_skill_manage';

const room = 'school01$cla01';

/** Creates the context of a skill for a classroom with these teachers. */
function teach(teachers: { subject?: string; master?: boolean; know: number }[], subType = 'All', isShow = true) {
    const context = {
        subType,
        classRoom: room,
        freedata: new Multi(Entity, NpcFreeDataC),
        npcType: new Multi(Entity, NpcTypeC),
        npcAttr: new Multi(Entity, NpcAttrC),
        achevement: new AcheveBindClassC(),
        isShow,
    };
    for (const [eid, { know, ...data }] of teachers.entries()) {
        const attributes = new NpcAttrC();
        attributes.setAttr('know', know);
        context.freedata.insert(eid, new NpcFreeDataC(new Map(Object.entries({ classRoom: room, ...data }))));
        context.npcType.insert(eid, new NpcTypeC(NpcType.tea));
        context.npcAttr.insert(eid, attributes);
    }
    return context;
}

const maths = { subject: 'Math', know: 20 };
const chinese = { subject: 'Chinese', know: 30 };
const master = { subject: 'Chinese', master: true, know: 30 };

beforeAll(() => {
    openEmptySchool();
    NpcSkillList.init();
});

const strengthOf = (name: string) => [...getSkillCfg().values()].find(({ eventName }) => eventName === name)!.value;

describe('the bonuses that are shown when a class master is appointed', () => {
    it.each<[string, Parameters<typeof teach>[0], (v: number) => { chinese?: number; math?: number }]>([
        ['fundamentalsOfMathematics', [maths], (v) => ({ math: v })],
        ['fundamentalsOfMathematics', [chinese], () => ({})],
        ['mathematicalLogic', [maths, master], (v) => ({ math: 30 * v })],
        ['mathematicalLogic', [maths, chinese], () => ({})],
        ['proofTheory', [maths], (v) => ({ math: 20 * v })],
        ['theBasisOfLiterature', [chinese], (v) => ({ chinese: v })],
        ['literaryTheory', [master], (v) => ({ chinese: 30 * v })],
        ['aestheticsOfLiteratureAndArt', [maths, chinese], (v) => ({ chinese: 30 * v })],
        ['haveAnAgileImagination', [], (v) => ({ chinese: v, math: v })],
        ['successInLearning', [master, maths], (v) => ({ chinese: 30 * v, math: 30 * v })],
        ['beWealthyInKnowledge', [maths], (v) => ({ math: 20 * v })],
        ['beWealthyInKnowledge', [maths, chinese], (v) => ({ math: 20 * v, chinese: 30 * v })],
    ])('%s with %j', (name, teachers, bonusOf) => {
        const context = teach(teachers);
        context.achevement.setClassInfo(room, { chinese: 1, math: 2 });
        expect(findSkill(name)!(context)).toBe(0);
        const { chinese: c, math } = { chinese: 1, math: 2, ...bonusOf(Math.abs(strengthOf(name))) };
        expect(context.achevement.getClassInfo(room).chinese).toBeCloseTo(c);
        expect(context.achevement.getClassInfo(room).math).toBeCloseTo(math);
        expect(context.achevement.getClassInfo(room, false)).toEqual({ chinese: 0, math: 0 });
    });
});

it('a lesson gains only from skills for its subject', () => {
    const name = 'haveAnAgileImagination';
    const { subType } = [...getSkillCfg().values()].find(({ eventName }) => eventName === name)!;
    for (const subject of [...subType, 'Sleeping']) {
        const context = teach([], subject, false);
        findSkill(name)!(context);
        const bonus = subType.includes(subject) ? strengthOf(name) : 0;
        expect(context.achevement.getClassInfo(room, false).math).toBe(bonus);
    }
});

it('chefs and clerks add and save time while they have a skill; an empty list is none', () => {
    const school = new SchoolSkillC();
    expect([addedBySkill(school, 103002), scaledBySkill(school, 102001)]).toEqual([0, 1]);
    school.setOtherSkill(103002, ['deliciousFood']);
    school.setOtherSkill(102001, ['ableAndEfficient']);
    expect(addedBySkill(school, 103002)).toBe(strengthOf('deliciousFood'));
    expect(scaledBySkill(school, 102001)).toBeCloseTo(1 - Math.abs(strengthOf('ableAndEfficient')));
    school.setOtherSkill(103002, []);
    school.setOtherSkill(102001, []);
    expect([addedBySkill(school, 103002), scaledBySkill(school, 102001)]).toEqual([0, 1]);
});

it('a skill that is no longer in the tables has no effect', () => {
    const school = new SchoolSkillC();
    school.setOtherSkill(102001, ['ableAndEfficient']);
    school.setOtherSkill(102002, ['famousSchoolAndTeacher', 'nobodyKnows']);
    const table = getSkillCfg() as Map<number, unknown>;
    const rows = [...table];
    table.clear();
    const context = teach([master]);
    findSkill('successInLearning')?.(context);
    expect([scaledBySkill(school, 102001), addedBySkill(school, 102002)]).toEqual([1, 0]);
    expect(context.achevement.getClassInfo(room)).toEqual({ chinese: 0, math: 0 });
    for (const [id, row] of rows) table.set(id, row);
});
