/*
 * Checks the clock kept by `TimeSys` together with the conversions in `school_time_tool`. Where a
 * clock is needed, it is restored at some frame, and listeners record the total second at which
 * `TimelineC` or `NpcDestroyCmdC` changes. A game second lasts 62.5 frames, so frame counts are
 * written as seconds times 62.5.
 */
import { NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { getGameTime, getTotalSec, timeAfter } from 'app_b/utils/school_time_tool';
import { expect, test } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import { appendSystems, calcRun, getRun, init } from 'zu_common/scene/util/init_util';
import { now } from 'zu_utils/lang/time';
import { TimeSys } from './school_time_sys';

/** Creates a world with nothing but a clock, restored at this frame. */
function makeClock(frameCount: number) {
    const world = init();
    const timeline = new TimelineC();
    const frame = world.single(FrameTime);
    // Has to be set before the system is registered, because its `setup` derives the restored time
    // from it.
    frame.count = frameCount;
    for (const single of [timeline, new NpcDestroyCmdC()]) world.registerSingle(single);
    world.registerSystem('timeSys', new TimeSys());
    appendSystems(world, '', 'timeSys');
    const notified: number[] = [];
    const removed: number[] = [];
    world.fetchData(TimelineC).addModifyListener(() => notified.push(getTotalSec(timeline)));
    world.fetchData(NpcDestroyCmdC).addModifyListener(() => removed.push(getTotalSec(timeline)));
    return { world, frame, timeline, notified, removed };
}

// Seconds of a day run from 1 to 720, so 720 still belongs to day 1 and 721 is second 1 of day 2.
// The first term ends after two days, at 1440, the second after four more, at 4320.
test.each([
    [218, 1, 1, 218],
    [720, 1, 1, 720],
    [721, 1, 2, 1],
    [1440, 1, 2, 720],
    [1441, 2, 1, 1],
    [4320, 2, 4, 720],
    [4321, 3, 1, 1],
])('%i seconds after the beginning it is term %i, day %i, second %i', (total, ter, day, sec) => {
    expect(timeAfter(total)).toEqual({ ter, day, sec });
    const { timeline } = makeClock(total * 62.5);
    expect(timeline.schoolTimeInfo).toEqual({ ter, day, sec });
    expect(getTotalSec(timeline)).toBe(total);
    // With 721 this gives 721 - 1 + 5 = 725, which is second 5 of the same day.
    expect(getTotalSec(timeline, 5)).toBe(total - sec + 5);
});

test('a clock shows two minutes for a second', () => {
    // Second 218 is minute 436 of the day, or 07:16. Second 720 is minute 1440, which wraps to
    // midnight.
    expect([218, 195, 1, 720].map(getGameTime)).toEqual(['07:16', '06:30', '00:02', '00:00']);
});

test('at sixty times the speed each second is notified once and in order, and a new term removes the students', () => {
    const { world, frame, notified, removed } = makeClock(1430 * 62.5);
    expect(notified).toEqual([]);
    const run = getRun(world, undefined, true, 60);
    // Steps of 33 ms are almost two game seconds at this speed, so one call has to work through
    // many frames.
    for (let time = now(); frame.count < 4400 * 62.5; time += 33) run(time);
    expect(notified).toEqual(notified.map((_, i) => 1431 + i));
    // About 2970 seconds lie between 1430 and 4400. The bound also rules out an empty list, which
    // would satisfy the line above.
    expect(notified.length).toBeGreaterThan(2960);
    expect(removed).toEqual([1441, 4321]);
});

test('a new school jumps to its first morning without living through the night', () => {
    const { world, frame, notified, timeline } = makeClock(0);
    expect(timeline.schoolTimeInfo).toEqual({ ter: 1, day: 1, sec: 720 });
    // Frame 13625 is exactly second 218. The next frame, at 218.016 seconds, is rounded up to 219,
    // the only second that is notified.
    frame.count = 13625;
    frame.maxCount = 13626;
    calcRun(world);
    expect(notified).toEqual([219]);
});
