import { behavior_conversion_cfg } from 'app_b/cfg/behavior_conversion/behavior_conversion.struct';
import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import {
    mood_state_cfg,
    school_schedule_cfg,
    school_state_conversion_cfg,
} from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import {
    school_timeline_cfg,
    school_timetable_cfg,
    subjects_cfg,
} from 'app_b/cfg/school_timeline/school_timeline.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { counted, rows } from './rows';

/** Converts a game second to clock time: 30 seconds are an hour. */
const clockTime = (second: number) => {
    const minutes = (second % 720) * 2;
    const pad = (value: number) => String(value).padStart(2, '0');
    return `${pad(Math.floor(minutes / 60))}:${pad(minutes % 60)}`;
};

type Role = keyof typeof NpcType;

/** Behaviour state of each role by item of the programme. `god` stands for all roles. */
const duties: Record<string, Partial<Record<Role, string>>> = {
    enterSchool: { god: 'go_school' },
    leaveSchool: { god: 'go_schoolgate' },
    lesson: { stu: 'go_statrClass', tea: 'go_haveClass', dep: 'go_patrol' },
    meal: { stu: 'go_diningroom_lineup' },
    rest: { stu: 'go_rest' },
    water: { stu: 'go_waterdis' },
    locker: { stu: 'go_lockers' },
    toilet: { stu: 'go_toilet' },
    shop: { stu: 'go_shop' },
    play: { stu: 'go_playground_random' },
    library: { stu: 'go_library' },
    computers: { stu: 'go_cybercafe' },
    study: { stu: 'go_eveningStudy' },
    cook: { che: 'go_cook_dinner' },
    kitchen: { che: 'go_kitchen' },
    office: { tea: 'go_processing_jobs', dep: 'go_processing_jobs' },
    counter: { fin: 'go_counter' },
    release: { pol: 'go_stop' },
};

const staff: Role[] = ['tea', 'che', 'fin', 'dep'];
const everybody: Partial<Record<string, Role[]>> = {
    enterSchool: ['stu', ...staff],
    leaveSchool: ['stu', ...staff, 'rew'],
};

/**
 * Items that a school state offers. Each character takes a random one of its role; an item that is listed twice is
 * twice as likely. Items before a lesson must end early enough for students to complete the lesson. `cook_meal` and
 * `afternoon` offer students nothing, since a new item would interrupt their lesson or lunch.
 */
export const programme: Record<string, string[]> = {
    enter_school: ['enterSchool'],
    have_class: ['lesson', 'counter'],
    cook_meal: ['cook'],
    class_break: ['toilet', 'water', 'locker', 'rest', 'shop', 'office', 'cook', 'counter', 'release'],
    dinner_time: ['meal', 'cook', 'office', 'counter'],
    afternoon: ['kitchen'],
    free_activities: ['play', 'computers', 'library', 'shop', 'office', 'kitchen', 'counter', 'release'],
    evening_study: ['study', 'study', 'computers', 'library', 'office', 'kitchen', 'counter'],
    leave_school: ['leaveSchool'],
    night: [],
};

const states = rows(
    school_state_conversion_cfg,
    counted(
        Object.entries(programme).map(([schoolState, items]) => ({
            schoolState,
            npcState: items.flatMap((v) =>
                (everybody[v] ?? (Object.keys(duties[v]!) as Role[])).map((role) => ({
                    k: NpcType[role] as number,
                    v,
                })),
            ),
        })),
    ),
);

const behaviour = rows(
    behavior_conversion_cfg,
    counted(
        Object.entries(duties).flatMap(([cfgState, roles]) =>
            Object.entries(roles).map(([role, behaviorState]) => ({
                cfgState,
                behaviorState,
                npcType: NpcType[role as Role],
            })),
        ),
    ),
    { des: '' },
);

/**
 * Lessons must end at 270, 345 and 465, just before the students' moods are updated. On the first day, most states are
 * skipped because of the guide.
 */
export const timeline: [second: number, state: string][] = [
    [195, 'enter_school'],
    [225, 'have_class'],
    [255, 'cook_meal'],
    [270, 'class_break'],
    [300, 'have_class'],
    [345, 'dinner_time'],
    [375, 'afternoon'],
    [420, 'have_class'],
    [465, 'class_break'],
    [495, 'free_activities'],
    [540, 'dinner_time'],
    [600, 'evening_study'],
    [645, 'leave_school'],
    [675, 'night'],
];

const day = rows(
    school_timeline_cfg,
    counted(timeline.map(([second, behaviorDaily]) => ({ second, behaviorDaily, gameTime: clockTime(second) }))),
    { stateName1: '' },
);

const subjects = rows(subjects_cfg, [
    { id: 1, subject: 'Chinese', name: '语文' },
    { id: 2, subject: 'Math', name: '数学' },
]);

/** The first lesson of a new school is Chinese, since the first teacher that the guide recommends teaches Chinese. */
const timetable = rows(school_timetable_cfg, [
    { id: 1, time: 225, first: 'Chinese', second: 'Chinese', third: 'Math', last: 'Chinese' },
    { id: 2, time: 300, first: 'Chinese', second: 'Math', third: 'Chinese', last: 'Math' },
    { id: 3, time: 420, first: 'Math', second: 'Chinese', third: 'Math', last: 'Chinese' },
]);

