import { area_hit_cfg } from 'app_b/cfg/area_mesh_hit/area_mesh_hit.struct';
import { InteractiveCfg, init_decoration } from 'app_b/cfg/basics/basics.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { pidOf } from 'content/prefabs/pieces';
import { boxInWorld, type Room, roomNamed, rooms } from 'content/rooms/all';
import { counted, rows } from './rows';

const school = (name: string) => `school01$${name}`;
const lock = (name: string) => `${school(name)}lock`;

/** Rooms in the save of a new school, with their facilities. */
export const newSchool: Record<string, string[]> = {
    cla01: ['cla01_table', 'cla01_blackbo', 'cla01_tv', 'cla01_trash'],
    fin01: ['fin01_table', 'fin01_computer02', 'fin01_telephone'],
    off01: ['off01_desk01', 'off01_desk02', 'off01_desk03', 'off01_desk04'],
    was01: [
        'was01_toilets01',
        'was01_toilets02',
        'was01_toilets05',
        'was01_toilets06',
        'was01_washbasin01',
        'was01_washbasin02',
        'was01_washbasin03',
    ],
    ele01: [],
};

/** Rooms whose signs are shown in a new school. */
const firstSigns = ['can01', 'lib01'];

const pidOfPiece = (room: Room, name: string) => {
    const piece = room.plan.pieces.find((candidate) => candidate.name === name);
    if (!piece) throw new Error(`The room "${room.name}" has no piece "${name}"`);
    return pidOf(piece);
};

// A room must come before its contents.
const start = rows(
    init_decoration,
    counted([
        ...Object.entries(newSchool).flatMap(([name, pieces]) => {
            const room = roomNamed(name);
            return [
                { uname: school(name), pid: room.plan.id },
                ...pieces.map((piece) => ({ uname: `${school(name)}$${piece}`, pid: pidOfPiece(room, piece) })),
            ].map((row) => ({ ...row, level: 1, isTips: '', lockList: true }));
        }),
        ...rooms
            .filter(({ name, plan }) => plan.lockSign && !(name in newSchool))
            .map(({ name, plan }) => ({
                uname: lock(name),
                pid: `p_${plan.id}_lock`,
                level: 0,
                isTips: firstSigns.includes(name) ? lock(name) : '',
                lockList: false,
            })),
    ]),
);

interface Plan {
    name: string;
    title: string;
    price?: number;
    after?: string;
    des: string;
    adds: string;
    label: string;
}

/** Rooms that can be built, and two that a new school already has. `after` is the room that must be built before. */
export const plans: Plan[] = [
    { name: 'cla01', title: '一班教室', des: '一切从这里开始。', adds: '8 个座位', label: '一班' },
    {
        name: 'can01',
        title: '食堂',
        price: 1500,
        des: '肚子咕咕叫的声音，比上课铃还响。',
        adds: '热乎乎的午饭和晚饭',
        label: '食堂',
    },
    {
        name: 'par01',
        title: '许愿花园',
        price: 500,
        after: 'can01',
        des: '往水池里丢一个愿望，听，扑通！',
        adds: '每天三次免费许愿',
        label: '花园',
    },
    {
        name: 'lib01',
        title: '图书馆',
        des: '书架上住着会说话的狐狸和不睡觉的海盗。',
        adds: '1 个书架，可添 5 个',
        label: '图书馆',
    },
    {
        name: 'cla02',
        title: '二班教室',
        price: 1200,
        after: 'can01',
        des: '再多八个小朋友，就多八个笑话。',
        adds: '8 个学生、2 位老师的名额',
        label: '二班',
    },
    {
        name: 'sho01',
        title: '小卖部',
        price: 1800,
        after: 'can01',
        des: '橡皮、面包、会发光的弹珠，样样都有。',
        adds: '零花钱会自己走进来',
        label: '小卖部',
    },
    {
        name: 'cou01',
        title: '操场玩具角',
        price: 2500,
        after: 'cla02',
        des: '秋千、滑梯、跷跷板，排队别插队！',
        adds: '九样好玩的',
        label: '操场',
    },
    {
        name: 'cla03',
        title: '三班教室',
        price: 4000,
        after: 'cla02',
        des: '听说三班的窗外，能看见最圆的云。',
        adds: '8 个学生、2 位老师的名额',
        label: '三班',
    },
    {
        name: 'cla04',
        title: '四班教室',
        price: 8000,
        after: 'cla03',
        des: '四班的窗外住着麻雀，天天来旁听。',
        adds: '8 个学生、2 位老师的名额',
        label: '四班',
    },
    {
        name: 'cla05',
        title: '五班教室',
        price: 15000,
        after: 'cla04',
        des: '五班的口号还没想好，就等你了。',
        adds: '8 个学生、2 位老师的名额',
        label: '五班',
    },
    {
        name: 'gam01',
        title: '电脑屋',
        price: 22000,
        after: 'cla05',
        des: '先写作业，再打怪兽。说好了哦！',
        adds: '2 台电脑，可添 8 台',
        label: '电脑屋',
    },
    {
        name: 'cla06',
        title: '六班教室',
        price: 30000,
        after: 'cla05',
        des: '最后一间教室，全校到齐，合影！',
        adds: '8 个学生、2 位老师的名额',
        label: '六班',
    },
    {
        name: 'off01',
        title: '教师办公室',
        des: '茶香、红笔和一盆不肯开花的绿萝。',
        adds: '老师的办公桌',
        label: '办公室',
    },
];

/** The door that swings open when the room has been built. */
const firstDoor = ({ name, plan }: Room) => {
    const door = plan.doors.find(({ leaf }) => leaf);
    return door ? `${school(name)}$${door.name}` : '';
};

const forSale = rows(
    RoomPlanCfg,
    counted(
        plans.map(({ name, title, price, after, des, adds, label }) => {
            const room = roomNamed(name);
            return {
                title,
                des,
                pid: room.plan.id,
                uname: school(name),
                playAnimationUname: firstDoor(room),
                deleteUname: lock(name),
                effPid: room.plan.id,
                // A new room removes its own sign and adds those of the rooms that can be built after it.
                nextTips: [
                    { k: lock(name), v: '' },
                    ...plans
                        .filter((next) => next.after === name)
                        .map((next) => ({ k: lock(next.name), v: lock(next.name) })),
                ],
                deblocking: [
                    ...(price ? [{ k: 1 as const, v: price }] : []),
                    ...(after ? [{ k: 2 as const, v: school(after) }] : []),
                ],
                addQuality: adds,
                txt: label,
            };
        }),
    ),
);

/** The area in which a tap selects the room: its floor, and the inside of the high walls behind it. */
function tapOutline({ plan, root }: Room): [x: number, z: number][] {
    const [west, north, east, south] = boxInWorld(plan.outline, root);
    if (plan.open)
        return [
            [west, north],
            [east, north],
            [east, south],
            [west, south],
        ];
    return [
        [west, north],
        [west + 1.5, north - 1],
        [east + 1.5, north - 1],
        [east + 1.5, south - 1],
        [east, south],
        [west, south],
    ];
}

const outlines = rows(
    area_hit_cfg,
    counted(
        rooms
            .filter(({ plan }) => plan.pieces.some(({ first }) => first))
            .map((room) => ({
                perUname: school(room.name),
                coordinate: tapOutline(room).map(([x, z]) => ({ x, z })),
            })),
    ),
    { schoolId: 1, rName: '' },
);

const interactive = rows(InteractiveCfg, [{ id: 1, interactiveType: 'tap', des: '' }]);

export const buildingTables = [start, forSale, outlines, interactive];
