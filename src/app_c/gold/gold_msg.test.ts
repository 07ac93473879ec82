import { popNew } from 'app_a/util/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { GoldMsg } from './gold_msg';
import { GoldTipsManage } from './gold_tips_manage';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn() }));

test('drops the notes of a payment one below the other, and removes their entries when they close', async () => {
    const { show, texts } = await openScreenStage('app_c-gold-gold_msg');
    vi.useFakeTimers();
    const notes: GoldMsg[] = [];
    vi.mocked(popNew).mockImplementation((name, props) => void notes.push(show(name, props) as GoldMsg));
    GoldTipsManage.addInfo(143, '学生补贴');
    GoldTipsManage.addInfo(0, '国家补贴');
    GoldTipsManage.addInfo(-58, '员工工资');
    GoldTipsManage.setHeight(300);
    GoldTipsManage.openMsgPage();
    vi.advanceTimersByTime(250);
    expect(notes).toHaveLength(2);
    vi.advanceTimersByTime(1000);
    vi.useRealTimers();
    expect(notes.map((note) => [note.props.hei, ...texts(note)])).toEqual([
        [300, '+143', '学生补贴'],
        [371, '+0', '国家补贴'],
        [442, '-58', '员工工资'],
    ]);
    const [first, second, third] = notes;
    for (const note of [first, second]) note.ok = () => removeWidget(note);
    first.animEnd();
    second.animEnd();
    expect(GoldTipsManage.getArrayLen()).toBe(1);
    // A guide can close a note before its animation ends.
    removeWidget(third);
    expect(GoldTipsManage.getArrayLen()).toBe(0);
});
