import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import type { ShowPrize } from './show_prize';

vi.mock('app_b/scene/manage/effect_scene_manage', () => ({
    EffectSceneModelManage: {
        createTreasure() {},
        clickTreasure() {},
        createCardAnim: vi.fn(),
        showCardAnim: vi.fn(),
    },
}));

const NAME = 'app_c-luck_draw-client-show_prize-show_prize';

test('turns over a card that loads too late, and doesn’t skip the next one', async () => {
    await openSchool();
    const { show } = await openScreenStage(NAME);
    const info = [
        { aid: 1, num: 50 },
        { aid: 1, num: 70 },
    ];
    const page = show(NAME, { info }) as ShowPrize;
    vi.useFakeTimers();
    page.luckDrawAnime();
    vi.advanceTimersByTime(3000);
    expect(page.props.idx).toBe(1);
    const landed = vi.mocked(EffectSceneModelManage.createCardAnim).mock.calls[0][5]!;
    landed();
    vi.useRealTimers();
    expect(EffectSceneModelManage.showCardAnim).toHaveBeenCalledWith('CardModel0', false);
    expect(page.props.idx).toBe(1);
});
