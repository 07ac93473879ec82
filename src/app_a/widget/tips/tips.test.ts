import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';

test('a message is placed below others that are still shown, and a repeated one over itself', async () => {
    const { show } = await openScreenStage('app_a-widget-tips-tips');
    const showTip = (text: string) => show('app_a-widget-tips-tips', { text });
    const topOf = (tip: ReturnType<typeof showTip>) => tip.tree!.realNode!.getBoundingClientRect().y;
    const [help, hired, again] = ['国家补贴 +3', '招募成功', '招募成功'].map(showTip);
    expect(topOf(hired)).toBeGreaterThan(topOf(help));
    expect(topOf(again)).toBe(topOf(hired));
    removeWidget(help);
    expect(topOf(showTip('解锁成功'))).toBe(300);
});
