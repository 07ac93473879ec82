import { School } from 'content/check/school';
import { readSources } from 'content/check/sources';
import { makeGridDescription } from 'content/grid/data';
import type { Spot } from 'content/rooms/form';
import { expect, test } from 'vitest';
import { makeScene, TestExt } from 'zu_common/scene/util/scene.fixture';
import { programme, timeline, uses } from './day';
import { queues, usePlaces } from './queues';

/** Behaviour state of students who queue for an item of the programme. */
const queueStateOf: Record<string, string> = {
    toilet: 'go_toilet',
    water: 'go_waterdis',
    locker: 'go_lockers',
    shop: 'go_shop',
    library: 'go_library',
    play: 'go_playground',
};

test('students who set off at the bell have enough time to complete the lesson', () => {
    const { grid, idAt } = makeScene(makeGridDescription());
    const { nodes } = new School(readSources());
    const { getMoveTime } = new TestExt();
    const seconds = (from: Spot, to: Spot) => {
        const path = grid.astarPositions(idAt(...from), idAt(...to), 512);
        return path.slice(1).reduce((sum, at, i) => sum + getMoveTime(at, path[i]!), 0) / 1000;
    };
    const desks = [...nodes.values()].filter(({ uname }) => /\$cla0[14]_desk0\d$/.test(uname));
    const sits = uses.find(([state]) => state === 'class_sit')![1];

    let checked = 0;
    for (const [i, [begin, state]] of timeline.entries()) {
        const before = timeline[i - 1];
        if (state !== 'have_class' || !before) continue;
        const lessonEnds = timeline.slice(i + 1).find(([, next]) => next !== 'cook_meal')![0];
        const offered = programme[before[1]]!.flatMap((item) => queueStateOf[item] ?? []);
        const places = queues
            .filter(({ takes }) => offered.includes(takes))
            .flatMap((queue) => usePlaces.filter(({ uname }) => queue.places.test(uname)));
        for (const { uname } of places) {
            const from = nodes.get(uname)!;
            const room = /^school01\$cla0\d/.exec(uname)?.[0] ?? 'school01$cla';
            const slowest = Math.max(
                ...desks.filter((desk) => desk.uname.startsWith(room)).map((desk) => seconds(from.at, desk.at)),
            );
            checked++;
            expect(`${uname}: ${slowest + sits <= lessonEnds - begin}`).toBe(`${uname}: true`);
        }
    }
    expect(checked).toBeGreaterThan(20);
});
