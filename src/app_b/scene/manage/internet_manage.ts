import { INTERNET_CARDTYPE } from 'app_b/constant/internet_con';

/** A place on the table, counted from 0. */
export type Cell = [row: number, column: number];

/** A card on the table of the internet café's game: a row of its table, or the teacher. */
export interface InternetCardInfo {
    cType: number;
    id: number;
    /** Attack. */
    aggressivity: number;
    /** Health now, and when full. */
    blood: number;
    totalBlood: number;
    /** The picture of what it fights with. */
    equip: string;
    /** The effect, by its name below. */
    func: string;
    /** What is said of it. An X stands for the amount. */
    des: string;
    image: string;
    name: string;
    /** Nobody can step onto it. */
    isBlockMove: boolean;
    /** For how many openings its effect lasts. */
    rounds: number;
    minRounds: number;
}

/** Who goes when nobody else is meant. */
const TEACHER = {
    cType: INTERNET_CARDTYPE.enemy,
    id: 1000,
    aggressivity: 3,
    blood: 13,
    equip: 'wangbayouxi_icon_quantou',
    func: '',
    des: '',
    image: 'mod_teacher08',
    name: '老师',
    isBlockMove: false,
    rounds: 0,
    minRounds: 0,
};

/** A card of this row of the table, in full health. */
export const initCard = (row: Omit<InternetCardInfo, 'totalBlood'> = TEACHER): InternetCardInfo => ({
    ...row,
    totalBlood: row.blood,
});

/** What ends by itself after so many further openings: a pile of chairs, or a weakness. */
export interface TimedCard {
    cell: Cell;
    left: number;
    id: number;
    /** The attack that the teacher gets back. */
    attack: number;
}

/** What a card does. It works on copies, but for the table's timed cards. */
export interface CardEffect {
    curr: InternetCardInfo;
    ene: InternetCardInfo;
    idx: Cell;
    limit: TimedCard[];
    moveNum: number;
    /** Students who will come to the school. */
    stuNum: number;
    /** What is shown of it: a kind of change and its amount, or nothing. */
    buffValue: [] | [kind: number, amount: number];
}

const HEALTH = 0;
const ATTACK = 1;
const LOSS = 3;

const percent = (value: number, share: number) => Math.floor((value * share) / 100);

function heal(effect: CardEffect, share: number) {
    const { curr } = effect;
    const amount = Math.max(1, percent(curr.totalBlood, share));
    curr.blood = Math.min(curr.totalBlood, curr.blood + amount);
    effect.buffValue = [HEALTH, amount];
    return effect;
}

function arm(effect: CardEffect, share: number) {
    const { curr, ene } = effect;
    const amount = Math.max(1, percent(curr.aggressivity, share));
    curr.aggressivity += amount;
    curr.equip = ene.equip;
    effect.buffValue = [ATTACK, amount];
    return effect;
}

/** For a while. */
function weaken(effect: CardEffect, share: number) {
    const { curr, ene, idx, limit } = effect;
    const attack = percent(curr.aggressivity, share);
    curr.aggressivity -= attack;
    limit.push({ cell: idx, left: ene.rounds, id: ene.id, attack });
    effect.buffValue = [LOSS, attack];
    return effect;
}

const nothing = (effect: CardEffect) => effect;

const ANTIDOTE_FOR = 5;

const effects = {
    bread: (effect: CardEffect) => heal(effect, 20),
    bento: (effect: CardEffect) => heal(effect, 40),
    addBlood(effect: CardEffect) {
        for (const timed of effect.limit) if (timed.attack === ANTIDOTE_FOR) timed.left = 0;
        return heal(effect, 30);
    },
    pointer: (effect: CardEffect) => arm(effect, 50),
    ferule: (effect: CardEffect) => arm(effect, 25),
    burrow(effect: CardEffect) {
        const { curr } = effect;
        const amount = percent(curr.totalBlood, 20);
        curr.blood = Math.max(1, curr.blood - amount);
        effect.buffValue = [LOSS, amount];
        return effect;
    },
    virus: (effect: CardEffect) => weaken(effect, 50),
    mould: (effect: CardEffect) => weaken(effect, 25),
    reduceMove: (effect: CardEffect) => Object.assign(effect, { moveNum: effect.moveNum - 2 }),
    addMove: (effect: CardEffect) => Object.assign(effect, { moveNum: effect.moveNum + 1 }),
    addStu: (effect: CardEffect) => Object.assign(effect, { stuNum: effect.stuNum + 1 }),
    // What these do is a matter of the table, not of the teacher.
    tunnel: nothing,
    flash: nothing,
    transition: nothing,
    insight: nothing,
    graspLastStu: nothing,
};

/** They strike in turns, the teacher first, until one of them can't go on. */
function attack(teacher: InternetCardInfo, enemy: InternetCardInfo): InternetCardInfo {
    while (teacher.blood > 0 && enemy.blood > 0) {
        enemy.blood -= teacher.aggressivity;
        if (enemy.blood > 0) teacher.blood = Math.max(0, teacher.blood - enemy.aggressivity);
    }
    return teacher;
}

export type EffectName = keyof typeof effects;

/** What the cards of the internet café do, by the names in their table. */
export const InternetManage = { ...effects, attack };
