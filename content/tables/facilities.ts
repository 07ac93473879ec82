import { DecPropTypeCfg } from 'app_c/cfg/decPropType/DecPropType.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { StatisticsCfg } from 'app_c/cfg/statistics/statistics.struct';
import { isFacility, levelsOf, looks, pidOf } from 'content/prefabs/pieces';
import { rooms } from 'content/rooms/all';
import { newSchool, plans } from './buildings';
import { counted, rows } from './rows';

/** What a facility adds to the subsidy per hour, the tuition, the income per meal and per shop visit, and the mood. */
type Gain = Partial<Record<'stuSubsidy' | 'tuition' | 'consumer' | 'extra' | 'mood', number>>;

interface Kind {
    name: string;
    /** One description for each level. */
    lines: string[];
    /** Price of each level; 0 means that it comes with the room. */
    prices: number[];
    /** What each level adds to those below it. */
    gains: Gain[];
    /**
     * "nth": the second piece of this kind costs twice as much as the first, the third three times as much, and so on.
     */
    growth?: 'nth';
}

const subsidy = (...amounts: number[]): Gain[] => amounts.map((stuSubsidy) => ({ stuSubsidy }));
const mood = (...amounts: number[]): Gain[] => amounts.map((value) => ({ mood: value }));
const meal = (...amounts: number[]): Gain[] => amounts.map((consumer) => ({ consumer }));
const visit = (...amounts: number[]): Gain[] => amounts.map((extra) => ({ extra }));
const tuition = (...amounts: number[]): Gain[] => amounts.map((value) => ({ tuition: value }));
const both = (...amounts: [number, number][]): Gain[] =>
    amounts.map(([stuSubsidy, value]) => ({ stuSubsidy, mood: value }));

/**
 * Kinds of facilities by model, or by name if the model serves another purpose in that room. Prices are those of the
 * first classroom and, with `growth`, of the first piece.
 */
