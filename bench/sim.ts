import { makeGridDescription } from 'content/grid/data';
import { calcRun } from 'zu_common/scene/util/init_util';
import { makeScene } from 'zu_common/scene/util/scene.fixture';
import { Rand } from 'zu_utils/math/rand';
import { measureBy } from '../tools/bench/measure';

const PEOPLE = 60;
const DAY = 45_000;
/** So often everybody walks to another place: a third of the day they are under way. */
const BELL = 2_500;

/** A school on the real floor plan, in which people do nothing but walk. */
function openSchool() {
    const { world, frame, grid, addPerson, send } = makeScene(makeGridDescription());
    const rand = new Rand(7);
    const places = grid.list.filter(({ attrKeys }) => attrKeys.length > 0).map(({ terrainID }) => terrainID);
    const anyPlace = () => places[rand.nextInt(0, places.length - 1)];
    grid.preparePaths(places);
    const people = Array.from({ length: PEOPLE }, () => addPerson(anyPlace()));
    const runTo = (count: number) => {
        frame.maxCount = count;
        calcRun(world);
    };
    return {
        /** Answers how long the whole day and its slowest bell took, in milliseconds. */
        runDay() {
            const start = performance.now();
            const end = frame.count + DAY;
            let slowestBell = 0;
            while (frame.count < end) {
                const bell = performance.now();
                for (const id of people) send(id, anyPlace());
                runTo(frame.count + 1);
                slowestBell = Math.max(slowestBell, performance.now() - bell);
                runTo(Math.min(frame.count + BELL - 1, end));
            }
            return { day: performance.now() - start, slowestBell };
        },
    };
}

measureBy(`${PEOPLE} people walk through the school`, () => {
    const school = openSchool();
    const first = school.runDay();
    const days = Array.from({ length: 20 }, () => school.runDay());
    const middle = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];
    return {
        'frames a second': Math.round((DAY / middle(days.map(({ day }) => day))) * 1000),
        'ms for the slowest bell of a day': middle(days.map(({ slowestBell }) => slowestBell)).toFixed(2),
        'ms for the slowest bell of all': Math.max(...days.map(({ slowestBell }) => slowestBell)).toFixed(2),
        'ms for the first day': first.day.toFixed(0),
    };
});
