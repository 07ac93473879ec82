import { NpcType } from 'app_b/constant/npc_con';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { areas } from 'content/campus/points';
import { expect, test, vi } from 'vitest';
import { PositionC } from 'zu_common/scene/component/common';
import { Entity } from 'zu_utils/util/ecs';
import { Diary } from './diary';
import { openSchool } from './open';

/** Seconds of the day, each four before the end of a lesson. By then, students have had time to reach their desks. */
const IN_CLASS = [266, 341, 461];
const NIGHT = 700;
/** Maximum number of absent students: those who enrol during a lesson wait for the next one. */
const NEWCOMERS = 4;

test('for thirty days all characters find their way, learn, eat and go home', async () => {
    const errors = vi.spyOn(console, 'error');
    const school = await openSchool({ seed: 7 });
    const { schoolTimeInfo } = school.world.single(TimelineC);
    const positions = school.world.fetchData(Entity, PositionC);
    const behindTheBus = new Set(areas.nightStops!.map(([x, z]) => `${x} ${z}`));
    const diary = new Diary(school, () => {
        const { sec } = schoolTimeInfo;
        if (IN_CLASS.includes(sec)) expect(diary.findAbsent().length, `second ${sec}`).toBeLessThanOrEqual(NEWCOMERS);
        if (sec !== NIGHT) return;
        for (const eid of [NpcType.stu, NpcType.tea, NpcType.che, NpcType.fin].flatMap((type) =>
            diary.entitiesOf(type),
        )) {
            const [x, , z] = positions.get(eid)!.value;
            expect(behindTheBus).toContain(`${x} ${z}`);
        }
    });
    for (let i = 0; i < 30; i++) {
        const { day, students, enrolled, staff, done, queues, mood, earned, spent, problems } = diary.live();
        expect(problems).toEqual([]);
        expect(staff).toBe(14);
        // All students graduate at the end of a term. New ones fill the school by the fourth day of the next.
        const wereThere = students - enrolled;
        expect(students).toBeGreaterThan(day === 4 ? 38 : 10);
        expect(done.class_sit).toBeGreaterThanOrEqual(3 * wereThere);
        expect(done.eat_used).toBeGreaterThan(1.6 * wereThere);
        expect(queues.go_diningroom_lineup).toBeLessThan(students);
        expect(mood).toBeGreaterThan(60);
        expect(earned).toBeGreaterThan(2 * spent);
    }
    expect(errors.mock.calls).toEqual([]);
}, 180_000);