const kinds: Record<string, Kind> = {
    cladesk: {
        name: '课桌',
        lines: ['抽屉里刚好放得下一个秘密。', '桌面光滑，铅笔会自己溜冰。', '会夸人的课桌：坐得真直！'],
        prices: [50, 200, 800],
        gains: subsidy(1, 1, 2),
    },
    clatable: {
        name: '讲台',
        lines: ['粉笔和老师的茶杯住在这里。', '讲台变高了，老师也变高了。', '站上去，声音自带回声。'],
        prices: [0, 300, 1200],
        gains: subsidy(1, 2, 3),
    },
    clablackbo: {
        name: '黑板',
        lines: ['写错了？擦掉，世界如新。', '磁力黑板，连作业都粘住了。', '会发光的黑板，最后一排也看得清。'],
        prices: [0, 300, 1200],
        gains: subsidy(1, 2, 3),
    },
    clatv: {
        name: '电视',
        lines: ['放的是恐龙，学的是历史。', '更大的恐龙！', '恐龙好像要走出来了……'],
        prices: [200, 700, 2500],
        gains: subsidy(2, 3, 4),
    },
    clawaterdis: {
        name: '饮水机',
        lines: ['咕咚咕咚，渴渴飞走。', '有温水啦，肚子说谢谢。', '三种温度，没有可乐味。真的没有。'],
        prices: [100, 350, 1200],
        gains: both([1, 2], [1, 1], [1, 1]),
    },
    lockers: {
        name: '书包柜',
        lines: ['书包也要睡午觉。', '每人一格，找袜子更快了。', '指纹柜，连饼干屑都很安全。'],
        prices: [120, 400, 1500],
        gains: subsidy(1, 2, 2),
    },
    claaircon: {
        name: '空调',
        lines: ['夏天被关在窗户外面了。', '静音模式，只听见翻书声。', '四季如春，连蜗牛都来报名。'],
        prices: [300, 1000, 3500],
        gains: both([1, 3], [1, 2], [2, 2]),
    },
    claplants: {
        name: '绿植',
        lines: ['它不说话，可是一直在长高。', '开花了！第一个发现的人加一分。', '长成小森林，橡皮掉进去要派探险队。'],
        prices: [60, 200, 800],
        gains: mood(3, 2, 2),
    },
    can01_plants: {
        name: '香草盆',
        lines: ['小葱，掐一点，别告诉它。', '薄荷也来了，汤变清爽了。', '一盆香草，半个厨房。'],
        prices: [150, 500, 1500],
        gains: subsidy(1, 2, 3),
    },
    clatrash: {
        name: '垃圾桶',
        lines: ['张大嘴巴等纸团：请投篮！', '会分类，记性比我们好。', '投进去会唱歌，地上再没有纸屑。'],
        prices: [0, 120, 500],
        gains: mood(1, 1, 1),
    },
    cantable: {
        name: '餐桌',
        lines: ['坐下，先闻一闻。', '加厚桌面，放得下第二碗。', '转盘餐桌，肉丸子会自己走过来。'],
        prices: [100, 400, 1500],
        gains: meal(1, 1, 1),
        growth: 'nth',
    },
    cancookben: {
        name: '打饭台',
        lines: ['大勺一挥，香气排队。', '保温台，最后一个也吃热的。', '五星级打饭台，星星是番茄酱画的。'],
        prices: [0, 1200, 5000],
        gains: meal(1, 3, 4),
    },
    canitem01: {
        name: '汤桶',
        lines: ['今天的汤：番茄蛋花。', '料更多了，勺子都站得住。', '喝完这碗汤，敢和数学握手。'],
        prices: [0, 800, 3000],
        gains: meal(1, 1, 2),
    },
    canitem02: {
        name: '水果架',
        lines: ['苹果、香蕉、再来一个苹果。', '西瓜加入了队伍。', '会自己排彩虹的水果架。'],
        prices: [0, 800, 3000],
        gains: meal(1, 1, 2),
    },
    shocashier: {
        name: '收银台',
        lines: ['叮！谢谢惠顾，慢点吃。', '找零更快，排队更短。', '收银台会说：你今天真好看。'],
        prices: [0, 1500, 6000],
        gains: visit(2, 2, 3),
    },
    shofridge: {
        name: '冰柜',
        lines: ['冰棍在里面等夏天。', '加了酸奶，舌头先跑过来了。', '十二种口味，第十三种是惊喜。'],
        prices: [500, 2000, 8000],
        gains: visit(2, 3, 4),
    },
    shooven: {
        name: '烤箱',
        lines: ['面包出炉，全校都抬头。', '小饼干越烤越圆。', '烤箱哼着歌，红薯流着蜜。'],
        prices: [800, 3000, 10000],
        gains: visit(3, 4, 5),
    },
    fintable: {
        name: '财务桌',
        lines: ['报名请到这里，带上微笑。', '抽屉变多了，账本不再离家出走。', '桌子亮得能照见家长的笑脸。'],
        prices: [0, 400, 1600],
        gains: tuition(0, 3, 5),
    },
    fincomputer: {
        name: '电脑',
        lines: ['它算得快，就是有点烫。', '不用拍一拍也能开机了。', '一边算账，一边夸学校。'],
        prices: [0, 600, 2400],
        gains: tuition(0, 5, 8),
    },
    fintelephone: {
        name: '电话',
        lines: ['喂？是想来上学的小朋友吗？', '声音清楚，连猫叫都听得见。', '铃声一响，准是好消息。'],
        prices: [0, 200, 800],
        gains: tuition(0, 2, 3),
    },
    offdesk: {
        name: '办公桌',
        lines: ['红笔、茶杯、一摞作业本。', '桌子宽了，作业本不再爬山。', '按摩椅加身，批改作业也微笑。'],
        prices: [300, 1200, 4000],
        gains: tuition(1, 1, 2),
    },
    lib01_shujia: {
        name: '书架',
        lines: ['抽出一本，抖落一个故事。', '梯子来了，最高那格归勇士。', '半夜书会自己换位置，嘘！'],
        prices: [0, 500, 1500],
        gains: tuition(1, 1, 1),
    },
    par01_chair: { name: '长椅', lines: ['坐着许愿，愿望更稳。'], prices: [0], gains: subsidy(1) },
    was01_toilets: {
        name: '马桶',
        lines: ['一按，轰隆隆，再见！', '座圈是暖的，谁也不想出来。', '冲水有鸟叫声，像在森林里。'],
        prices: [100, 400, 1500],
        gains: subsidy(1, 1, 1),
    },
    was01_washbasin: {
        name: '洗手台',
        lines: ['饭前便后，泡泡二十秒。', '有热水，小手不再缩回去。', '泡泡是香蕉味的，不可以吃。'],
        prices: [80, 300, 1200],
        gains: subsidy(1, 1, 1),
    },
    cou01_horibar: {
        name: '单杠',
        lines: ['今天一个，明天一个半。', '加了软垫，掉下来像落在云上。', '倒挂着看，学校长在天上。'],
        prices: [0, 1200, 5000],
        gains: subsidy(1, 2, 3),
    },
    cou01_swing: {
        name: '秋千',
        lines: ['再高一点，就摸到风了。', '绳子更长，笑声更远。', '荡到最高，能看见明天的作业。'],
        prices: [0, 1200, 5000],
        gains: subsidy(1, 2, 3),
    },
    cou01_slide: {
        name: '滑梯',
        lines: ['嗖——屁股到了，帽子还没到。', '多了一个弯，尖叫多一声。', '三层大滑梯，出口是春天。'],
        prices: [0, 1200, 5000],
        gains: subsidy(1, 2, 3),
    },
    cou01_dome: {
        name: '攀爬架',
        lines: ['爬上去，你就是队长。', '多了一面旗，队长更威风。', '像一座小山，山顶有风。'],
        prices: [0, 1200, 5000],
        gains: subsidy(1, 2, 3),
    },
    cou01_seesaw: {
        name: '跷跷板',
        lines: ['你上我下，友谊刚刚好。', '加了弹簧，蹦得更高。', '谁来都平衡，公平得像老师。'],
        prices: [0, 1200, 5000],
        gains: subsidy(1, 2, 3),
    },
    gamdesk: {
        name: '电脑',
        lines: ['先学打字，再打怪兽。', '风扇安静了，怪兽更吵了。', '屏幕大得能装下一条龙。'],
        prices: [2000, 5000, 12000],
        gains: subsidy(3, 3, 4),
    },
};

