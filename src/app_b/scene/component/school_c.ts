import { floatOperation } from 'app_a/util/tool';
import {
    ANGRY_MOOD,
    BAR_MOOD,
    CAN_FAIL,
    CAN_SUCCESS,
    CLA_MOOD,
    COU_MOOD,
    HAPPY_MOOD,
} from 'app_b/cfg/basics/basics.struct';
import { Store, saved } from 'app_b/ecs/component/saved';
import { makeDice, NewcomerDice } from 'app_b/scene/dice';
import { calculationItemMoodAccumulation } from 'app_b/utils/school_decoration_tool';
import type { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { Rand } from 'zu_utils/math/rand';
import { json, map, U32 } from 'zu_utils/serialization/record';
import { writeNotify } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/component/school_c';

/** Changes of the students' mood by cause, and bonuses of the furniture by room. */
export class EmotionControlC {
    variation: Record<string, number> = {
        class_mood: Number.parseInt(CLA_MOOD, 10),
        eat_ok_mood: Number.parseInt(CAN_SUCCESS, 10),
        eat_err_mood: Number.parseInt(CAN_FAIL, 10),
        happy: Number.parseInt(HAPPY_MOOD, 10),
        angry: Number.parseInt(ANGRY_MOOD, 10),
        cou_mood: Number.parseInt(COU_MOOD, 10),
        par_mood: Number.parseInt(BAR_MOOD, 10),
    };
    map = new Map<string, number>();

    setRoom(bonuses: Map<string, number>) {
        this.map = bonuses;
    }

    getVariation(key: string): number {
        return this.variation[key] || 0;
    }

    /** Returns the change of mood by a lesson in this room. Without a room, ignores the effect of furniture. */
    getClassDeduction(room: string | null = null): number {
        const deduction = this.getVariation('class_mood');
        if (!room) return deduction;
        if (!this.map.has(room)) calculationItemMoodAccumulation(this.map.set(room, 0));
        return deduction + (this.map.get(room) ?? 0);
    }

    addVariation(key: string, delta: number) {
        if (this.variation[key]) this.variation[key] += delta;
    }
}

export interface RegularIncome {
    schSubsidy: number;
    stuSubsidy: number;
}

export interface RandomIncome {
    consumer: number;
    extra: number;
    finish: number;
    tuition: number;
}

export interface Income {
    regular: RegularIncome;
    random: RandomIncome;
}

/** Regular amounts are per game hour, the others per event. */
export interface EconomyInfo {
    income: Income;
    spend: { random: number; regular: number };
}

/** Income and expenses of the school. */
export class EconomyC {
    data: EconomyInfo = {
        income: {
            regular: { schSubsidy: 0, stuSubsidy: 0 },
            random: { consumer: 0, extra: 0, finish: 0, tuition: 0 },
        },
        spend: { random: 0, regular: 0 },
    };
    incomeMap = new Map<string, Income>();
    @writeNotify _state = false;

    set(data: EconomyInfo, incomeMap: Map<string, Income>) {
        this.data = data;
        this.incomeMap = incomeMap;
    }

    roomEconomyInfoUpdata(incomeMap: Map<string, Income>) {
        this.incomeMap = incomeMap;
    }

    getAllEconomyInfo() {
        return this.data;
    }

    getRoomEconomyInfo() {
        return this.incomeMap;
    }

    economyInfoUpdata(amount = 10, regular = false, key = 'schSubsidy') {
        const { income } = this.data;
        this.add(regular ? income.regular : income.random, key, amount, '收益类型错误');
    }

    spendInfoUpdata(amount = 0, key = 'regular') {
        this.add(this.data.spend, key, amount, '支出类型错误');
    }

    economyInfoReplace(income: Income) {
        this.data.income = income;
        this._state = !this._state;
    }

    private add<T extends object>(amounts: T, key: string, amount: number, refusal: string) {
        if (!Object.hasOwn(amounts, key)) {
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(refusal, key);
            return;
        }
        const sums = amounts as Record<string, number>;
        sums[key] = floatOperation(sums[key], amount, 'add');
        this._state = !this._state;
    }
}

export interface OwnedCard {
    num: number;
    level: number;
}

/** The album of buff cards that the player has drawn. */
export class CardInfoSingle extends Store {
    @saved(map(U32, json<OwnedCard>())) info = new Map<number, OwnedCard>();
    @writeNotify _state = true;

    init() {
        this.info = new Map();
        this._state = !this._state;
    }

    setCardInfo(cardId: number, card: OwnedCard) {
        this.info.set(cardId, card);
        this._state = !this._state;
    }

    getCardInfo() {
        return this.info;
    }
}

/**
 * Random generators of the school. All but `order` draw the same numbers in a replayed frame, so that a replay of the
 * command log gives the same school. Each purpose has its own generator: random behaviour of characters doesn't change
 * what the rules draw.
 */
export class RandomC {
    /** Used by rules and commands. */
    info!: Rand;
    /** Used for the looks of new characters. */
    faces!: NewcomerDice;
    /** Used for the behaviour of characters, and for the chances of skills and cards. */
    life!: Rand;
    /** Used for events that only happen while the school is played, not in a replay. */
    luck!: Rand;
    /** Used for lists that must have the same order at every start. Shuffle them once per run. */
    order!: Rand;

    seed(seed: number, frame: FrameTime) {
        this.info = makeDice(seed, frame);
        this.faces = new NewcomerDice(seed + 1, frame);
        this.life = makeDice(seed + 2, frame);
        this.luck = makeDice(seed + 3, frame);
        this.order = new Rand(seed + 4);
    }
}
