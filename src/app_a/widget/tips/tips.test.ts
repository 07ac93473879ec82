import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';

test('a message is placed below others that are still shown, and a repeated one over itself', async () => {
    const { show } = await openScreenStage('app_a-widget-tips-tips');
    const say = (text: string) => show('app_a-widget-tips-tips', { text });
    const topOf = (tip: ReturnType<typeof say>) => tip.tree!.realNode!.getBoundingClientRect().y;
    const [help, hired, again] = ['国家补贴 +3', '招募成功', '招募成功'].map(say);
    expect(topOf(hired)).toBeGreaterThan(topOf(help));
    expect(topOf(again)).toBe(topOf(hired));
    removeWidget(help);
    expect(topOf(say('解锁成功'))).toBe(300);
});
