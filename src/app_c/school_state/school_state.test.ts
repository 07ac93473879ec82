import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { getGameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { timeline } from 'content/tables/day';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import { checkMood } from './mood/mood';
import { getProgress, getScheduleList, type SchoolState } from './school_state';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

const CLOCK = 'app_c-school_state-school_state';

test('the clock follows the day, also past midnight', async () => {
    const { show } = await openScreenStage(CLOCK);
    await openSchool();
    const clock = show(CLOCK) as SchoolState;
    const idAt = (sec: number) => {
        clock.setTime('', sec);
        return clock.props.currentSchedule?.id;
    };
    expect([100, 200, 230, 260, 280, 310, 350, 400, 430, 480, 700].map(idAt)).toEqual([
        15, 1, 2, 2, 4, 5, 6, 6, 8, 9, 14,
    ]);
    const night = Array.from({ length: 240 }, (_, i) => ((674 + i) % 720) + 1);
    const progress = night.map((sec) => {
        clock.setTime('', sec);
        return clock.props.progress;
    });
    expect(progress).toEqual([...progress].sort((a, b) => a - b));
    expect(getScheduleList(100).item?.id).toBe(14);
    expect([699, 100].map((sec) => getProgress(sec, { start: 675, end: 195 }))).toEqual([0.1, 0.6]);
});

test('announces what each bell begins, and nothing twice', async () => {
    const { show } = await openScreenStage(CLOCK);
    await openSchool();
    const clock = show(CLOCK) as SchoolState;
    vi.mocked(popNew).mockClear();
    const bells = timeline.map(([second]) => second);
    for (const second of bells) {
        clock.setTime('', second);
        clock.popTimeTips();
    }
    const said = vi.mocked(popNew).mock.calls.map(([, props]) => props?.title);
    expect(said.join(' ')).toContain(
        '第一节课开始啦 厨房开火啦 下课啦 第二节课开始啦 开饭啦 休息一会儿 第三节课开始啦',
    );
    for (const [i, text] of said.entries()) expect(text).not.toBe(said[i - 1]);
});

test('on the first day of the guide it shows lunch until lunch has come', async () => {
    const { show, texts } = await openScreenStage(CLOCK);
    const { world } = await openSchool();
    const guide = world.single(NewBieStepStorC);
    const timeline = world.single(TimelineC);
    const clock = show(CLOCK) as SchoolState;
    const timeAt = (isNewbie: boolean, day: number, sec: number) => {
        guide.isNewbie = isNewbie;
        Object.assign(timeline.schoolTimeInfo, { ter: 1, day });
        clock.setTime(getGameTime(sec), sec);
        return texts(clock)[0];
    };
    expect(timeAt(true, 1, 210)).toBe('11:30');
    expect(clock.props.currentSchedule?.id).toBe(6);
    expect(timeAt(true, 1, 600)).toBe('20:00');
    expect(timeAt(true, 2, 210)).toBe('07:00');
    expect(timeAt(false, 1, 210)).toBe('07:00');
});

test('the face depends on the mood', () => {
    expect([81, 80.99, 41, 40.99].map((mood) => checkMood(mood).icon)).toEqual([
        'tb_happy',
        'tb_haipa',
        'tb_haipa',
        'tb_anger1',
    ]);
});
