import { AdaptationManage } from 'app_a/root/adaptation';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { SuccessAnim } from './success_anim';

vi.mock('zu_gui/main', () => ({ getRoot: () => ({ vdocument: { width: 1080, height: 1920 } }) }));

const STAR = 'app_c-widget-success_anim-success_anim';
const NOTCH = 80;

afterEach(() => {
    AdaptationManage.screenInfo.top = 0;
});

test('the star lands lower on a phone with a notch, as the buttons do', async () => {
    const { show } = await openScreenStage(STAR);
    const [plain, notched] = [0, NOTCH].map((top) => {
        AdaptationManage.screenInfo.top = top;
        const star = show(STAR, { result: true }) as SuccessAnim;
        const { y, smokeY } = star.props;
        removeWidget(star);
        return { y, smokeY };
    });
    expect(notched).toEqual({ y: plain.y - NOTCH, smokeY: plain.smokeY + NOTCH });
});
