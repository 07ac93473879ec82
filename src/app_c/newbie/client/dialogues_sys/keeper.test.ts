import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import { provide } from 'zu_utils/util/reach.fixture';
import * as runner from './dialogues_util';
import { keepGuides } from './keeper';
import * as recovery from './recovery_newbie';

const { root, taps, said } = vi.hoisted(() => ({
    root: { children: [] as { name: string; children: [] }[], backList: [] },
    taps: [] as (() => void)[],
    said: [] as unknown[],
}));
vi.mock('zu_gui/main', async (original) => ({
    ...(await original<object>()),
    getRoot: () => ({ ...root, addDownListener: (listener: () => void) => taps.push(listener) }),
}));
vi.mock('app_a/util/open', () => ({
    popNew: (_name: string, props?: { Newbie?: number }) => void said.push(props?.Newbie),
    popTip() {},
}));
vi.mock('app_b/scene/manage/interaction_manage', () => ({ Interaction: { senceHandleClick() {} } }));
vi.mock('app_b/utils/school_scene_show_tool', () => ({
    followTarget() {},
    isMarkerVisible() {},
    moveToSecondOrgPre() {},
}));

provide('app_c/newbie/client/dialogues_sys/dialogues_util', runner);
provide('app_c/newbie/client/dialogues_sys/recovery_newbie', recovery);

test('repeats what to do if the player does nothing or taps in vain, and stops the clock while a finger points', async () => {
    const { world } = await openSchool({ begin: beginNewSchool });
    vi.useFakeTimers();
    world.single(NewBieStepStorC).step = 2;
    const wait = async (seconds: number) => {
        await vi.advanceTimersByTimeAsync(1000 * seconds);
        return said.splice(0);
    };
    keepGuides();
    // A character may still be on its way.
    expect(await wait(30)).toEqual([]);
    pauseFrameTime(true);
    expect(await wait(6)).toEqual([102000]);

    root.children.push({ name: 'app_c-red_dot-arrowTips-arrowTips', children: [] });
    pauseFrameTime(false);
    expect([await wait(60), world.single(PauseSingle).isPause]).toEqual([[], true]);
    // Taps that only show a tip, such as one for a refused command, aren't progress.
    root.children.push({ name: 'app_a-widget-tips-tips', children: [] });
    for (let i = 0; i < 20; i++) taps[0]();
    expect(await wait(2)).toEqual([102000]);
    vi.useRealTimers();
});
