import { notifyMsg, register } from 'app_a/util/notice';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Close } from './effectMask';

vi.mock('app_b/scene/manage/effect_scene', () => ({ EffectScene: { pause: vi.fn() } }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({
    EffectSceneModelManage: { modelMap: new Map(), cardMap: new Map(), resetModel: vi.fn() },
}));

const MASK = 'app_c-effectMask-effectMask';
const HINT = '点击屏幕任意位置关闭';

/** Requests to hide the main screen's buttons (true) or to show them again (false). */
const hidden: boolean[] = [];
register('handleEffect', ({ hide }: { hide: boolean }) => void hidden.push(hide));

const stage = await openScreenStage(MASK);

function open(props: object) {
    const mask = stage.show(MASK, { modelName: 'eff_wancheng', ...props }) as Close;
    mask.ok = vi.fn(() => removeWidget(mask));
    return mask;
}

beforeEach(() => {
    vi.useFakeTimers();
    hidden.length = 0;
});
afterEach(() => {
    vi.useRealTimers();
});

test('a tap ends a celebration only after its hint has appeared, and shows the buttons again once', () => {
    const mask = open({ manual: true, delay: 1500 });
    mask.exitEffect();
    expect([stage.texts(mask), hidden, mask.isGone]).toEqual([[], [true], false]);
    vi.advanceTimersByTime(1500);
    stage.tap(mask, HINT);
    expect(EffectSceneModelManage.resetModel).toHaveBeenCalledWith('eff_wancheng');
    notifyMsg('endEffect', true);
    expect([hidden, mask.isGone]).toEqual([[true, false], true]);
});

test('a celebration without `manual` ignores taps and ends by itself', () => {
    const mask = open({});
    vi.advanceTimersByTime(5000);
    mask.exitEffect();
    expect([stage.texts(mask), mask.isGone]).toEqual([[], false]);
    notifyMsg('endEffect', true);
    expect([hidden, mask.isGone]).toEqual([[true, false], true]);
});
