import { ChatBehaviorCfg, ChatCfg } from 'app_b/cfg/chat/chat.struct';
import { find_model } from 'app_b/cfg/findItem/find_item.struct';
import { guide_unlock_behavior, guide_unlock_priority, rest_unlock } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import {
    add_mood_porbability,
    interactive_event_after,
    interactive_event_cfg,
} from 'app_b/cfg/interactive_event_cfg/interactive_event_cfg.struct';
import { school_levelCfg } from 'app_b/cfg/school_level/level.struct';
import { counted, rows } from './rows';

/** Even in the best mood, a student plays truant every few days. Love and fights never start by themselves. */
const chances = rows(
    interactive_event_cfg,
    [
        { id: 1, eventType: 'play_truant', max: 2, intervalTime: 90, eventProbability: 25 },
        { id: 2, eventType: 'cou_injured', max: 1, intervalTime: 15, eventProbability: 10 },
        { id: 3, eventType: 'go_fight', max: 0, intervalTime: 0, eventProbability: 0 },
        { id: 4, eventType: 'puppy_love', max: 0, intervalTime: 0, eventProbability: 0 },
    ],
    { durationTime: 0, eventPeople: '', addProbability: 0, addperson: [] },
);

/** Percentage points that each mood adds to the probability of events, from the best mood to the worst. */
const moodBands = rows(
    add_mood_porbability,
    [
        { id: 1, cou_injured_pro: 0, play_truant_pro: 0 },
        { id: 2, cou_injured_pro: 10, play_truant_pro: 25 },
        { id: 3, cou_injured_pro: 20, play_truant_pro: 40 },
        { id: 4, cou_injured_pro: 30, play_truant_pro: 55 },
        { id: 5, cou_injured_pro: 40, play_truant_pro: 70 },
    ],
    { section: [] },
);

interface Item {
    name: string;
    des: string;
}

/** Lost things that the player can find, in the order of their models. */
const items: Item[] = [
    { name: '红包', des: '校长，我的红包飞走了！里面有奶奶给的幸运币……' },
    { name: '棒棒糖', des: '我的棒棒糖不见了！我只舔了一口，真的只有一口！' },
    { name: '文件', des: '老师的文件被风卷走了，明天的春游名单在上面！' },
    { name: '手机', des: '谁看见一部手机？它一响，就会学鸭子叫。' },
    { name: '魔方', des: '魔方丢了！我只差最后一面就拼好了……' },
    { name: '游戏手柄', des: '我的游戏手柄躲起来了，它大概不想写作业。' },
];

const lost = rows(
    find_model,
    counted(
        items.map(({ name, des }, i) => ({
            name,
            desc: des,
            psdName: `mesh_finditem0${i + 1}`,
            modelName: `mod_finditem0${i + 1}`,
            interact: `find_item${i + 1}`,
        })),
    ),
);

/** Effects over a student when the player taps the student's icon, by type of event or task. */
const thanks = rows(
    interactive_event_after,
    counted([
        { eventType: 'play_truant', afterModel: 'eff_dianji_jingkong' },
        { eventType: 'cou_injured', afterModel: 'eff_dianji_kaixin' },
        { eventType: 'doze_off', afterModel: 'eff_dianji_jingkong' },
        { eventType: 'ques_answer', afterModel: 'eff_dianji_kaixin' },
        ...items.map((_, i) => ({ eventType: `find_item${i + 1}`, afterModel: 'eff_dianji_kaixin' })),
    ]),
);

/**
 * What students ask for when the school lacks it. For each row, only one student asks at a time: one per classroom if
 * `special` is true, otherwise one in the whole school.
 */
