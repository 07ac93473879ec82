import { INTERNET_CARDTYPE } from 'app_b/constant/internet_con';

/** Position on the board, counted from 0. */
export type Cell = [row: number, column: number];

/** A card on the board of the internet café's game: a row of the card table, or the teacher. */
export interface InternetCardInfo {
    cType: number;
    id: number;
    /** Attack. */
    aggressivity: number;
    /** Current health. */
    blood: number;
    /** Maximum health. */
    totalBlood: number;
    /** Image of the card's weapon. */
    equip: string;
    /** Name of the card's effect in `InternetManage`. */
    func: string;
    /** Description. An X stands for the amount of the effect. */
    des: string;
    image: string;
    name: string;
    /** Whether the card blocks the teacher's way. */
    isBlockMove: boolean;
    /** Number of cards that can be turned before the card's effect ends. */
    rounds: number;
    minRounds: number;
}

/** The teacher's card. */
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

/** Creates a card with full health from a row of the card table. Without a row, creates the teacher's card. */
export const initCard = (row: Omit<InternetCardInfo, 'totalBlood'> = TEACHER): InternetCardInfo => ({
    ...row,
    totalBlood: row.blood,
});

/**
 * A temporary effect: a pile of chairs, or a weakness. `left` more cards can be turned before it ends. Every turned
 * card adds an entry, usually without effect.
 */
export interface TimedCard {
    cell: Cell;
    left: number;
    id: number;
    /** Attack points that the teacher gets back at the end. */
    attack: number;
}

/** Input and result of a card's effect. Only `limit` belongs to the board: changes to it take effect immediately. */
export interface CardEffect {
    curr: InternetCardInfo;
    ene: InternetCardInfo;
    idx: Cell;
    limit: TimedCard[];
    moveNum: number;
    /** Students who will come to the school. */
    stuNum: number;
    /** Change to display: its kind and amount, or empty. */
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

/** Temporarily reduces the teacher's attack. */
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
    // No change here: the rules for moves and draws look for the ids of these cards.
    tunnel: nothing,
    flash: nothing,
    transition: nothing,
    insight: nothing,
    graspLastStu: nothing,
};

/** Lets teacher and enemy strike in turns, the teacher first, until one has no health left. Returns the teacher. */
function attack(teacher: InternetCardInfo, enemy: InternetCardInfo): InternetCardInfo {
    while (teacher.blood > 0 && enemy.blood > 0) {
        enemy.blood -= teacher.aggressivity;
        if (enemy.blood > 0) teacher.blood = Math.max(0, teacher.blood - enemy.aggressivity);
    }
    return teacher;
}

export type EffectName = keyof typeof effects;

/** Effects of the internet café's cards, by `func` in the card table. */
export const InternetManage = { ...effects, attack };
