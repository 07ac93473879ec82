import type { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import { nextTimeCmp } from 'zu_common/scene/component/common';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import { Heap } from 'zu_utils/util/heap';
import { FromRow } from './row';
import type { Skill } from './skill';
import { named } from './skill_con';

/** The kinds of fire type that aren't one step among many. */
export const BuffFireType = { round: 'round', damage: 'damage' };

/** What the rules read of a buff. */
export const BuffAttrKey = named(
    'id',
    'fireType',
    'fireCondition',
    'fireMaxTimes',
    'cooldown',
    'addup',
    'liveTime',
    'upEffectFunc',
    'upEffectType',
    'upEffectArgs',
    'fireEffectFunc',
    'fireEffectType',
    'fireEffectArgs',
    'downEffectFunc',
    'downEffectType',
    'downEffectArgs',
    'closeEffectFunc',
    'closeEffectType',
    'closeEffectArgs',
);

/** The phases of a buff, as its effects are told them. */
export enum BuffActionType {
    up = 1,
    fire,
    down,
    close,
}

/** What can become of a buff. */
export enum ActionBuffType {
    add = 1,
    down,
    timeout,
    clear,
}

export interface ActionBuff {
    action: ActionBuffType;
    buff: Buff;
}

/** A buff row may count several triggers as one, and may have an effect for when its time is over. */
export type BuffRow = BuffModel & {
    addup?: number;
    closeEffectFunc?: string;
    closeEffectType?: string;
    closeEffectArgs?: number;
};

export class Buff extends FromRow<BuffRow> {
    /** How often it was triggered. */
    times = 0;
    /** The round in which it is due, or ENDS_WITH_STEP. */
    nextTime = 0;
    /** The round before which it may not fire again. */
    cooldownTime = 0;

    constructor(
        row: BuffRow,
        /** Whose skill made it. The holder is whoever's group keeps it. */
        readonly fighter: number,
        readonly skill: Skill,
        readonly level = 1,
    ) {
        super(row);
    }

    get isOver(): boolean {
        const most = this.get(BuffAttrKey.fireMaxTimes);
        return most !== -1 && this.times > most;
    }
}

export const ENDS_WITH_STEP = -1;

/** The buffs of a fighter. */
export class BuffGroupC extends Component {
    /** These end with the current step of a cast. */
    instant: Buff[] = [];
    map = new Map<string, Set<Buff>>();
    roundHeap: Heap<Buff> | undefined = undefined;
    /** The same, timed in frames. */
    heap: Heap<Buff> | undefined = undefined;
    @writeNotify actionBuff: ActionBuff | undefined = undefined;

    addBuff(buff: Buff, fireType: string, isRound: boolean) {
        this.addMap(buff, fireType);
        if (buff.nextTime > 0) (isRound ? this.getRoundHeap() : this.getHeap()).insert(buff);
        this.actionBuff = { action: ActionBuffType.add, buff };
    }

    addRoundBuff(buff: Buff) {
        this.getRoundHeap().insert(buff);
        this.actionBuff = { action: ActionBuffType.add, buff };
    }

    addIntervalBuff(buff: Buff) {
        this.getHeap().insert(buff);
        this.actionBuff = { action: ActionBuffType.add, buff };
    }

    addMap(buff: Buff, fireType: string) {
        const buffs = this.map.get(fireType);
        if (buffs) buffs.add(buff);
        else this.map.set(fireType, new Set([buff]));
    }

    getBuffs(fireType: string) {
        return this.map.get(fireType);
    }

    delBuff(buff: Buff, fireType: string): boolean {
        return this.map.get(fireType)?.delete(buff) ?? false;
    }

    getInstant() {
        return this.instant;
    }

    getHeap(): Heap<Buff> {
        this.heap ??= new Heap<Buff>(nextTimeCmp);
        return this.heap;
    }

    getRoundHeap(): Heap<Buff> {
        this.roundHeap ??= new Heap<Buff>(nextTimeCmp);
        return this.roundHeap;
    }
}
