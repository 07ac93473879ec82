import { floatOperation } from 'app_a/util/tool';
import { logInfo } from 'app_b/fight/util/fight_log';
import { Component, writeNotify } from 'zu_utils/util/ecs';
import type { ActionState } from './skill_con';

/** A blow, as one of the two sees it. */
abstract class BlowC extends Component {
    value = 0;
    /** How far the blow has come, and who stands on its other end. */
    @writeNotify action: { action: ActionState; target: number } | undefined = undefined;
    protected abstract readonly label: string;

    /** Adds a share of the blow to it, or takes one away: all of it at most. */
    correct(factor: number) {
        const change = Math.ceil(floatOperation(this.value, factor, 'mul'));
        this.value = Math.max(this.value + change, 0);
        logInfo(this.label, factor, change);
    }
}

/** The blow that a fighter deals. */
export class DamageC extends BlowC {
    protected readonly label = '伤害修正';
}

/** The blow that a fighter receives. */
export class BeDamageC extends BlowC {
    protected readonly label = '被伤害修正';
}