const wishes = rows(
    guide_unlock_behavior,
    counted([
        {
            behavior: 'go_classroom',
            next: '',
            style: { k: 1 as const, v: 'classDesk' },
            images: 'zhuoyi',
            special: true,
            desc: [
                '校长，我的课桌呢？我站着都站出根来了。',
                '我可以坐在书包上，可是书包不愿意。',
                '给我一张课桌吧，我保证不在上面画恐龙。',
            ],
        },
        {
            behavior: 'go_rest',
            next: '',
            style: { k: 3 as const, v: '' },
            images: '',
            special: true,
            desc: ['教室里好像少了点什么……'],
        },
        {
            behavior: 'go_lockers',
            next: '',
            style: { k: 3 as const, v: 'lockers' },
            images: 'guizi',
            special: true,
            desc: ['书包好重，能有个柜子吗？', '我的书包长大了，没有地方睡觉。'],
        },
        {
            behavior: 'go_waterdis',
            next: '',
            style: { k: 3 as const, v: 'waterdis' },
            images: 'yinshuiji',
            special: true,
            desc: ['渴……渴……我快变成葡萄干了。', '校长，给我们一台饮水机吧，咕咚咕咚那种！'],
        },
        // `v` names the lock of the room, since the room itself isn't there yet.
        {
            behavior: 'go_shop',
            next: '',
            style: { k: 2 as const, v: 'sho01lock' },
            images: 'shop',
            special: false,
            desc: ['口袋里的硬币说，它想出去走走。', '要是有个小卖部，我请你吃半块橡皮糖！'],
        },
        {
            behavior: 'go_diningroom_lineup',
            next: '',
            style: { k: 2 as const, v: 'can01lock' },
            images: 'dinner',
            special: false,
            desc: ['咕噜噜——不是我，是我的肚子在说话。', '校长，食堂什么时候开呀？我闻到隔壁学校的红烧肉了！'],
        },
    ]),
    { enable: false, priority: 0 },
);

/** Equipment that students ask for, in this order. */
const comforts = [
    { facility: 'waterdis', images: 'yinshuiji', desc: ['说了一上午话，嘴巴想喝水。', '有饮水机的话，我一天喝八杯！'] },
    { facility: 'lockers', images: 'guizi', desc: ['书包们在地上开会，我们没地方站了。'] },
    { facility: 'aircon', images: 'conditioner', desc: ['好热呀，铅笔都出汗了。', '校长，风去哪儿了？'] },
    { facility: 'tv', images: 'tv', desc: ['老师说恐龙很大，到底有多大？放给我们看看吧！'] },
];

const missing = rows(rest_unlock, counted(comforts));
const order = rows(guide_unlock_priority, [
    { id: 1, scene: 'classroom', priority: comforts.map(({ facility }) => facility) },
]);

/** School levels. The school's completion must exceed `built` percent. */
const ranks: [nickname: string, built: number, knowledge: number, bonus: string][] = [
    ['一间教室的小学', 0, 0, '校长的干劲'],
    ['烟囱会冒烟的小学', 5, 250, '一窝麻雀'],
    ['邻居都知道的小学', 8, 600, '一只想报名的小狗'],
    ['有秋千的小学', 9, 1200, '一串笑声'],
    ['区里的小星星', 11, 2000, '路灯的注目礼'],
    ['市里的小太阳', 15, 2800, '公交车多停一秒'],
    ['上过报纸的小学', 21, 3600, '一张歪歪的照片'],
    ['要排队报名的小学', 34, 5500, '一条长长的队伍'],
    ['全国有名的小学', 54, 8000, '会问路的鸽子'],
    ['月亮上也听说过的小学', 80, 9500, '一只转学的兔子'],
];

const levels = rows(
    school_levelCfg,
    counted(
        ranks.map(([nickname, bulidCompletion, achievement, des]) => ({ nickname, bulidCompletion, achievement, des })),
    ),
);

const chat = rows(ChatCfg, [{ id: 1, state: 'have_class', des: ['嘘，上课啦！'] }]);
const chatAbout = rows(ChatBehaviorCfg, [{ id: 1, state: 2, des: ['有人翻墙啦！'] }]);

export const eventTables = [chances, moodBands, lost, thanks, wishes, missing, order, levels, chat, chatAbout];
