import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { lotteryGeneralRewardCfg, lotteryRewardCfg } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { counted, rows } from './rows';

interface Card {
    number: number;
    name: string;
    des: string;
    /** Key by which the rules find the card's effect; no two cards may share one. */
    key: number;
    quality: 1 | 2 | 3 | 4;
    /** Set if the card stands for a character. */
    person?: true;
    event: 'addMoney' | 'awaken' | 'notPenalty';
    /** Probability of `event` by level; 0 for cards that raise the hourly income instead. */
    chance: number[];
    income: number[];
    /** Time of day that the album shows as the beginning of the effect. */
    time: string;
}

const same = (value: number) => [value, value, value, value, value];

export const cards: Card[] = [
    {
        number: 1010,
        name: '御厨阿宝',
        des: '路过食堂撒一把葱花，饭就更香了。',
        key: 1,
        quality: 3,
        person: true,
        event: 'addMoney',
        chance: same(1),
        income: [1, 2, 3, 4, 5],
        time: '11:30',
    },
    {
        number: 1020,
        name: '教导主任阿敏',
        des: '她走过走廊，连蚊子都坐直了。谁打瞌睡，轻轻拍醒。',
        key: 2,
        quality: 3,
        person: true,
        event: 'awaken',
        chance: [0.3, 0.45, 0.6, 0.8, 1],
        income: same(0),
        time: '07:30',
    },
    {
        number: 1030,
        name: '和气先生',
        des: '他相信每个孩子。去思过屋看看，牵着小手就出来了。',
        key: 3,
        quality: 2,
        person: true,
        event: 'notPenalty',
        chance: [0.4, 0.55, 0.7, 0.85, 1],
        income: same(0),
        time: '07:30',
    },
    {
        number: 1040,
        name: '谢谢卡',
        des: '一张画满小花的谢谢卡，赞助人看了会再掏一次口袋。',
        key: 6,
        quality: 1,
        event: 'addMoney',
        chance: same(1),
        income: [100, 200, 400, 700, 1000],
        time: '06:30',
    },
    {
        number: 1050,
        name: '存钱猪猪',
        des: '摇一摇，叮当响。它每小时打一个金币味的嗝。',
        key: 7,
        quality: 2,
        event: 'addMoney',
        chance: same(0),
        income: [2, 4, 8, 14, 20],
        time: '07:00',
    },
    {
        number: 1060,
        name: '校门口的老榕树',
        des: '风一吹，掉下来的不是叶子。嘘，别告诉别人。',
        key: 8,
        quality: 4,
        event: 'addMoney',
        chance: same(0),
        income: [4, 8, 15, 25, 40],
        time: '07:00',
    },
];

const levels = [1, 2, 3, 4, 5];

const album = rows(
    CardCfg,
    cards.flatMap(({ number, name, des, key, quality, person, time }) => {
        const card = { name, des, quality, cardType: person ? 1 : 0, cardID: key, time, photo: `card_${number}` };
        const rowsOfLevels = levels.map((Level) => ({
            ...card,
            id: number * 10 + Level,
            Level,
            affect: [number * 10 + Level],
        }));
        // The rules also look up characters by the card's number without a level.
        return person ? [{ ...card, id: number, Level: 0, affect: [] as number[] }, ...rowsOfLevels] : rowsOfLevels;
    }),
);

const buffs = rows(
    BuffCfg,
    cards.flatMap(({ number, event, chance, income }) =>
        levels.map((level, i) => ({
            id: number * 10 + level,
            eventName: event,
            probability: chance[i]!,
            income: income[i]!,
        })),
    ),
    { buffType: 0, timer: 0, buffName: '', executionTimes: -1, behaviorState: '' },
);

/** Total number of pieces with which a card leaves each level. Above level 5, its effect stays the same. */
const pieces = rows(
    CardLevelCfg,
    [3, 8, 18, 40, 999].map((upgrade, i) => ({ id: i + 1, upgrade })),
);

const coins = 1;
const piecesOf = (card: number) => 10_000 + 10 * card;

type Prize = [prize: number, min: number, max: number, rate: number];

const prizes = (list: Prize[]) => counted(list.map(([aid, min, max, rate]) => ({ aid, min, max, rate })));

/** Prizes of every tenth draw, beginning with the first. */
const festive = rows(
    lotteryGeneralRewardCfg,
    prizes([
        [coins, 100, 300, 20],
        [piecesOf(1010), 1, 2, 15],
        [piecesOf(1020), 1, 2, 15],
        [piecesOf(1050), 1, 2, 30],
        [piecesOf(1060), 1, 1, 20],
    ]),
);

const everyday = rows(
    lotteryRewardCfg,
    prizes([
        [coins, 30, 100, 50],
        [coins, 100, 200, 15],
        [piecesOf(1040), 1, 2, 10],
        [piecesOf(1030), 1, 2, 8],
        [piecesOf(1050), 1, 1, 8],
        [piecesOf(1010), 1, 1, 4],
        [piecesOf(1020), 1, 1, 4],
        [piecesOf(1060), 1, 1, 2],
    ]),
);

export const cardTables = [album, buffs, pieces, festive, everyday];
