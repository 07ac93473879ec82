import { InternetBarCfg } from 'app_b/cfg/internetBar/internet.struct';
import { INTERNET_CARDTYPE as card } from 'app_b/constant/internet_con';
import { rows } from './rows';

/** The teacher looks for pupils in the net café. Rules draw enemies and people by their place among their kind. */
const deck = rows(
    InternetBarCfg,
    [
        {
            id: card.Master,
            cType: card.enemy,
            aggressivity: 2,
            blood: 5,
            name: '游戏大王',
            des: '他说再玩五分钟，已经说了五小时。',
            func: 'attack',
        },
        {
            id: card.Boss,
            cType: card.enemy,
            aggressivity: 3,
            blood: 8,
            name: '老板',
            des: '键盘上有瓜子壳，他的心里有账本。',
            func: 'attack',
        },
        {
            id: card.Jie,
            cType: card.npc,
            name: '小洁',
            des: '她指了指后门：你的学生往那边跑了。多走 X 步。',
            func: 'addMove',
        },
        { id: card.Wei, cType: card.npc, name: '小伟', des: '他缠着你聊天，少走 X 步。', func: 'reduceMove' },
        { id: card.Parent, cType: card.npc, name: '家长', des: '找孩子找到一半，顺手递来一杯热茶。', func: 'addBlood' },
        { id: card.Student, cType: card.npc, name: '学生', des: '"老师！我……我在查资料！"', func: 'addStu' },
        {
            id: card.Student3,
            cType: card.npc,
            name: '最后一个学生',
            des: '他藏在椅子下面，鞋子露在外面。',
            func: 'graspLastStu',
        },
        { id: card.Bread, cType: card.food, name: '面包', des: '有点硬，像昨天的作业。', func: 'bread' },
        { id: card.Bento, cType: card.food, name: '便当', des: '有肉！老师满血复活。', func: 'bento' },
        {
            id: card.Pointer,
            cType: card.equip,
            name: '教鞭',
            des: '只指黑板，从不打人。',
            func: 'pointer',
            equip: 'wangbayouxi_icon_jiaobian',
        },
        {
            id: card.Ferule,
            cType: card.equip,
            name: '直尺',
            des: '直来直去，量到哪儿说到哪儿。',
            func: 'ferule',
            equip: 'wangbayouxi_icon_chizi',
        },
        { id: card.Clip, cType: card.debuff, name: '捕鼠夹', des: '咔嚓！原来老鼠也上网。', func: 'burrow' },
        {
            id: card.ObstaCle,
            cType: card.special,
            name: '椅子山',
            des: '椅子堆成了山，等一等才挪得开。',
            func: 'tunnel',
            rounds: 5,
            isBlockMove: true,
        },
        { id: card.Virus, cType: card.debuff, name: '电脑病毒', des: '阿嚏！力气少了一半。', func: 'virus', rounds: 3 },
        { id: card.Mould, cType: card.debuff, name: '发霉的泡面', des: '绿绿的，还在动……', func: 'mould', rounds: 3 },
        { id: card.Tunuel, cType: card.special, name: '地道', des: '一头钻进去，从另一头出来。', func: 'tunnel' },
        { id: card.Flash, cType: card.special, name: '闪光灯', des: '咔！看清了一片。', func: 'flash' },
        { id: card.Trans, cType: card.special, name: '传送门', des: '站稳了，要换地方啦。', func: 'transition' },
        { id: card.Insight, cType: card.special, name: '老花镜', des: '戴上它，什么都瞒不过老师。', func: 'insight' },
    ].map((row) => ({ ...row, image: `wangbayouxi_card_${row.id}` })),
    { aggressivity: 0, blood: 0, equip: '', rounds: 0, minRounds: 0, isBlockMove: false },
);

export const cafeTables = [deck];
