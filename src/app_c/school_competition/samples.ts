import type { TeacherCard } from './teachers';

// Sample data: the levels of the competition, the other schools and past battles.

export const levels = [
    { icon: 'xinshou', name: '新手' },
    { icon: 'xiaoji', name: '校级' },
    { icon: 'quji', name: '区级' },
    { icon: 'shiji', name: '市级' },
    { icon: 'shengji', name: '省级' },
    { icon: 'quanguo', name: '全国' },
];

export interface Report {
    /** Name of the level. */
    level: string;
    school: string;
    isWin: boolean;
    teaList: { icon: string; name: string }[];
}

const fought: [school: string, isWin: boolean, names: string][] = [
    ['萝卜小学', true, '林诗诗 方正 冯小圆 朱豆豆 蔡花花 罗卜'],
    ['月亮湾小学', false, '温如玉 方正 毛一一 欧阳小月亮 沈星 白小河'],
    ['糖果街小学', true, '林诗诗 杜小满 冯小圆 唐甜 米果儿 花生酱老师'],
    ['云朵小学', false, '乐多多 方正 温如玉 云飞 雷大声 风小小'],
    ['向日葵小学', false, '林诗诗 白果果 毛一一 葵花 金灿灿 司马向阳花'],
    ['大鲸鱼小学', true, '温如玉 冯小圆 方正 江小鱼 海阔天空 贝贝'],
];

/** One report per level. Each has three teachers of the player's school, then three of the other. */
export const reports: Report[] = fought.map(([school, isWin, names], i) => ({
    level: levels[i].name,
    school,
    isWin,
    teaList: names.split(' ').map((name) => ({ icon: 'mod_student11_head', name })),
}));

export const OPPONENT = '萝卜小学';
export const STAGES = 9;

/** The opposing team, which is the same at every stage. */
export const opponents: TeacherCard[] = [1, 2, 3].map((id) => ({
    id,
    name: '罗卜队长',
    image: 'mod_teacher01',
    level: 13,
    subject: '',
    isMaster: false,
    skillInfo: '',
}));
