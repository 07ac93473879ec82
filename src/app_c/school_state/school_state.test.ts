import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import { checkMood } from './mood/mood';
import { getProgress, getScheduleList, type SchoolState } from './school_state';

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
    expect(getScheduleList(100).item?.id).toBe(14);
    expect([699, 100].map((sec) => getProgress(sec, { start: 675, end: 195 }))).toEqual([0.1, 0.6]);
});

test('it stands at lunch for most of the first guide', async () => {
    const { show, texts } = await openScreenStage(CLOCK);
    const { world } = await openSchool();
    const guide = world.fetchData(NewBieStepStorC).data;
    Object.assign(guide, { isNewbie: true, step: 18 });
    const clock = show(CLOCK) as SchoolState;
    clock.setTime('07:00', 210);
    expect([texts(clock)[0], clock.props.currentSchedule?.id]).toEqual(['11:30', 6]);
    guide.step = 19;
    clock.setTime('07:00', 210);
    expect(texts(clock)[0]).toBe('07:00');
});

test('faces change with the mood', () => {
    expect([81, 80.99, 41, 40.99].map((mood) => checkMood(mood).icon)).toEqual([
        'tb_happy',
        'tb_haipa',
        'tb_haipa',
        'tb_anger1',
    ]);
});
