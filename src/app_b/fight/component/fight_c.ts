import { floatOperation } from 'app_a/util/tool';
import { getInjuryReduction } from 'app_b/fight/xls/fight_base/fight_base.struct';
import type { EntityRecord } from 'zu_common/scene/single/global';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import { NumberC } from './number_c';
import type { ActionState } from './skill_con';

/** Fighter as described in the table. */
export interface FighterEntry extends EntityRecord {
    attack: number;
    defense: number;
    troops: number;
    skills: number[];
    camp: number;
    name: string;
}

export class CampC extends NumberC {}
/** Position of a fighter in its camp, from 1. */
export class IndexC extends NumberC {}

export class TargetC extends Component {
    /** Enemy that is attacked until it falls; 0 before the first choice. */
    monomer: number | undefined = 0;
    /** Enemies that a buff makes the fighter attack instead of `monomer`. */
    arr: number[] = [];
}

export class HpC extends Component {
    @writeNotify value: number;
    @writeNotify max: number;
    private lastTrigger: number;

    constructor(value: number) {
        super();
        this.value = value;
        this.max = value;
        this.lastTrigger = value;
    }

    reduceHp(amount: number) {
        this.value = Math.max(this.value - amount, 0);
    }

    addHp(amount: number) {
        this.value = Math.min(this.value + amount, this.max);
    }

    kill() {
        this.value = 0;
    }

    /**
     * Whether the hit points have changed by at least this fraction of the maximum since the last trigger. Negative
     * fractions are losses.
     */
    judgeTrigger(fraction: number): boolean {
        const change = this.value - this.lastTrigger;
        const needed = Math.ceil(floatOperation(this.max, fraction, 'mul'));
        return fraction > 0 ? change >= needed : change <= needed;
    }

    triggerEvent() {
        this.lastTrigger = this.value;
    }
}

const ATTRIBUTES = ['attack', 'troops', 'defense'] as const;
type Attribute = (typeof ATTRIBUTES)[number];

export class CombatDataC extends Component {
    attack: number;
    @writeNotify troops: number;
    injuryReduction = 0;
    private _defense = 0;
    /** Attributes that the fighter started with. Buffs can't change the others. */
    private readonly owned: Attribute[];

    constructor({ attack, troops, defense }: Partial<FighterEntry>) {
        super();
        this.attack = attack || 0;
        this.troops = troops || 0;
        this.defense = defense || 0;
        this.owned = ATTRIBUTES.filter((name) => this[name] !== 0);
    }

    @writeNotify
    get defense() {
        return this._defense;
    }

    set defense(value: number) {
        this._defense = value;
        this.injuryReduction = getInjuryReduction(value);
    }

    /** Changes an attribute of the fighter, even one that has sunk to 0: the end of a debuff must restore it. */
    gain(name: string, amount: number) {
        const attribute = this.owned.find((owned) => owned === name);
        if (attribute) this[attribute] = floatOperation(this[attribute], amount, 'add');
    }
}

export class FighterDataC extends Component {
    constructor(public name: string) {
        super();
    }
}

export class FighterActionC extends Component {
    @writeNotify value: ActionState | undefined = undefined;
}
