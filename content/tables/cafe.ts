import { InternetBarCfg } from 'app_b/cfg/internetBar/internet.struct';
import { INTERNET_CARDTYPE as card } from 'app_b/constant/internet_con';
import { rows } from './rows';

/**
 * Cards of the game in which a teacher looks for students in the internet café. The two students must be the last
 * cards of type `npc`. An X in a text stands for the amount that the card gives or takes.
 */
const deck = rows(
    InternetBarCfg,
    [
        {
            id: card.Master,
            cType: card.enemy,
            aggressivity: 2,
            blood: 5,
            name: '游戏大王',
            des: '他说再玩五分钟，已经说了五小时。点他，讲道理！',
            func: 'attack',
            isBlockMove: true,
            equip: 'wangbayouxi_icon_quantou',
        },
        {
            id: card.Boss,
            cType: card.enemy,
            aggressivity: 3,
            blood: 8,
            name: '网吧老板',
            des: '老板亲自来了！说服他，同学们就都能回家。',
            func: 'attack',
            isBlockMove: true,
            equip: 'wangbayouxi_icon_quantou',
        },
        {
            id: card.Jie,
            cType: card.npc,
            name: '热心姐姐',
            des: '她指了条近路：多走一步。',
            func: 'addMove',
        },
        {
            id: card.Wei,
            cType: card.npc,
            name: '话痨小伟',
            des: '他拉着老师聊装备，耽误了两步。',
            func: 'reduceMove',
        },
        {
            id: card.Parent,
            cType: card.npc,
            name: '家长',
            des: '也在找孩子，递来一杯热茶：体力加X。',
            func: 'addBlood',
        },
        {
            id: card.Student,
            cType: card.npc,
            name: '学生',
            des: '“老师！我……我在查资料！”找到一个！',
            func: 'addStu',
        },
        {
            id: card.Student3,
            cType: card.npc,
            name: '最后一个',
            des: '躲在椅子下面，鞋子露在外面。全找齐啦！',
            func: 'addStu',
        },
        { id: card.Bread, cType: card.food, name: '面包', des: '有点硬，像昨天的作业。体力加X。', func: 'bread' },
        { id: card.Bento, cType: card.food, name: '便当', des: '有肉！体力加X。', func: 'bento' },
        {
            id: card.Pointer,
            cType: card.equip,
            name: '教鞭',
            des: '只指黑板，从不打人。气势加X。',
            func: 'pointer',
            equip: 'wangbayouxi_icon_jiaobian',
        },
        {
            id: card.Ferule,
            cType: card.equip,
            name: '直尺',
            des: '直来直去，有理有据。气势加X。',
            func: 'ferule',
            equip: 'wangbayouxi_icon_chizi',
        },
        {
            id: card.Clip,
            cType: card.debuff,
            name: '捕鼠夹',
            des: '咔嚓！原来老鼠也上网。体力减X。',
            func: 'burrow',
        },
        {
            id: card.ObstaCle,
            cType: card.special,
            name: '椅子山',
            des: '椅子堆成了山，过一会儿才挪得开。',
            func: 'tunnel',
            // Disappears soon: several obstacles could otherwise surround the teacher.
            rounds: 1,
            isBlockMove: true,
        },
        {
            id: card.Virus,
            cType: card.debuff,
            name: '电脑病毒',
            des: '阿嚏！翻三张牌的工夫，气势减X。',
            func: 'virus',
            rounds: 3,
        },
        {
            id: card.Mould,
            cType: card.debuff,
            name: '隔夜泡面',
            des: '绿绿的，还在动……先缓一缓，气势减X。',
            func: 'mould',
            rounds: 3,
        },
        {
            id: card.Tunuel,
            cType: card.special,
            name: '地道',
            des: '下一张牌，翻哪儿都行！',
            func: 'tunnel',
        },
        { id: card.Flash, cType: card.special, name: '滑板', des: '嗖！这一步不算。', func: 'flash' },
        {
            id: card.Trans,
            cType: card.special,
            name: '传送门',
            des: '站稳了，要换地方啦！',
            func: 'transition',
        },
        {
            id: card.Insight,
            cType: card.special,
            name: '老花镜',
            des: '戴上它，什么都瞒不过老师。挑一张吧！',
            func: 'insight',
        },
    ].map((row) => ({ ...row, image: `wangbayouxi_card_${row.id}` })),
    { aggressivity: 0, blood: 0, equip: '', rounds: 0, minRounds: 0, isBlockMove: false },
);

export const cafeTables = [deck];
