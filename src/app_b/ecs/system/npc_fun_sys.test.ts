import { NpcType } from 'app_b/constant/npc_con';
import { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { ByUsedC } from 'app_b/ecs/component/lineup_fun_c';
import {
    NpcBehaviorEndCmdC,
    NpcCreateCmdC,
    NpcDestroyCmdC,
    NpcExpressionCmdC,
    NpcKnowledgeDirtyCmdC,
    NpcMoodShowC,
    NpcStopClassCmdC,
    NpcTotalMoodC,
} from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC, NpcMoodC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC, NpcStoreFreeDataC, NpcStoreMoodC } from 'app_b/ecs/component/npc_store_c';
import { TipShowCmdC } from 'app_b/ecs/component/scene_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC, KnowledgeC, MarketMoneyC } from 'app_b/ecs/component/school_store_c';
import { EconomyC, EmotionControlC } from 'app_b/scene/component/school_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { findStranded } from 'content/school/audit';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, describe, expect, test } from 'vitest';
import { PositionC } from 'zu_common/scene/component/common';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity } from 'zu_utils/util/ecs';

let school: School;
const eidOf = (uname: string) => school.world.single(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
const dataOf = (uname: string) => school.world.fetchData(Entity, NpcFreeDataC).get(eidOf(uname));
const namesOf = (type: number) =>
    [...school.world.single(NpcStoreC).getNpcMap()].filter((entry) => entry[1] === type).map(([name]) => name);
const create = (type: number, cfgId?: number, ...rest: [at?: number[], uname?: string, enrolled?: boolean]) => {
    const command = school.world.single(NpcCreateCmdC);
    command.createNpcInitInfo.cfgId = cfgId;
    command.createNpc(null, type, ...rest);
};

describe('in a new school', () => {
    beforeEach(async () => {
        school = await openSchool({ begin: beginNewSchool });
    });

    test('the first students are those of the guide', () => {
        create(NpcType.stu);
        create(NpcType.stu);
        expect(namesOf(NpcType.stu)).toEqual(['school01$p_mod_student011', 'school01$p_mod_student022']);
        const positions = school.world.fetchData(Entity, PositionC);
        expect(namesOf(NpcType.stu).map((name) => positions.get(eidOf(name))?.value[0])).toEqual([22, 16]);
    });

    test('a counter exists as long as its clerk', () => {
        const counter = 'school01$fin01$lineup_byused02';
        const stands = () => school.world.fetchData(Entity, ByUsedC).get(eidOf(counter)) !== undefined;
        expect(stands()).toBe(false);
        create(NpcType.fin, 83001);
        expect(stands()).toBe(true);
        school.world.single(NpcDestroyCmdC).info = { npcType: NpcType.fin };
        expect(stands()).toBe(false);
    });
});

describe('a character', () => {
    beforeEach(async () => {
        school = await openSchool();
    });

    test('that is hired again starts anew, although its saved data still exists', () => {
        const [, , dismissed] = namesOf(NpcType.che);
        const row = Number(dataOf(dismissed)?.getFreeData('cfgId'));
        dataOf(dismissed)?.setSpecial('onGuide', true);
        school.world.single(NpcDestroyCmdC).info = { uname: dismissed };
        expect(school.world.single(NpcStoreFreeDataC).get(dismissed)?.get('cfgId')).toBeDefined();
        create(NpcType.che, row);
        expect(namesOf(NpcType.che)).toContain(dismissed);
        expect(dataOf(dismissed)?.getSpecialState('onGuide')).toBeFalsy();
    });

    test('that is hired looks like its portrait, also after a restart', () => {
        create(NpcType.tea, 93012);
        const name = namesOf(NpcType.tea).at(-1)!;
        expect(name).toMatch(/^school01\$p_mod_hired93012\d+$/);
        const idx = school.world.single(NpcStoreC).npcNum.get(NpcType.tea);
        school.world.single(NpcDestroyCmdC).info = { uname: name };
        create(NpcType.tea, undefined, undefined, name);
        expect(eidOf(name)).toBeGreaterThan(0);
        expect(school.world.single(NpcStoreC).npcNum.get(NpcType.tea)).toEqual(idx);
    });

    test('that is restored keeps name, place and post, but no interrupted activity', () => {
        const [uname] = namesOf(NpcType.tea);
        const before = new Map(dataOf(uname)?.getAllFreeData());
        dataOf(uname)?.setSpecial('onGuide', true);
        school.world.single(NpcDestroyCmdC).info = { uname };
        create(NpcType.tea, undefined, [20, 0, 15], uname);
        expect(dataOf(uname)?.getAllFreeData()).toEqual(before);
        expect(dataOf(uname)?.getSpecialState('onGuide')).toBe(false);
        expect(school.world.fetchData(Entity, PositionC).get(eidOf(uname))?.value).toEqual([20, 0, 15]);
        expect(
            school.world
                .single(NpcStoreC)
                .npcNum.get(NpcType.tea)
                ?.filter((idx) => idx === 1),
        ).toHaveLength(1);
    });

    test('that is removed loses its saved data and frees its number', () => {
        school.world.single(NpcDestroyCmdC).info = { npcType: NpcType.stu };
        expect(namesOf(NpcType.stu)).toEqual([]);
        expect(
            [...school.world.single(NpcStoreFreeDataC).tempData.keys()].filter((name) => name.includes('student')),
        ).toEqual([]);
        expect(school.world.single(NpcStoreC).npcNum.get(NpcType.stu)).toEqual([]);
        create(NpcType.par);
        const parent = school.world.single(PreferbEntytyIndex).getEntryByUname('school01$p_mod_teacher021');
        school.world.single(NpcDestroyCmdC).info = { npcType: NpcType.par };
        expect(eidOf('school01$p_mod_teacher021')).toBe(parent);
        school.world.single(NpcDestroyCmdC).info = { eid: parent };
        expect(school.world.single(NpcStoreC).npcNum.get(NpcType.par)).toEqual([]);
    });
});

describe('a student who has', () => {
    let student: number;
    const end = (state: string, success = true) =>
        school.world.single(NpcBehaviorEndCmdC).set({ eid: student, state, success });
    const mood = () => school.world.fetchData(Entity, NpcMoodC).get(student)!;

    beforeEach(async () => {
        school = await openSchool();
        [student] = namesOf(NpcType.stu).map(eidOf);
        Object.assign(school.world.single(EconomyC).getAllEconomyInfo().income.random, {
            consumer: 5,
            extra: 3,
            tuition: 20,
        });
        mood().setMood(-50);
    });

    test('eaten pays and is happier; one without a meal only looks angry', () => {
        const money = school.world.single(CurrencyStoreC).hasCurrency();
        end('eat_used');
        // The skill of the cook adds two.
        expect(school.world.single(CurrencyStoreC).hasCurrency() - money).toBe(7);
        expect(school.world.single(TipShowCmdC).getInfo()?.tips).toBe('+7');
        expect(mood().getMood()).toBe(90);
        end('eat_used', false);
        expect(school.world.single(NpcMoodShowC).getShowInfo()).toEqual({ id: student, value: expect.any(Number) });
        expect(mood().getMood()).toBe(90);
        expect(school.world.single(NpcExpressionCmdC).getExpression()).toMatchObject({ eid: student, state: 'angry' });
    });

    test('enrolled pays the tuition, and more if a clerk praises the school', () => {
        const money = school.world.single(CurrencyStoreC).hasCurrency();
        school.world.single(SchoolSkillC).setOtherSkill(102002, ['famousSchoolAndTeacher']);
        end('enrolment');
        expect(school.world.single(CurrencyStoreC).hasCurrency() - money).toBe(30);
    });

    test('shopped pays at the till and makes another student go shopping', () => {
        const states = school.world.fetchData(Entity, BehaviorState);
        const friend = eidOf(namesOf(NpcType.stu)[1]);
        states.get(friend)?.set('go_rest');
        const money = school.world.single(CurrencyStoreC).hasCurrency();
        end('shop_used');
        expect([
            school.world.single(MarketMoneyC).colletMoney,
            school.world.single(CurrencyStoreC).hasCurrency(),
        ]).toEqual([3, money]);
        expect(states.get(friend)?.get()).toBe('go_shop');
        expect(mood().getMood()).toBe(51);
    });

    test('run away counts in the class again after the next lesson', () => {
        const roll = () => school.world.single(KnowledgeC).stuNum.get('school01$cla01') ?? [];
        const before = roll().length;
        school.world.single(NpcKnowledgeDirtyCmdC).info = { eid: student, add: false };
        expect(roll()).toHaveLength(before - 1);
        end('class_sit');
        end('class_sit');
        expect([roll().length, roll().includes(student)]).toEqual([before, true]);
    });

    test('finished a lesson has learned, and changes its mood soon afterwards', () => {
        const { total } = school.world.single(KnowledgeC);
        end('class_sit');
        expect(school.world.single(KnowledgeC).total).toBeGreaterThan(total);
        expect(mood().getMood()).toBe(50);
        const furniture = school.world.single(EmotionControlC).getClassDeduction('school01$cla01');
        school.world.single(DecorationStoreC).facilitiesLockSuccess('school01$cla01$cla01_aircon', 'claaircon_2', 2);
        expect(school.world.single(EmotionControlC).getClassDeduction('school01$cla01')).toBeGreaterThan(furniture);
        school.run(62.5 * (272 - 198));
        expect(mood().getMood()).toBeLessThan(50);
        expect(school.world.single(NpcStoreMoodC).get(namesOf(NpcType.stu)[0])).toBe(Math.trunc(mood().getMood()));
    });

    test('a very low mood may start a strike, and counts in the average mood of the school', () => {
        mood().setMood(-31);
        expect(school.world.single(NpcStopClassCmdC).getId()).toBe(student);
        expect(school.world.single(NpcTotalMoodC).info).toBeCloseTo((39 * 100 + 19) / 40, 1);
    });

    test('a low mood still counts in the average mood of the school after a restart', async () => {
        for (const uname of namesOf(NpcType.stu))
            school.world.fetchData(Entity, NpcMoodC).get(eidOf(uname))?.setMood(-50);
        school.run(62.5 * 60);
        expect(school.world.single(NpcTotalMoodC).info).toBeLessThan(60);
        school = await openSchool({ save: school.save });
        expect(school.world.single(NpcTotalMoodC).info).toBeLessThan(60);
    });
});

test('a student who waited for a desk that is built continues with the day after a restart', async () => {
    school = await openSchool();
    const [uname] = namesOf(NpcType.stu);
    dataOf(uname)?.setSpecial('notDesk', true);
    school.world.single(GlobalSchoolState).set('class_break');
    school.run(62.5);
    school = await openSchool({ save: school.save });
    expect(findStranded(school.world)).toEqual([]);
    expect(dataOf(uname)?.getSpecialState('notDesk')).toBe(false);
});
