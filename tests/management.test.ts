/*
 * Builds a room, upgrades its furniture and vacates a teacher's post, then reloads the page and
 * expects the same state. The helpers run inside the page: some open a screen or add money through
 * the game's modules, and `look` reads the result from its stores. The test taps the texts on
 * those screens and waits for the stores to follow before it goes on. `visit`, which several
 * helpers use, exists only after `openSchool` or `enterSchool`.
 */
import type { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import type { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openSchool, seeText, tapText } from './open_school';

afterAll(closeBrowser);

const ROOM = 'school01$cla06';
const DESK = `${ROOM}$cla04_desk01`;

const openOffer = () => {
    const { popNew } = _$zu.require('app_a/util/open');
    popNew('app_c-decoration-client-unlock_areaRoom-unlock_areaRoom', { areaPrefix: 'cla06lock', taskTips: true });
};

/**
 * Takes the current math teacher's id from the first classroom, so the post must be filled when
 * this runs.
 */
const chooseMathTeacher = () => {
    const { popNew } = _$zu.require('app_a/util/open');
    const [{ teaInfo }] = _$zu.require('app_c/appoint/client/appoint_page/classroom').classroomsOf(visit.world);
    const post = { sub: 'Math', classIdx: 0, currId: teaInfo.math.npcId };
    popNew('app_c-appoint-client-appoint_list-appoint_list', post);
};

/** Adds money by a command, so that it is saved. */
const earn = () => {
    const { AdvertCmdC } = _$zu.require('app_b/ecs/component/school_cmd_c');
    Object.assign(visit.world.single(AdvertCmdC), { info: { money: 100_000, buff: 0 } });
};

const enterRoom = (room: string) =>
    _$zu.require('app_b/scene/manage/interaction_manage').Interaction.areaRoomHit(room, 'cla04_desk01');
const leaveRoom = () => _$zu.require('app_c/decoration/client/unlock/unlock').closeUnlock();

/**
 * Takes the ids as one array, because `page.evaluate` passes a single argument and the constants
 * above don't exist in the page. A desk without a stored level counts as 0. `math` is undefined if
 * the class has no entry, which differs from the null expected for a vacated post.
 */
const look = ([room, desk]: string[]) => {
    const { world } = visit;
    const stores = _$zu.require('app_b/ecs/component/school_store_c');
    const classes = _$zu.require('app_b/ecs/component/class_store_c');
    const { info } = world.fetchData(stores.DecorationStoreC).data as DecorationStoreC;
    const posts = world.fetchData(classes.ClassroomBindStoreC).data as ClassroomBindStoreC;
    return {
        stands: info.unlockList.includes(room),
        desk: info.decorationLevel.get(desk) ?? 0,
        math: posts.get('school01$cla01')?.Math,
    };
};

it('a room, its furniture and a vacant post are the same after a restart', async () => {
    const { page, errors, close } = await openSchool();
    const see = () => page.evaluate(look, [ROOM, DESK]);
    const seeSoon = (seen: Partial<Awaited<ReturnType<typeof see>>>) =>
        expect.poll(see, { timeout: 20_000 }).toMatchObject(seen);
    // Taps a text and waits for its effect in the stores. This keeps the two taps on the same
    // upgrade text apart: the second one follows only after level 2 is stored.
    const tapFor = async (text: string, seen: Parameters<typeof seeSoon>[0]) => {
        await tapText(page, text);
        await seeSoon(seen);
    };

    await page.evaluate(earn);
    await page.evaluate(openOffer);
    await tapFor('建造', { stands: true });

    await page.evaluate(enterRoom, ROOM);
    await tapFor('解锁', { desk: 1 });
    await tapFor('升级', { desk: 2 });
    await tapFor('升级', { desk: 3 });
    await seeText(page, 'Max');
    await page.evaluate(leaveRoom);

    await page.evaluate(chooseMathTeacher);
    await tapFor('换下', { math: null });

    // `see` reads stores in memory, which says nothing about what has been saved, so the game gets
    // another second before the reload.
    await page.waitForTimeout(1000);
    await page.reload();
    // The reload discards `visit`, and `see` fails until this has defined it again.
    await enterSchool(page);
    expect(await see()).toEqual({ stands: true, desk: 3, math: null });
    expect(errors).toEqual([]);
    await close();
}, 240_000);