type Item = [title: string, icon: string, content: string, from: number, to: number, state: string, notice: string];

const lesson = '竖起耳朵，知识来了！';

/**
 * Screens look up some items by id, which is the position in this list, from 1: 2, 5 and 8 are the lessons, 3 the
 * cooking of lunch, 6 lunch, 14 and 15 the night.
 */
const items: Item[] = [
    ['到校', 'richeng_icon_daoxiao', '背好书包，和门口的猫说早安。', 195, 225, 'enter_school', '早上好！'],
    ['上课', 'richeng_icon_shangke', lesson, 225, 270, 'have_class', '第一节课开始啦'],
    ['准备午饭', 'richeng_icon_zuofan', '厨房里叮叮当当，香味先下课了。', 255, 345, 'cook_meal', '厨房开火啦'],
    ['课间', 'richeng_icon_xiuxi', '喝水、跑厕所，还要把笑话讲完。', 270, 300, 'class_break', '下课啦'],
    ['上课', 'richeng_icon_shangke', lesson, 300, 345, 'have_class', '第二节课开始啦'],
    ['午饭', 'richeng_icon_chifan', '今天的肉丸子，比昨天的大一圈。', 345, 420, 'dinner_time', '开饭啦'],
    ['午休', 'richeng_icon_xiuxi', '肚子圆圆，眼睛眯眯。', 375, 420, 'afternoon', '休息一会儿'],
    ['上课', 'richeng_icon_shangke', lesson, 420, 465, 'have_class', '第三节课开始啦'],
    ['课间', 'richeng_icon_xiuxi', '伸个懒腰，小卖部见！', 465, 495, 'class_break', '下课啦'],
    ['自由活动', 'richeng_icon_huodong', '操场归你，云归天空。', 495, 540, 'free_activities', '自由活动啦'],
    ['晚饭', 'richeng_icon_chifan', '再来一碗？再来一碗！', 540, 600, 'dinner_time', '晚饭时间到'],
    ['晚自习', 'richeng_icon_zixi', '铅笔沙沙响，像下小雨。', 600, 645, 'evening_study', '安静，晚自习'],
    ['放学', 'richeng_icon_fangxue', '校车在等你，慢慢走，别跑。', 645, 675, 'leave_school', '明天见！'],
    ['夜晚', 'richeng_icon_shuijiao', '学校睡着了，只有月亮在值班。', 675, 195, 'night', '晚安'],
    ['凌晨', 'richeng_icon_shuijiao', '嘘，黑板在做梦。', 720, 195, 'night', '嘘……'],
];

const schedule = rows(
    school_schedule_cfg,
    counted(
        items.map(([title, imgname, content, from, to, schoolState, timeStateShow]) => ({
            title,
            imgname,
            content,
            schoolState,
            timeStateShow,
            time: `${clockTime(from)}-${clockTime(to)}`,
            // Midnight is second 720, the last one of a day. The item that begins at midnight starts at 721 instead,
            // since its progress would be 0 at second 720.
            timeRange: [from === 720 ? 721 : from, to] as [number, number],
            // A task with a student who sleeps in class can be chosen less than 30 game seconds before the lesson.
            taskAdvanceTime: schoolState === 'have_class' ? 30 : 0,
        })),
    ),
    { taskDelayTime: 0 },
);

type Use = [state: string, seconds: number, animation: string, effects?: string[]];

/** Activities with their durations in game seconds. */
export const uses: Use[] = [
    ['class_sit', 24, 'sit', ['eff_book01']],
    ['paycost_used', 4, 'idle', ['eff_bar01']],
    ['diningroom_used', 0.6, 'idle', ['eff_food']],
    ['eat_used', 12, 'eat', ['eff_food']],
    ['shop_used', 4, 'idle', ['eff_bar01']],
    ['shujia_used', 6, 'idle', ['eff_bar01']],
    ['computer_used', 30, 'sit01'],
    ['water_used', 3, 'drink'],
    ['locker_used', 3, 'work'],
    ['toilet_used', 5, 'shit'],
    ['wash_used', 3, 'work'],
    ['off_desk_used', 20, 'sit01'],
    ['tea_work', 30, 'work'],
    ['chef_work', 30, 'cook', ['eff_cook']],
    ['fin_work', 30, 'work'],
    ['play_football', 6, 'play01'],
    ['palyground_used', 8, 'play02'],
    ['doze_off', 10, 'sleep', ['eff_shuijiao']],
    ['cou_injured', 10, 'hurt'],
    ['puppy_love', 5, 'love'],
    ['event_wait', 5, 'idle'],
    ['special_leave', 20, 'idle'],
];

const durations = rows(
    behavior_duration,
    counted(
        uses.map(([cfgState, duration, animaName, effectName = []]) => ({ cfgState, duration, animaName, effectName })),
    ),
    { des: '' },
);

const moods = rows(mood_state_cfg, [{ id: 1, effectiveStatus: 'class_sit', time: 24 }]);

export const dayTables = [states, behaviour, day, subjects, timetable, schedule, durations, moods];
