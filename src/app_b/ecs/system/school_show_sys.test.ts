import { open } from 'app_a/util/open';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { SoundResMgr } from 'zu_utils/res/sound';
import { SchoolShowSys } from './school_show_sys';

vi.mock('app_a/util/open', () => ({ open: vi.fn(), popNew: vi.fn(), popTip: vi.fn() }));

test('the banner of the new day waits until the clock of the skipped night has closed', async () => {
    const { world } = await openSchool();
    world.registerSystem('schoolShowSys', new SchoolShowSys());
    vi.spyOn(SoundResMgr, 'play').mockResolvedValue(undefined as never);
    const clearClock = vi.spyOn(EffectSceneModelManage, 'clearClock').mockReturnValue();
    world.single(GlobalSchoolState).set('night');
    world.single(GlobalSchoolState).set('enter_school');
    expect(open).not.toHaveBeenCalled();
    clearClock.mock.lastCall?.[0]?.();
    expect(open).toHaveBeenCalledExactlyOnceWith('app_c-term_tips-term_tips', { ter: 2, day: 1 });
});
