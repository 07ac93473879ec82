import { NpcType } from 'app_b/constant/npc_con';
import { TaskCfg, type TaskCondition } from 'app_c/cfg/task/task.struct';
import { roomNamed } from 'content/rooms/all';
import { rows } from './rows';

interface Task {
    name: string;
    describe: string;
    award: number;
    condition: TaskCondition[];
    interactType?: string;
    npcType?: number;
    target?: string;
}

type TaskInfo = [name: string, describe: string, award: number];

const infoFields = ([name, describe, award]: TaskInfo) => ({ name, describe, award });

const classroom = (n: number) => `school01$cla0${n}`;
/** Prefix of the furniture's names, which classrooms of the same shape share. */
const furnitureOf = (n: number) => roomNamed(`cla0${n}`).plan.id;

/** A room to build. The button of the task leads to the room's lock. */
const room = (name: string, ...info: TaskInfo): Task => ({
    ...infoFields(info),
    condition: [{ k: 1, v: `school01$${name}` }],
    interactType: `${name}lock`,
});

/** Pieces to build or upgrade to `level`. The button of the task leads to the first one that isn't finished. */
const pieces = (names: string[], level: number, ...info: TaskInfo): Task => ({
    ...infoFields(info),
    condition: names.map((name) => ({ k: 1, v: `school01$${name}`, ...(level > 1 && { l: level }) })),
});

const numbered = (name: string, count: number) =>
    Array.from({ length: count }, (_, i) => `${name}${String(i + 1).padStart(2, '0')}`);

const desks = (n: number, ...info: TaskInfo) => pieces(numbered(`cla0${n}$${furnitureOf(n)}_desk`, 8), 1, ...info);

const posts = (n: number, title: string, award: number): Task => ({
    ...infoFields([`${title}的老师`, `给${title}任命【语文老师、数学老师和班主任】。`, award]),
    condition: ['Chinese', 'Math', 'Master'].map((s) => ({ k: 4, v: classroom(n), s })),
});

const people = (npcType: number, total: number, more: number, ...info: TaskInfo): Task => ({
    ...infoFields(info),
    npcType,
    condition: [{ k: 2, v: total, x: more }],
});

const everyClassroom = (piece: string, upTo = 6) =>
    Array.from({ length: upTo }, (_, i) => `cla0${i + 1}$${furnitureOf(i + 1)}_${piece}`);

/**
 * In playing order: cheap ones first, and staff once there are places for them. Together, the awards pay back about a
 * quarter of the costs.
 */
