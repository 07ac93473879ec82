import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcBehaviorEndCmdC, NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    BuffCmdSingle,
    BuffUpdataCmdSingle,
    CardCmdSingle,
    DoubleProfitCmdC,
    RefreshRecruitCmdC,
} from 'app_b/ecs/component/school_cmd_c';
import { ContinuedCreateTimeCmdC } from 'app_b/ecs/component/school_fun_c';
import {
    CurrencyStoreC,
    DoubleProfitBuffC,
    NewBieStepStorC,
    StuEnrollStoreC,
} from 'app_b/ecs/component/school_store_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { AdBuffC, BuffC } from 'app_b/scene/component/buff_c';
import { CardInfoSingle, RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { Office } from 'content/school/office';
import { type Device, openSchool, type School } from 'content/school/open';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import { Entity } from 'zu_utils/util/ecs';
import { SchoolRecruitSys } from './school_recruit_sys';

let school: School;

beforeEach(async () => {
    school = await openSchool();
});

const until = (second: number) => {
    while (school.world.single(TimelineC).schoolTimeInfo.sec !== second) school.run(62.5 / 4);
};

const stateOf = (uname: string) =>
    school.world
        .fetchData(Entity, BehaviorState)
        .get(byNamegetRealEid(uname) ?? 0)
        ?.get();

/** Returns the seconds at which characters of a type arrive while the clock runs from `from` to `to`. */
function arrivals(type: number, from: number, to: number) {
    const seconds: number[] = [];
    const timeline = school.world.single(TimelineC);
    school.world.fetchSingle(NpcCreateCmdC)?.addModifyListener(() => {
        if (school.world.single(NpcCreateCmdC).info?.npcType === type) seconds.push(timeline.schoolTimeInfo.sec);
    });
    for (let sec = from; sec <= to; sec++) timeline.updateTime(sec, 0, 0);
    return seconds;
}

describe('in a game that was closed at noon', () => {
    const closeAt = async (second: number) => {
        until(second);
        school.world.single(PauseSingle).isPause = true;
        await new Promise((resolve) => setTimeout(resolve));
        school = await openSchool({ save: school.save });
        expect(school.world.single(TimelineC).schoolTimeInfo.sec).toBe(second);
    };

    test('no student stands still until the next lesson', async () => {
        await closeAt(380);
        until(385);
        const students = [...school.world.single(NpcStoreC).getNpcMap()].filter(([, type]) => type === NpcType.stu);
        expect(students.filter(([uname]) => stateOf(uname) === null)).toEqual([]);
    });

    test('students who have eaten do not eat and pay again', async () => {
        await closeAt(400);
        const ends = school.world.single(NpcBehaviorEndCmdC);
        const meals: number[] = [];
        school.world.fetchSingle(NpcBehaviorEndCmdC)?.addModifyListener(() => {
            const { state, eid } = ends.get() ?? {};
            if (state === 'eat_used') meals.push(eid!);
        });
        until(419);
        expect(meals).toEqual([]);
    });
});

describe('enrolment', () => {
    const open = (second: number) => {
        school.world.single(TimelineC).schoolTimeInfo.sec = second;
        school.world.single(ContinuedCreateTimeCmdC).start();
    };

    test('lets students come at random intervals until there are enough, or until it is closed', () => {
        open(301);
        expect(school.world.single(StuEnrollStoreC).maxStuNum).toBe(8);
        school.world.single(StuEnrollStoreC).maxStuNum = 3;
        const seconds = arrivals(NpcType.stu, 302, 419);
        expect(seconds[0]).toBe(302);
        expect(seconds).toHaveLength(3);
        const gaps = seconds.slice(1).map((second, i) => second - seconds[i]);
        expect(gaps.every((gap) => gap >= 11 && gap <= 33)).toBe(true);
        open(495);
        expect(arrivals(NpcType.stu, 496, 530)).toEqual([]);
        school.world.single(ContinuedCreateTimeCmdC).end();
        expect(school.world.single(StuEnrollStoreC)).toMatchObject({ dirty: false, nextTime: 0, maxStuNum: 0 });
    });

    test.each([
        [5, [227, 249, 271, 293]],
        [15, []],
    ])('follows the first guide at its step %i', (step, expected) => {
        Object.assign(school.world.single(NewBieStepStorC), { isNewbie: true, step });
        open(226);
        expect(arrivals(NpcType.stu, 227, 299)).toEqual(expected);
        expect(school.world.single(StuEnrollStoreC).nextCreatePar).toBe(227);
    });

    describe('without a clerk', () => {
        const bringNewcomer = () => {
            const roster = school.world.single(NpcStoreC);
            const known = new Set(roster.getNpcMap().keys());
            school.world.single(NpcCreateCmdC).createNpc('go_enrolment', NpcType.stu);
            return [...roster.getNpcMap().keys()].find((uname) => !known.has(uname))!;
        };

        beforeEach(() => {
            const [clerk] = [...school.world.single(NpcStoreC).getNpcMap()].find(([, type]) => type === NpcType.fin)!;
            new Office(school.world).dismiss(clerk);
        });

        test('a newcomer doesn’t become a student by waiting over night', () => {
            until(690);
            const newcomer = bringNewcomer();
            until(240);
            expect(stateOf(newcomer)).toBe('go_lineup');
        });

        test('a newcomer who was sent home by the bell goes home, also when the game is closed meanwhile', async () => {
            until(620);
            const newcomer = bringNewcomer();
            until(646);
            await new Promise((resolve) => setTimeout(resolve));
            expect(stateOf(newcomer)).toBe('go_schoolgate');
            school = await openSchool({ save: school.save });
            until(674);
            expect(school.world.single(NpcStoreC).getNpcMap().has(newcomer)).toBe(false);
        });
    });
});

describe('the talent market', () => {
    test('draws three different candidates by weight, without those who already work here', () => {
        const rows = [...getSubjectCfg(NpcType.tea).values()];
        const refresh = school.world.single(RefreshRecruitCmdC);
        const teachers = [93012, 92001, 92004, 92003, 92002, 91001, 92005, 91003, 93002, 93001];
        for (let i = 0; i < 50; i++) {
            refresh.info = { type: NpcType.tea, isAd: i % 2 === 0 };
            const list = school.world.single(RecruitListStoreC).info.get(NpcType.tea)!;
            expect(new Set(list).size).toBe(3);
            for (const id of list) {
                expect(teachers).not.toContain(id);
                expect(rows.find((row) => row.id === id)?.[i % 2 ? 'weight' : 'adWeight']).toBeGreaterThan(0);
            }
            school.run(1);
        }
    });

    test('keeps its lists while the game is closed, since the guide names people from them', async () => {
        const save: Device = new Map();
        school = await openSchool({ save });
        school.world.single(RefreshRecruitCmdC).info = { type: NpcType.che, isAd: false };
        school.run(1);
        const left = () =>
            [...school.world.single(RecruitListStoreC).time.values()].map((time) => Math.round(time / 3600));
        const before = left();
        await new Promise((resolve) => setTimeout(resolve));
        const later = performance.now() + 13 * 3600 * 1000;
        const clock = vi.spyOn(performance, 'now').mockReturnValue(later);
        school = await openSchool({ save });
        clock.mockRestore();
        expect(left()).toEqual(before);
    });

    test('offers fewer candidates if there are no more', () => {
        const rows = [
            { id: 1, weight: 5, adWeight: 0 },
            { id: 2, weight: 0, adWeight: 1 },
            { id: 3, weight: 1, adWeight: 0 },
        ];
        const lists = school.world.single(RecruitListStoreC);
        new SchoolRecruitSys().weightCalculation(NpcType.che, rows, lists, school.world.single(RandomC).info, false);
        expect([...lists.info.get(NpcType.che)!].sort()).toEqual([1, 3]);
    });
});

describe('lasting effects', () => {
    test('an advertisement doubles the income for 200 seconds', () => {
        school.world.single(DoubleProfitCmdC).trigger();
        const timeline = school.world.single(TimelineC);
        for (let i = 0; i < 199; i++) timeline.updateTime(200, 0, 0);
        expect([school.world.single(DoubleProfitBuffC).lastTime, school.world.single(AdBuffC).state]).toEqual([
            1,
            true,
        ]);
        timeline.updateTime(200, 0, 0);
        expect([school.world.single(DoubleProfitBuffC).state, school.world.single(AdBuffC).state]).toEqual([
            false,
            false,
        ]);
    });

    test('a card does what its row says as soon as the player owns it', () => {
        const money = () => school.world.single(CurrencyStoreC).hasCurrency();
        const before = money();
        school.world.single(BuffCmdSingle).setInfo(6, null);
        expect(money()).toBe(before);
        school.world.single(CardInfoSingle).setCardInfo(1040, { num: 1, level: 2 });
        school.world.single(BuffUpdataCmdSingle).info = 1040;
        expect(school.world.single(BuffC).get(6)).toMatchObject([
            { eventName: 'addMoney', probability: 1, money: 200 },
        ]);
        school.world.single(BuffCmdSingle).setInfo(6, null);
        expect(money()).toBe(before + 200);
    });

    test('a card with more pieces than its last level needs keeps its effect after a restart', async () => {
        school.world.single(CardCmdSingle).info = { aid: 20_400, num: 999 };
        expect(school.world.single(CardInfoSingle).getCardInfo().get(1040)?.level).toBe(6);
        until(346);
        await new Promise((resolve) => setTimeout(resolve));
        school = await openSchool({ save: school.save });
        expect(school.world.single(BuffC).get(6)).toMatchObject([{ eventName: 'addMoney', money: 1000 }]);
    });

    test('a school that is closed during a lesson continues with the same subject', async () => {
        const { save } = school;
        const { schoolTimeInfo } = school.world.single(TimelineC);
        // The last lesson of the second day is Chinese, unlike the one before.
        while (schoolTimeInfo.day < 2 || schoolTimeInfo.sec < 425) school.run(62.5);
        const subject = SubjectManage.getCurrSubject();
        await new Promise((resolve) => setTimeout(resolve));
        SubjectManage.setSubject('nothing');
        school = await openSchool({ save });
        expect(SubjectManage.getCurrSubject()).toBe(subject);
    }, 30_000);
});
