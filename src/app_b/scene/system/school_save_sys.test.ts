import { CmdsList } from 'app_a/struct/db_role.struct';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState, LoginMainEndCmdC, UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { SceneMap } from 'app_b/scene/world_init';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { GateWay } from 'zu_common/gateway/index';
import { CmdRecord, FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { BonBuffer } from 'zu_utils/serialization/bon';

let school: School;
let sendAppEvent: (event: string) => void;
beforeEach(async () => {
    const listen = vi.spyOn(ZUSYS.Native.App, 'registerAppLifeListener').mockImplementation((listener) => {
        sendAppEvent = listener;
    });
    school = await openSchool();
    listen.mockRestore();
});

const frameCount = () => school.world.single(FrameTime).count;
const written = () => new Promise((resolve) => setTimeout(resolve));

/** Returns the frames of the stored snapshot and log, and whether the log has any entries. */
async function readDevice() {
    await written();
    const [snapshot, log] = ['snap', 'cmdsave'].map((key) => school.save.get(key) as Uint8Array | undefined);
    const { saveFram, count } = log ? CmdsList.bonDecode(new BonBuffer(log)) : { saveFram: 0, count: 0 };
    return [snapshot ? new BonBuffer(snapshot).readInt() : 0, saveFram, count > 0];
}

const give = () => {
    school.world.single(RefreshRecruitCmdC).info = { type: 3, isAd: false };
};
const change = (state: string) => school.world.single(GlobalSchoolState).set(state);

describe('a snapshot', () => {
    test('is taken when the school changes its state, and clears the log', async () => {
        give();
        school.run(1);
        expect(await readDevice()).toEqual([0, frameCount(), true]);
        change('cook_meal');
        school.run(1);
        expect(await readDevice()).toEqual([0, frameCount() - 1, true]);
        change('have_class');
        school.run(2);
        expect(await readDevice()).toEqual([frameCount(), frameCount(), false]);
        expect(school.world.single(CmdRecord).count).toBe(0);
    });

    test.each([{ isNewbie: true }, { libraryStep: 5 }, { middleEaxmStep: 98 }])(
        'waits for the guide: %o',
        async (guide) => {
            Object.assign(school.world.single(NewBieStepStorC), guide);
            change('have_class');
            school.run(2);
            expect((await readDevice())[0]).toBe(0);
        },
    );

    test('waits until the player sees the school', async () => {
        school.world.single(LoginMainEndCmdC).state = false;
        change('have_class');
        school.run(2);
        expect((await readDevice())[0]).toBe(0);
    });

    test('waits for a room that is paid for but not built yet', async () => {
        const { building } = school.world.single(UnlockAreaRoomControlCmdC);
        building.add('school01$cla06');
        change('have_class');
        school.run(100);
        change('class_break');
        school.run(100);
        expect((await readDevice())[0]).toBe(0);
        building.clear();
        school.run(10);
        expect((await readDevice())[0]).toBe(frameCount() - 9);
    });

    test('is skipped if a guide has begun while it waited', async () => {
        const { building } = school.world.single(UnlockAreaRoomControlCmdC);
        building.add('school01$cla06');
        change('have_class');
        school.run(2);
        school.world.single(NewBieStepStorC).libraryStep = 1;
        building.clear();
        school.run(2);
        expect((await readDevice())[0]).toBe(0);
        school.world.single(NewBieStepStorC).libraryStep = 99;
        change('class_break');
        school.run(2);
        expect((await readDevice())[0]).toBe(frameCount());
    });
});

describe('the log is written', () => {
    test('whenever the clock is stopped', async () => {
        give();
        pauseFrameTime(true);
        expect(await readDevice()).toEqual([0, frameCount(), true]);
    });

    test('at the end of the frame that stops the clock, with the money earned later in it', async () => {
        const { world } = school;
        const money = world.single(CurrencyStoreC);
        const pause = world.single(PauseSingle);
        // Skips the first frame: it saves any log with entries, so this test could not fail there.
        school.run(1);
        world.fetchSingle(TimelineC)!.addModifyListener(() => {
            pauseFrameTime(true);
            money.changeMoney(500);
        });
        while (!pause.isPause) school.run(1);
        await written();
        const next = await openSchool({ save: school.save });
        expect(next.world.single(CurrencyStoreC).hasCurrency()).toBe(money.hasCurrency());
    });

    test('at once when a command is given while a dialogue holds the clock', async () => {
        pauseFrameTime(true);
        await written();
        const { count } = school.world.single(CmdRecord);
        give();
        await readDevice();
        const log = CmdsList.bonDecode(new BonBuffer(school.save.get('cmdsave') as Uint8Array));
        expect(log.count).toBeGreaterThan(count);
    });

    test('every few seconds, since some browsers write nothing more when the player leaves', async () => {
        vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
        SceneMap.foreStart();
        for (let second = 1; second < 20; second++) {
            school.run(62);
            vi.advanceTimersByTime(1000);
            const [, saved] = await readDevice();
            if (second >= 4) expect(frameCount() - Number(saved)).toBeLessThan(4 * 62);
        }
        vi.useRealTimers();
    });
});

test('the clock stops in the background and continues afterwards, unless a dialogue has stopped it', () => {
    const pause = school.world.single(PauseSingle);
    for (const event of ['onPause', 'onPause']) sendAppEvent(event);
    expect(pause.isPause).toBe(true);
    sendAppEvent('onResume');
    expect(pause.isPause).toBe(false);
    pauseFrameTime(true);
    for (const event of ['onPause', 'onResume']) sendAppEvent(event);
    expect(pause.isPause).toBe(true);
});

test('each step of the first guide is sent to the server, which need not answer', async () => {
    const request = vi.spyOn(GateWay, 'request').mockRejectedValue(new Error('offline'));
    const guide = school.world.single(NewBieStepStorC);
    guide.step = 28;
    guide.isNewbie = true;
    guide.step = 5;
    await written();
    expect(request.mock.calls).toEqual([['app_a/cmd/server/record_guide.recordGuide', 5]]);
});
