import { getScheduleList, schoolScheduleMap } from 'app_c/school_state/school_state';
import { openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { getScheduleListByTime } from './timeinfo';

test('lists what goes on at each hour, and what runs beside it', async () => {
    await openSchool();
    const idsAt = (sec: number) =>
        getScheduleListByTime(sec, getScheduleList(sec).list, schoolScheduleMap).map(({ id }) => id);
    expect(Object.fromEntries([100, 200, 230, 260, 280, 310, 350, 380, 430].map((sec) => [sec, idsAt(sec)]))).toEqual({
        100: [15],
        200: [1],
        230: [2],
        260: [3, 2],
        280: [4, 3],
        310: [5, 3],
        350: [6],
        380: [7, 6],
        430: [8],
    });
    const { list } = getScheduleList(230);
    expect(getScheduleListByTime(230, list, schoolScheduleMap)[0].title).toBe('语文');
});
