import { AUTO_INCREACE } from 'app_b/cfg/basics/basics.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { FlyersEventCmdC, GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import {
    FlyersResultC,
    GlobalSchoolState,
    GraduationNumC,
    SalaryStoreC,
    SkippingNightCmdC,
} from 'app_b/ecs/component/school_fun_c';
import { GraduationShowC, SendMoneyState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, FlyersC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { Entity } from 'zu_utils/util/ecs';
import { setNextShowTime } from './advertisement_npc_sys';

const buttons = vi.hoisted(() => ({ createBtn: vi.fn(), closeBtn: vi.fn() }));
vi.mock('app_b/scene/manage/right_popbtn_manage', () => ({ RightBtnManage: buttons }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({
    EffectSceneModelManage: { clockbeat() {}, clearClock() {} },
}));

let school: School;

beforeEach(async () => {
    vi.clearAllMocks();
    school = await openSchool();
});

const money = () => school.world.single(CurrencyStoreC).hasCurrency();
const rest = () => new Promise((resolve) => setTimeout(resolve));

/** Advances the clock second by second to this time of day. */
function tickTo(second: number, day = school.world.single(TimelineC).schoolTimeInfo.day) {
    const timeline = school.world.single(TimelineC);
    const time = timeline.schoolTimeInfo;
    while (time.sec !== second || time.day !== day) {
        if (time.sec < 720) timeline.updateTime(time.sec + 1, 0, 0);
        else timeline.updateTime(1, time.day + 1, 0);
    }
}

function setTime(ter: number, day: number, sec: number) {
    Object.assign(school.world.single(TimelineC).schoolTimeInfo, { ter, day, sec });
}

describe('flyers', () => {
    test('come by themselves while there are few', () => {
        const flyers = school.world.single(FlyersC);
        flyers.totalNum = 15;
        for (let i = 0; i < AUTO_INCREACE; i++) tickTo(school.world.single(TimelineC).schoolTimeInfo.sec + 1);
        expect(flyers).toMatchObject({ totalNum: 15, autoIncreaceTime: 1 });
        tickTo(school.world.single(TimelineC).schoolTimeInfo.sec + 1);
        expect(flyers.totalNum).toBe(16);
        tickTo(school.world.single(TimelineC).schoolTimeInfo.sec + 1);
        expect(flyers).toMatchObject({ totalNum: 16, autoIncreaceTime: 0 });
    });

    test.each([
        [1, 23, true],
        [1, 24, false],
        [2, 0, false],
    ])('of level %i with %i newcomers in the queue bring a student: %s', (level, waiting, isConvinced) => {
        const line = [...school.world.fetchData(Entity, LineUpC).iter().values()].find(
            ({ typeId }) => typeId === 'fin01_lineup',
        )!;
        line.users = Array.from({ length: waiting }, (_, i) => i + 1);
        const before = school.world.single(FlyersC).recruitNum;
        school.world.single(FlyersEventCmdC).notifyEvent(level, 77);
        expect(school.world.single(FlyersResultC)).toMatchObject({ result: isConvinced, id: 77 });
        expect(school.world.single(FlyersC)).toMatchObject({ totalNum: 15, recruitNum: before + 1 });
    });
});

describe('the exam report', () => {
    test.each([
        [1, 2, false],
        [3, 2, true],
        [2, 4, true],
        [2, 3, false],
    ])('is shown in term %i on day %i: %s', (ter, day, isDue) => {
        setTime(ter, day, 645);
        school.world.single(GlobalSchoolState).set('leave_school');
        expect(school.world.single(GraduationShowC).state).toBe(isDue);
    });

    test('pays a tenth of its points when it is read, and closes in the morning', () => {
        const report = school.world.single(GraduationShowC);
        report.state = true;
        const before = money();
        school.world.single(GraduationCmdC).changeState(95);
        expect([money() - before, report.state]).toEqual([9, false]);
        report.state = true;
        setTime(2, 1, 194);
        tickTo(195);
        expect(report.state).toBe(false);
    });
});

describe('the time away', () => {
    const leave = (minutesAgo: number, frames = 1) => {
        const record = new BonBuffer()
            .writeInt(Date.now() - minutesAgo * 60_000)
            .writeInt(school.world.single(FrameTime).count - frames);
        school.save.set('offline', record.writeInt(0).getBuffer());
    };

    test('excludes the time that is replayed at a restart', async () => {
        leave(4, -1000);
        setTime(2, 4, 659);
        tickTo(661);
        await rest();
        expect(school.world.single(SalaryStoreC).info).toBe(0);
    });

    test.each([
        [2, 2, 4, 0, 0],
        [4, 2, 4, 1, 48],
        [4, 1, 2, 1, 48],
        [4, 2, 2, 1, 0],
    ])(
        'of %i minutes in term %i on day %i costs %i hours of wages and counts %i graduates',
        async (minutes, ter, day, hours, graduates) => {
            leave(minutes);
            const students = school.world.single(NpcStoreC).npcNum.get(NpcType.stu)!;
            students.splice(0, students.length, ...Array.from({ length: 48 }, (_, i) => i + 1));
            setTime(ter, day, 644);
            tickTo(645);
            await rest();
            expect(school.world.single(GraduationNumC).info).toBe(graduates);
            setTime(ter, day, 659);
            leave(minutes);
            school.world.single(SalaryStoreC).info = 0;
            tickTo(661);
            await rest();
            expect(school.world.single(SalaryStoreC).info).toBe(hours * getHourlySpend(school.world.single(EconomyC)));
        },
    );
});

describe('the night', () => {
    const fallAsleep = () => {
        setTime(2, 1, 675);
        school.world.single(GlobalSchoolState).set('night');
        tickTo(676);
    };

    test('can be skipped until the morning', () => {
        fallAsleep();
        expect(buttons.createBtn.mock.calls).toEqual([['skipNight', 'moonAnim', undefined, true]]);
        school.world.single(SkippingNightCmdC).skip(true);
        school.world.single(PauseSingle).speedRate = 60;
        tickTo(195, 2);
        expect(school.world.single(PauseSingle).speedRate).toBe(60);
        tickTo(196, 2);
        expect([school.world.single(PauseSingle).speedRate, school.world.single(SkippingNightCmdC).getState()]).toEqual(
            [1, false],
        );
        expect(buttons.createBtn).toHaveBeenCalledTimes(1);
        expect(buttons.closeBtn).toHaveBeenCalledWith('skipNight');
    });

    test('is skipped from the moment in which school is over', () => {
        setTime(2, 1, 646);
        school.world.single(SkippingNightCmdC).skip(true);
        school.world.single(PauseSingle).speedRate = 60;
        tickTo(676);
        expect([school.world.single(PauseSingle).speedRate, school.world.single(SkippingNightCmdC).getState()]).toEqual(
            [60, true],
        );
    });

    test('is not offered in the first guide', () => {
        school.world.single(NewBieStepStorC).isNewbie = true;
        fallAsleep();
        expect(buttons.createBtn).not.toHaveBeenCalled();
    });
});

describe('the sponsor', () => {
    const isThere = () => school.world.single(NpcStoreC).npcNum.get(NpcType.rew)!.length > 0;

    test('comes, offers money, and leaves when nobody wants it', () => {
        setTime(2, 2, 260);
        setNextShowTime();
        tickTo(299);
        expect(isThere()).toBe(false);
        tickTo(300);
        expect(isThere()).toBe(true);
        school.world.single(SendMoneyState).state = true;
        expect(buttons.createBtn).toHaveBeenCalledWith('sendMoney', 'moneyAnim', undefined, true);
        tickTo(419);
        expect(school.world.single(SendMoneyState).state).toBe(true);
        tickTo(420);
        expect(school.world.single(SendMoneyState).state).toBe(false);
        expect(buttons.closeBtn).toHaveBeenCalledWith('sendMoney');
    });

    test('continues a pause the next morning if school ends before it is over', () => {
        setTime(2, 2, 630);
        setNextShowTime();
        tickTo(219, 3);
        expect(isThere()).toBe(false);
        tickTo(220, 3);
        expect(isThere()).toBe(true);
    });
});
