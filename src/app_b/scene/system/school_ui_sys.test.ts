/*
 * Plays one day of an opened school second by second, and compares the seconds in which the
 * balance changes with those in which `SchoolUISys` opens its notes.
 */
import { CurrencyStoreC, RewardBuffC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { provide } from 'zu_utils/util/reach.fixture';
import { SchoolUISys } from './school_ui_sys';

vi.mock('zu_utils/res/sound', () => ({ SoundResMgr: { play: vi.fn() } }));
vi.mock('app_a/util/open', () => ({ popNew: vi.fn() }));

test('notes announce exactly the payments of a day with the principal’s skill', async () => {
    const openMsgPage = vi.fn();
    // Takes the place of the module that the system looks up with `reach`. Opening the notes is
    // the last step of an announcement, so this call marks one.
    provide('app_c/gold/gold_tips_manage', { GoldTipsManage: { addInfo() {}, setHeight() {}, openMsgPage } as never });
    const { world } = await openSchool();
    world.registerSystem('schoolUISys', new SchoolUISys());
    // An active skill halves the interval between payments from 30 to 15 seconds.
    Object.assign(world.single(RewardBuffC), { state: true, lastTime: 1000 });
    const balance = () => JSON.stringify(world.single(CurrencyStoreC).info);
    const paidAt: number[] = [];
    const announcedAt: number[] = [];
    for (let sec = 0; sec < 720; sec++) {
        const before = balance();
        // Forgets earlier calls, so that a call found below belongs to this second.
        openMsgPage.mockClear();
        world.single(TimelineC).updateTime(sec, 2, 1);
        if (balance() !== before) paidAt.push(sec);
        if (openMsgPage.mock.calls.length > 0) announcedAt.push(sec);
    }
    // The fixed number keeps the next comparison from succeeding with two empty lists.
    expect(paidAt).toHaveLength(32);
    expect(announcedAt).toEqual(paidAt);
});
