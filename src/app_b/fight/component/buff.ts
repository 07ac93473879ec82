import type { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import { nextTimeCmp } from 'zu_common/scene/component/common';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import { Heap } from 'zu_utils/util/heap';
import { FromRow } from './row';
import type { Skill } from './skill';
import { named } from './skill_con';

/** Fire types of buffs. The other steps of a cast or an attack (`SkillCastState`) are valid fire types too. */
export const BuffFireType = { round: 'round', damage: 'damage' };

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

/** Phases of a buff, passed to its effects. */
export enum BuffActionType {
    up = 1,
    fire,
    down,
    close,
}

/** Changes of a buff that `actionBuff` reports. */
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

/** `addup` is the number of triggers per effect. `closeEffect...` runs when the buff times out or is cleared. */
export type BuffRow = BuffModel & {
    addup?: number;
    closeEffectFunc?: string;
    closeEffectType?: string;
    closeEffectArgs?: number;
};

export class Buff extends FromRow<BuffRow> {
    /** Number of triggers so far. */
    times = 0;
    /** Round in which the buff is due, `ENDS_WITH_STEP`, or 0 if it is never due. */
    nextTime = 0;
    /** First round in which the buff may fire again. */
    cooldownTime = 0;

    constructor(
        row: BuffRow,
        /** Fighter whose skill created the buff. The buff may affect another fighter, its holder. */
        readonly fighter: number,
        readonly skill: Skill,
        readonly level = 1,
    ) {
        super(row);
    }

    get isOver(): boolean {
        const max = this.get(BuffAttrKey.fireMaxTimes);
        return max !== -1 && this.times > max;
    }
}

export const ENDS_WITH_STEP = -1;

/** Buffs of a fighter. */
export class BuffGroupC extends Component {
    /** Buffs that end with the current cast. */
    instant: Buff[] = [];
    map = new Map<string, Set<Buff>>();
    /** Buffs by the round in which they are due. */
    roundHeap: Heap<Buff> | undefined = undefined;
    /** Buffs by `nextTime`, for battles without rounds. Never filled, since all battles have rounds. */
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
