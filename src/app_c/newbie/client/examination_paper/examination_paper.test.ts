import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

const PAPER = 'app_c-newbie-client-examination_paper-examination_paper';

test('both buttons begin the exam, and only once', async () => {
    const stage = await openScreenStage(PAPER);
    const { world } = await openSchool();
    for (const [first, second] of [
        ['开考', '立刻交卷'],
        ['立刻交卷', '开考'],
    ]) {
        const guide = world.single(NewBieStepStorC);
        guide.middleEaxmStep = 2;
        vi.mocked(popNew).mockClear();
        const paper = stage.show(PAPER);
        stage.tap(paper, first);
        stage.tap(paper, second);
        expect(vi.mocked(popNew).mock.calls).toEqual([['app_c-middle_eaxm-client-school_report']]);
        expect(guide.middleEaxmStep).toBe(3);
    }
});
