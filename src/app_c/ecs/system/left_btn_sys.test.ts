import { popTip } from 'app_a/util/open';
import { ClickLeftBtnCmdC } from 'app_b/ecs/component/school_fun_c';
import { TeacherLeveupShowC } from 'app_b/ecs/component/school_show_c';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { LeftBtnShowSys } from './left_btn_sys';

const button = { showBtn: vi.fn(), hiddenBtn: vi.fn() };
vi.mock('app_b/widget/utils/open_screen', () => ({ findScreen: () => button }));
vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

test('keeps news behind a button: a tap shows the oldest, and unread ones expire', async () => {
    const school = await openSchool();
    school.world.registerSystem('leftBtnShowSys', new LeftBtnShowSys());
    const news = school.world.single(TeacherLeveupShowC);
    for (const text of ['罗老师升到了2级', '王老师升到了3级']) news.addMsg(text);
    expect([button.showBtn.mock.calls.length, button.hiddenBtn.mock.calls.length]).toEqual([1, 0]);
    const tap = () => school.world.single(ClickLeftBtnCmdC).click();
    tap();
    expect(JSON.stringify(vi.mocked(popTip).mock.calls)).toContain('罗老师升到了2级');
    school.run(63 * 60);
    expect([news.getMsg(), button.hiddenBtn.mock.calls.length]).toEqual([[], 1]);
    tap();
    expect(popTip).toHaveBeenCalledOnce();
});
