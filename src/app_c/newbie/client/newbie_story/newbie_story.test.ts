import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import { removeWidget } from 'zu_gui/widget/painter';

vi.mock('app_a/util/open', () => ({ popNew() {}, popTip() {} }));

const STORY = 'app_c-newbie-client-newbie_story-newbie_story';
const { show } = await openScreenStage(STORY);

test.each([
    { middleEaxmStep: 5, isStopped: true },
    { middleEaxmStep: GUIDE_OVER, isStopped: false },
])('starts the clock when a dialogue is removed, unless a guide is running (step $middleEaxmStep)', async (one) => {
    const { world } = await openSchool();
    Object.assign(world.single(NewBieStepStorC), { isNewbie: false, middleEaxmStep: one.middleEaxmStep });
    pauseFrameTime(true);
    removeWidget(show(STORY, { Newbie: 159000, diaType: 1, isDeep: true, isModel: true }));
    expect(world.single(PauseSingle).isPause).toBe(one.isStopped);
});
