import { floatOperation } from 'app_a/util/tool';
import { logInfo } from 'app_b/fight/util/fight_log';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { ActionState } from './skill_con';

/** Damage of an attack, from the side of one of the two fighters. */
abstract class BlowC extends Component {
    value = 0;
    /** Latest step of the attack, and the other fighter. */
    @writeNotify action: { action: ActionState; target: number } | undefined = undefined;
    protected abstract readonly label: string;

    /** Changes the damage by a fraction of itself. It can't become negative. */
    correct(factor: number) {
        const change = Math.ceil(floatOperation(this.value, factor, 'mul'));
        this.value = Math.max(this.value + change, 0);
        logInfo(this.label, factor, change);
    }
}

/** Damage that a fighter deals. */
export class DamageC extends BlowC {
    protected readonly label = '伤害修正';
}

/** Damage that a fighter receives. */
export class BeDamageC extends BlowC {
    protected readonly label = '被伤害修正';
}
