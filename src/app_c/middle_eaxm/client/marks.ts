import { save_con } from 'app_a/cmd/data_con';
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcAchievementC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { isLedToExam } from 'app_c/decoration/guides';
import { type Class, type Component, Entity, type Multi } from 'zu_utils/util/ecs';

const GRADES: [from: number, grade: string][] = [
    [130, 's'],
    [100, 'a'],
    [80, 'b'],
    [60, 'c'],
];

/** What the guide tells of the first class's Chinese. */
const GUIDED = { chinese: 74.4, students: 8 } as const;

export const gradeOf = (average: number) => GRADES.find(([from]) => average >= from)?.[1] ?? 'd';

const averageOf = (sum: number, count: number) => (count ? Number((sum / count).toFixed(2)) || 0 : 0);

const characters = <C extends Component>(type: Class<C>) => save_con.world.fetchComponent(Entity, type) as Multi<C>;

/** What the students of each classroom have scored together. */
function sumUp() {
    const people = characters(NpcFreeDataC);
    const rooms = new Map(initAreaRoomList().map((room) => [room, { students: 0, chinese: 0, math: 0 }]));
    for (const [id, marks] of characters(NpcAchievementC).iter()) {
        const about = people.get(id);
        const room = about?.getFreeData('enrolment') === '1' && rooms.get(about.getFreeData('classRoom') ?? '');
        if (!room) continue;
        room.students++;
        room.chinese += marks.getInfo('Chinese') ?? 0;
        room.math += marks.getInfo('Math') ?? 0;
    }
    return [...rooms.values()];
}

/** The marks of all classes, and what the whole school has scored. */
export function readMarks() {
    const sums = sumUp();
    const isGuided = isLedToExam();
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
    return { trs, chinese: total('chinese'), math: total('math') };
}

export type ClassReport = ReturnType<typeof readMarks>['trs'][number];