/** Factors for the prices and the subsidies of the facilities in each classroom. */
const classrooms: Record<string, { price: number; subsidy: number }> = {
    cla01: { price: 1, subsidy: 1 },
    cla02: { price: 2, subsidy: 1 },
    cla03: { price: 3, subsidy: 1 },
    cla04: { price: 4, subsidy: 2 },
    cla05: { price: 6, subsidy: 2 },
    cla06: { price: 10, subsidy: 2 },
};

/**
 * Prices of the bookshelves and, from the second shelf on, factors for levels 2 and 3. Each further shelf offers more
 * expensive books.
 */
const shelves = { prices: [0, 300, 800, 2000, 5000, 12000], better: [2, 4] };

function priceOf(room: string, kind: Kind, nth: number, level: number): number {
    if (kind === kinds.lib01_shujia && nth > 1)
        return shelves.prices[nth - 1]! * (level === 1 ? 1 : shelves.better[level - 2]!);
    return kind.prices[level - 1]! * (kind.growth === 'nth' ? nth : 1) * (classrooms[room]?.price ?? 1);
}

function gainOf(room: string, kind: Kind, nth: number, level: number): { k: string; v: number }[] {
    const factor: Gain = { stuSubsidy: classrooms[room]?.subsidy ?? 1, tuition: kind === kinds.lib01_shujia ? nth : 1 };
    return Object.entries(kind.gains[level - 1]!)
        .map(([k, v]) => ({ k, v: v * (factor[k as keyof Gain] ?? 1) }))
        .filter(({ v }) => v > 0);
}

