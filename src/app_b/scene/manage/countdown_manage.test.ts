import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { DoubleProfitBuffC, FlyersC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CountDownManage } from './countdown_manage';

/** Texts that the open screens show, by the last part of the screen's name. */
const shown: Record<string, string> = {};
const props: Record<string, object> = { dialog_box: { type: 'doub' }, market_list: { npcType: 4 } };
vi.mock('app_b/widget/utils/open_screen', () => ({
    findScreen(name: string) {
        const screen = name.split('-').at(-1)!;
        const setTime = (text: string) => {
            shown[screen] = text;
        };
        return { props: props[screen], setTime };
    },
}));

beforeAll(() => openSchool());
beforeEach(() => {
    for (const screen of Object.keys(shown)) delete shown[screen];
});

test('a doubled income counts down, and then its cooling time', () => {
    const buff = save_con.world.single(DoubleProfitBuffC);
    Object.assign(buff, { state: true, lastTime: 3661 });
    Object.assign(CountDownManage, { adBuff: true, onCooling: false });
    CountDownManage.refreshBuffTime();
    expect([shown.ad, buff.state, CountDownManage.adBuff]).toEqual(['01:01:01', true, true]);
    buff.lastTime = 0;
    CountDownManage.refreshBuffTime();
    expect([shown.ad, buff.state, CountDownManage.adBuff, CountDownManage.onCooling]).toEqual(['', false, false, true]);
    for (const [coolingTime, text, isCooling] of [
        [59, '00:00:59', true],
        [0, '', false],
    ] as const) {
        buff.coolingTime = coolingTime;
        CountDownManage.refreshCoolingTime();
        expect([shown.dialog_box, CountDownManage.onCooling]).toEqual([text, isCooling]);
    }
});

test.each([
    [90, 15, '00:01:30', true],
    [90, 16, '', true],
    [0, 3, '00:00:00', false],
])('the next flyer comes in %d seconds while there are %d', (autoIncreaceTime, totalNum, text, isCounting) => {
    Object.assign(save_con.world.single(FlyersC), { autoIncreaceTime, totalNum });
    CountDownManage.flyersAutoIncreace = true;
    CountDownManage.refreshFlyersTime();
    expect([shown.flyers, CountDownManage.flyersAutoIncreace]).toEqual([text, isCounting]);
});

test('the talent market shows when its list is renewed', () => {
    const { time } = save_con.world.single(RecruitListStoreC);
    time.set(NpcType.tea, 100);
    time.set(NpcType.che, 7);
    CountDownManage.refreshMarketTime();
    expect(shown.market_list).toBe('00:00:07');
});
