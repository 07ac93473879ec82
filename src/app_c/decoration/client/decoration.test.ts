import { WaitStateFlag } from 'app_b/constant/school_con';
import { UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { getAreaFacilitiesListCfg } from 'app_c/ecs/system/logic_util';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { World } from 'zu_utils/util/ecs';
import { additionsOf, completionOf, facilitiesOf } from './unlock/facility_items';

const { tips } = vi.hoisted(() => ({ tips: [] as unknown[] }));
vi.mock('app_a/util/open', () => ({
    popNew: () => {},
    popTip: (_name: string, { text }: { text: string }) => tips.push(text),
}));

const ROOM = 'app_c-decoration-client-unlock_areaRoom-unlock_areaRoom';
const BUTTON = 'app_c-decoration-client-unlock_button-unlock_button';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;

const purse = () => world.single(CurrencyStoreC);
const info = () => world.single(DecorationStoreC).info;
const setMoney = (amount: number) => {
    purse().info = { add: amount, cost: 0 };
};

beforeAll(async () => {
    stage = await openScreenStage(ROOM, BUTTON);
});

beforeEach(async () => {
    tips.length = 0;
    ({ world } = await openSchool({ isWatched: true }));
});

describe('the offer of a room', () => {
    const open = (areaPrefix: string) => stage.show(ROOM, { areaPrefix });
    const answer = () => world.single(UnlockAreaRoomControlCmdC).getInfo()?.state;

    test('shows what the room gives, costs and requires', () => {
        expect(stage.texts(open('cla06lock'))).toEqual(
            expect.arrayContaining(['六班教室', '8 个学生、2 位老师的名额', '5秒', '五班教室', '30000']),
        );
    });

    test.each([
        [30000, WaitStateFlag.pending, 0],
        [29999, WaitStateFlag.moneyErr, 29999],
    ])('with %i coins the rules answer %i', (money, state, left) => {
        setMoney(money);
        const dialog = open('cla06lock');
        stage.tap(dialog, '建造');
        stage.tap(dialog, '建造');
        stage.stage.pass(300);
        expect(answer()).toBe(state);
        expect(purse().hasCurrency()).toBe(left);
    });

    test('the library can’t be built before its guide has started', () => {
        world.single(NewBieStepStorC).libraryStep = 0;
        const dialog = open('lib01lock');
        stage.tap(dialog, '建造');
        stage.stage.pass(300);
        expect(answer()).toBeUndefined();
        expect(tips).toEqual(['当前功能未开放！']);
    });
});

describe('the facilities of a room', () => {
    const room = 'school01$cla05';
    const desk = { nodeName: 'cla04_desk01', pid: 'cladesk' };
    const rows = () => getAreaFacilitiesListCfg(room);
    const read = () => facilitiesOf([desk], room, rows(), info())[0];
    const build = (level: number) => {
        info().nodeTree.delete(`${room}$${desk.nodeName}`);
        info().decorationLevel.delete(`${room}$${desk.nodeName}`);
        if (!level) return;
        info().nodeTree.set(`${room}$${desk.nodeName}`, level > 1 ? `cladesk_${level}` : 'cladesk');
        info().decorationLevel.set(`${room}$${desk.nodeName}`, level);
    };

    test('show what the next level adds to what is there', () => {
        const gains = [0, 1, 2, 3].map((level) => {
            build(level);
            return additionsOf(read(), rows(), info()).map(({ state, num, nextlevel }) => [state, num, nextlevel]);
        });
        const values = rows()
            .filter(({ uname }) => uname.endsWith(desk.nodeName))
            .map(({ attribute }) => attribute[0].v);
        const [first, second, third] = values;
        expect(gains).toEqual([
            [['stuSubsidy', 0, first]],
            [['stuSubsidy', first, second]],
            [['stuSubsidy', first + second, third]],
            [['stuSubsidy', first + second + third, 0]],
        ]);
    });

    test('count towards the room by their levels', () => {
        build(2);
        const nine = rows().slice(0, 9);
        expect(completionOf([read()], nine)).toBe(22.2);
        expect(completionOf([], [])).toBe(0);
    });

    test('are sold by the button, until they are finished', async () => {
        vi.useFakeTimers();
        const { areaFacilities } = await import('./unlock/unlock');
        areaFacilities.splice(0, areaFacilities.length, ...rows());
        build(0);
        setMoney(1_000_000);
        const labels = ['解锁', '升级', '升级', 'Max'];
        const levels = labels.map((label) => {
            const button = stage.show(BUTTON, { areaPrefix: room, facility: read() });
            stage.tap(button, label);
            // Second tap of a double tap, after the button has been repainted with the new level.
            button.setProps({ areaPrefix: room, facility: read() });
            button.paint();
            stage.tap(button, '');
            vi.advanceTimersByTime(250);
            return read().level;
        });
        expect(levels).toEqual([1, 2, 3, 3]);
        vi.useRealTimers();
        expect(tips.at(-1)).toBe('已经达到最大等级');
        expect(read()).toMatchObject({ lock: false, level: 3, pidShow: 'cladesk_3' });
        const spent = rows()
            .filter(({ uname }) => uname.endsWith(desk.nodeName))
            .reduce((sum, { condition }) => sum + condition[0].v, 0);
        expect(purse().hasCurrency()).toBe(1_000_000 - spent);
    });

    test('are not upgraded by a double tap that unlocks them, and upgraded as fast as one taps', async () => {
        const clock = vi.spyOn(performance, 'now');
        let time = performance.now();
        const { areaFacilities } = await import('./unlock/unlock');
        areaFacilities.splice(0, areaFacilities.length, ...rows());
        build(0);
        setMoney(1_000_000);
        const button = stage.show(BUTTON, { areaPrefix: room, facility: read() });
        const levels = [0, 300, 250, 250].map((pause) => {
            time += pause;
            clock.mockReturnValue(time);
            stage.tap(button, '');
            button.setProps({ areaPrefix: room, facility: read() });
            button.paint();
            return read().level;
        });
        clock.mockRestore();
        expect(levels).toEqual([1, 1, 2, 3]);
    });

    test('the guide continues only once its desk is paid for', async () => {
        const { areaFacilities } = await import('./unlock/unlock');
        areaFacilities.splice(0, areaFacilities.length, ...rows());
        build(0);
        const guide = world.single(NewBieStepStorC);
        Object.assign(guide, { isNewbie: true, step: 22, cannotClickUpFlica: false });
        const steps = [0, 1_000_000].map((money) => {
            setMoney(money);
            const button = stage.show(BUTTON, { areaPrefix: room, facility: read(), taskTips: true });
            stage.tap(button, '解锁');
            return [guide.step, guide.cannotClickUpFlica, read().lock];
        });
        expect(steps).toEqual([
            [22, false, true],
            [23, true, false],
        ]);
    });
});