const facilities = rows(
    FacilitiesCfg,
    counted(
        rooms.flatMap(({ name: room, plan }) =>
            plan.pieces.filter(isFacility).flatMap((piece) => {
                const key = kinds[piece.name] ? piece.name : piece.model;
                const kind = kinds[key];
                if (!kind) throw new Error(`The piece "${piece.name}" needs an entry "${key}" in "kinds"`);
                const levels = levelsOf(piece);
                if ([kind.lines, kind.prices, kind.gains].some(({ length }) => length !== levels))
                    throw new Error(
                        `"${key}" in "kinds" must have as many lines, prices and gains as levels: ${levels}`,
                    );
                const nth = Number(/\d\d$/.exec(piece.name)?.[0] ?? 1);
                // Level 1 of the pieces that a new school has adds nothing: the school begins with the basic income.
                const stands = newSchool[room]?.includes(piece.name) ?? false;
                return looks(pidOf(piece), levels).map((pidShow, i) => {
                    const level = i + 1;
                    const free = level === 1 && (stands || piece.comes === 'room');
                    const price = free ? 0 : priceOf(room, kind, nth, level);
                    return {
                        name: kind.name,
                        room: `school01$${room}`,
                        uname: `school01$${room}$${piece.name}`,
                        pid: pidOf(piece),
                        pidShow,
                        level,
                        dec: kind.lines[i]!,
                        condition: price ? [{ k: 1, v: price }] : [],
                        attribute: level === 1 && stands ? [] : gainOf(room, kind, nth, level),
                        photoFacilities: looks(piece.model, level)[i]!,
                    };
                });
            }),
        ),
    ),
);

const attributes = rows(DecPropTypeCfg, [
    { id: 1, name: '学费', prop: 'tuition', propT: 1 },
    { id: 2, name: '学生补贴', prop: 'stuSubsidy', propT: 1 },
    { id: 3, name: '学校补贴', prop: 'schSubsidy', propT: 1 },
    { id: 4, name: '食堂吃饭钱', prop: 'consumer', propT: 1 },
    { id: 5, name: '额外收益', prop: 'extra', propT: 1 },
    { id: 6, name: '毕业补贴', prop: 'finish', propT: 1 },
    { id: 7, name: '情绪', prop: 'mood', propT: 2 },
    { id: 8, name: '入学办理时间', prop: 'regTime', propT: 3 },
    { id: 9, name: '做饭时间', prop: 'cookTime', propT: 3 },
    { id: 10, name: '吃饭时间', prop: 'eatTime', propT: 3 },
]);

/** Opening hours by room. Classrooms are open from the first to the last lesson. */
const openingHours: Record<string, string> = {
    can01: '11:30-14:00  18:00-20:00',
    sho01: '09:00-20:00',
    lib01: '16:30-21:30',
    off01: '06:30-21:30',
    cou01: '16:30-21:30',
    par01: '06:30-22:30',
    gam01: '16:30-21:30',
};

const statistics = rows(
    StatisticsCfg,
    counted(
        plans.map(({ name, title }) => ({
            name: title,
            imgurl: `room_${name}`,
            time: openingHours[name] ?? '07:30-15:30',
            uname: `school01$${name}`,
        })),
    ),
    // Must be an hourly income: the statistics screen shows the sum of this attribute as coins per hour.
    { attribute: 'stuSubsidy', attIconName: 'tb_money' },
);

export const facilityTables = [facilities, attributes, statistics];