export const tasks: Task[] = [
    desks(1, '八张课桌', '让一班的【8 张课桌】全部到齐，谁也不用坐书包。', 50),
    posts(1, '一班', 100),
    {
        name: '招揽8个学生',
        describe: '把传单递给路过的家长，招来【8 个学生】。微笑免费！',
        award: 100,
        // Counts students, not flyers: a new player's school is usually full when this task comes.
        condition: [{ k: 2, v: 8, x: 8 }],
        npcType: NpcType.stu,
        target: 'school01$eventPoint$sch_leave',
    },
    pieces(['cla01$cla01_plants'], 1, '一点绿色', '在一班放一盆【绿植】，请每天和它说早安。', 50),
    room('par01', '许愿花园', '建好【许愿花园】，愿望正在排队。', 100),
    pieces(['can01$can01_table02'], 1, '第二张餐桌', '食堂再添【一张餐桌】，站着喝汤会烫到鼻子。', 50),
    room('cla02', '二班教室', '盖一间【二班教室】，八个新朋友等着呢。', 200),
    desks(2, '二班的课桌', '给二班摆满【8 张课桌】。', 150),
    pieces(['lib01$lib01_shujia02'], 1, '第二个书架', '图书馆再添【一个书架】，海盗的故事要出下集。', 100),
    pieces(everyClassroom('lockers', 2), 1, '书包的家', '给一班和二班各放一组【书包柜】。', 100),
    pieces(numbered('cla01$cla01_desk', 4), 2, '更好的课桌', '把一班前【4 张课桌】升到 2 级。', 250),
    pieces(everyClassroom('aircon', 2), 1, '凉快一下', '给一班和二班装上【空调】。', 200),
    people(NpcType.tea, 4, 2, '四位老师', '再请【2 位老师】，办公室的茶才喝得完。', 100),
    posts(2, '二班', 100),
    pieces(['lib01$lib01_shujia03'], 1, '第三个书架', '再添【一个书架】，狐狸侦探要搬进来。', 300),
    room('sho01', '小卖部', '开一家【小卖部】，硬币在口袋里跳舞了。', 300),
    pieces(['sho01$sho01_fridge', 'sho01$sho01_oven'], 1, '冰与火', '给小卖部买【冰柜和烤箱】：冰棍配热面包。', 200),
    pieces(numbered('can01$can01_table', 6), 1, '六张餐桌', '摆好食堂的前【6 张餐桌】，大家一起开饭。', 500),
    room('cou01', '操场玩具角', '建好【操场玩具角】，滑梯已经等不及了。', 500),
    room('cla03', '三班教室', '盖一间【三班教室】，听说窗外的云最圆。', 800),
    desks(3, '三班的课桌', '给三班摆满【8 张课桌】。', 300),
    people(NpcType.tea, 6, 2, '六位老师', '再请【2 位老师】，凑得成一支合唱队。', 400),
    posts(3, '三班', 300),
    people(NpcType.che, 2, 1, '第二位厨师', '再请【1 位厨师】，队伍就不会排到校门口。', 150),
    pieces(['lib01$lib01_shujia04'], 1, '第四个书架', '再添【一个书架】，最上面那格留给勇士。', 800),
    pieces(numbered('off01$off01_desk', 12), 1, '摆满办公室', '办公室摆满【12 张办公桌】，绿萝要挪一挪。', 2500),
    pieces(numbered('cou01$cou01_horibar', 3), 2, '单杠高手', '把【3 副单杠】升到 2 级，掉下来像落在云上。', 1000),
    pieces(['can01$can01_cookben'], 3, '五星打饭台', '把【打饭台】升到 3 级，星星用番茄酱画。', 2000),
    room('cla04', '四班教室', '盖一间【四班教室】，麻雀也想旁听。', 1500),
    desks(4, '四班的课桌', '给四班摆满【8 张课桌】。', 600),
    people(NpcType.tea, 8, 2, '八位老师', '再请【2 位老师】，拔河可以分两队了。', 800),
    posts(4, '四班', 600),
    pieces(numbered('cla01$cla01_desk', 8), 3, '夸人的课桌', '把一班【8 张课桌】都升到 3 级。', 5000),
    room('cla05', '五班教室', '盖一间【五班教室】，口号等你来想。', 3000),
    desks(5, '五班的课桌', '给五班摆满【8 张课桌】。', 1500),
    people(NpcType.tea, 10, 2, '十位老师', '再请【2 位老师】，正好一双手那么多。', 1500),
    posts(5, '五班', 1500),
    people(NpcType.che, 3, 1, '三个大勺', '请来【第三位厨师】，三勺齐下！', 300),
    pieces(numbered('lib01$lib01_shujia', 6), 1, '满屋的书', '图书馆摆满【6 个书架】，翻书声像下雨。', 4000),
    room('gam01', '电脑屋', '建一间【电脑屋】。先写作业，再打怪兽！', 4000),
    room('cla06', '六班教室', '盖好最后一间【六班教室】，全校合影！', 6000),
    desks(6, '六班的课桌', '给六班摆满【8 张课桌】。', 3000),
    people(NpcType.tea, 12, 2, '十二位老师', '再请【2 位老师】，每个月都有人过生日。', 3000),
    posts(6, '六班', 3000),
    pieces(numbered('can01$can01_table', 9), 3, '转盘宴会', '把食堂【9 张餐桌】都升到 3 级。', 8000),
    pieces(everyClassroom('tv'), 3, '恐龙大片', '把六个班的【电视】都升到 3 级。恐龙来啦！', 20000),
];

/** Number of tasks that stayed in their place when the others were sorted by cost. */
const KEPT = 8;

/** Returns the id of a task, as saved games store it. The ids 9 to 48 belong to the old order, so 109 follows 8. */
const idAt = (position: number) => (position < KEPT ? position + 1 : position + 101);

/**
 * Positions in `tasks` of the old ids from 9 on. Saved games past the eighth task continue in the old order: in the
 * new one, they would miss tasks.
 */
const oldPositions = [
    12, 13, 23, 8, 15, 16, 9, 18, 10, 37, 11, 19, 20, 21, 22, 14, 17, 28, 29, 30, 31, 26, 24, 33, 34, 35, 36, 27, 39,
    25, 40, 41, 42, 43, 38, 32, 44, 45, 23, 37,
];

/** Next id in the old order, where it isn't the next number. 47 and 48 replace 11 and 18: cooks need places first. */
const oldNext: Record<number, number> = { 10: 12, 17: 19, 23: 47, 47: 24, 35: 48, 48: 36, 46: 0 };

const numberedTasks = [
    ...tasks.map((task, i) => ({ ...task, id: idAt(i), next: i + 1 < tasks.length ? idAt(i + 1) : 0 })),
    ...oldPositions.map((position, i) => {
        const id = KEPT + 1 + i;
        return { ...tasks[position]!, id, next: oldNext[id] ?? id + 1 };
    }),
];

const chain = rows(
    TaskCfg,
    numberedTasks.map(({ award, interactType = '', npcType = 0, target = '', ...task }) => ({
        ...task,
        interactType,
        npcType,
        target,
        awards: [{ k: 1, v: award }],
    })),
    { cost: 0 },
);

export const taskTables = [chain];
