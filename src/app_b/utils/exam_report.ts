/*
 * Computes the exam results of the school from the marks stored on its characters. sumUp gathers
 * counts and sums by classroom, and makeExamReport turns them into averages, grades and school
 * totals. The order of the rooms is kept throughout, because a class gets its number from its
 * position. While the exam guide is under way, fixed values take the place of some figures of the
 * first class.
 */
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { TERM } from 'app_b/constant/school_con';
import { NpcAchievementC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { Entity, type Multi, type World } from 'zu_utils/util/ecs';

/**
 * Must stay sorted from high to low, because gradeOf takes the first limit that the average
 * reaches: 130 gives 's', 129.99 gives 'a', and below 60 nothing matches, which gives 'd'.
 */
const GRADES: [from: number, grade: string][] = [
    [130, 's'],
    [100, 'a'],
    [80, 'b'],
    [60, 'c'],
];

/** Fixed number of students and Chinese average of class 1 during the exam guide. */
const GUIDED = { chinese: 74.4, students: 8 } as const;

export const gradeOf = (average: number) => GRADES.find(([from]) => average >= from)?.[1] ?? 'd';

/**
 * An empty class gets 0 instead of the NaN of a division by zero. Otherwise the result is rounded
 * to two decimals, so 223 marks of 3 students give 74.33.
 */
const averageOf = (sum: number, count: number) => (count ? Number((sum / count).toFixed(2)) || 0 : 0);

/** Returns the number of enrolled students and the sums of their marks for each classroom. */
function sumUp(world: World) {
    const people = world.fetchComponent(Entity, NpcFreeDataC) as Multi<NpcFreeDataC>;
    const achievements = world.fetchComponent(Entity, NpcAchievementC) as Multi<NpcAchievementC>;
    // Starts with an entry for each listed room, so an empty classroom still has a row and the
    // later classes keep their numbers.
    const rooms = new Map(initAreaRoomList().map((room) => [room, { students: 0, chinese: 0, math: 0 }]));
    for (const [id, marks] of achievements.iter()) {
        const about = people.get(id);
        // The flag is stored as text, so it is compared with '1'. Characters without data, not
        // enrolled or without a listed classroom are left out.
        const room = about?.getFreeData('enrolment') === '1' && rooms.get(about.getFreeData('classRoom') ?? '');
        if (!room) continue;
        room.students++;
        // A missing mark counts as 0, yet the student is already counted, so it lowers the
        // average.
        room.chinese += marks.getInfo('Chinese') ?? 0;
        room.math += marks.getInfo('Math') ?? 0;
    }
    return [...rooms.values()];
}

/** Returns the average marks of each class and the total marks of the school. */
export function makeExamReport(world: World) {
    const sums = sumUp(world);
    const isGuided = isUnderWay(world.single(NewBieStepStorC).middleEaxmStep);
    if (isGuided) Object.assign(sums[0], GUIDED);
    const trs = sums.map(({ students, chinese, math }, i) => {
        const averages = {
            chinese: isGuided && i === 0 ? GUIDED.chinese : averageOf(chinese, students),
            math: averageOf(math, students),
        };
        return {
            class_name: `${i + 1}班`,
            stu_num: students,
            ...averages,
            chinese_level: gradeOf(averages.chinese),
            math_level: gradeOf(averages.math),
        };
    });
    const total = (subject: 'chinese' | 'math') => sums.reduce((all, sum) => all + sum[subject], 0);
    // The report counts as a midterm one on any day other than TERM.
    const isMid = world.single(TimelineC).schoolTimeInfo.day !== TERM;
    return { isMid, trs, chinese: total('chinese'), math: total('math') };
}

/**
 * Derived from the function's result, so new fields reach the users of these types without a
 * second declaration.
 */
export type ExamReport = ReturnType<typeof makeExamReport>;
export type ClassReport = ExamReport['trs'][number];
