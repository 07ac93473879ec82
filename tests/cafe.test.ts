import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openSchool, seeText, tapText } from './open_school';

afterAll(closeBrowser);

const CAFE = 'school01$gam01';
const stands = (room: string) => visit.see().rooms.includes(room);
const pupils = () => {
    const { NpcStoreC } = _$zu.require('app_b/ecs/component/npc_store_c');
    return [...(visit.world.fetchData(NpcStoreC).data as NpcStoreC).enrolmentMap.keys()];
};
const setSpeed = (rate: number) => visit.speed(rate);

const build = (room: string) => {
    const { AdvertCmdC, AreaRoomUnlockCmd } = _$zu.require('app_b/ecs/component/school_cmd_c');
    Object.assign(visit.world.fetchData(AdvertCmdC).data, { info: { money: 100_000, buff: 0 } });
    const order = { areaPrefix: `${room}lock`, rayId: 0, pos: [0, 0, 0] };
    Object.assign(visit.world.fetchData(AreaRoomUnlockCmd).data, { info: order });
};
const enter = (room: string) => _$zu.require('app_b/scene/manage/interaction_manage').Interaction.areaRoomHit(room);

/** The boss lies beside the teacher, face up. */
const meetBoss = () => {
    const { InterNetBarC } = _$zu.require('app_b/ecs/component/school_fun_c');
    const { getInternetCfg } = _$zu.require('app_b/ecs/utils/cfg_tool');
    const { initCard } = _$zu.require('app_b/scene/manage/internet_manage');
    const { internetForelet } = _$zu.require('app_c/internet_bar/client/internet_bar');
    const board = visit.world.fetchData(InterNetBarC).data as InterNetBarC;
    const [row, column] = board.currIdx;
    board.cardList[row][column ^ 1] = initCard(getInternetCfg().get(1002));
    const table = internetForelet.getWidget('app_c-internet_bar-client-internet_bar');
    table.initCardData(board);
    table.paint();
};

it('a teacher goes to the internet café, beats the boss, and brings three pupils who are still there after a restart', async () => {
    const { page, errors, close } = await openSchool();
    await page.evaluate(build, CAFE);
    await expect.poll(() => page.evaluate(stands, CAFE), { timeout: 40_000 }).toBe(true);
    await page.evaluate(enter, CAFE);
    await seeText(page, '网吧捉迷藏');
    await page.waitForTimeout(1500); // the page slides in
    await tapText(page, '网吧捉迷藏');
    await seeText(page, '抓学生');

    // Nobody else comes meanwhile.
    await page.evaluate(setSpeed, 0);
    const before = await page.evaluate(pupils);
    await page.evaluate(meetBoss);
    await tapText(page, '网吧老板');
    await seeText(page, '确认');
    await page.waitForTimeout(500);
    await tapText(page, '确认');
    const found = (await page.evaluate(pupils)).filter((name) => !before.includes(name));
    expect(found).toHaveLength(3);

    await page.evaluate(setSpeed, 1);
    await page.waitForTimeout(1000);
    await page.reload();
    await enterSchool(page);
    expect(await page.evaluate(pupils)).toEqual(expect.arrayContaining(found));
    expect(errors).toEqual([]);
    await close();
}, 240_000);
