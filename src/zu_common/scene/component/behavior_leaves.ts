import { StateNode } from './behavior_composites';
import {
    type BehaviorNodeCfg,
    ConditionNode,
    DoActionNode,
    type EventType,
    type NodeParent,
    type Result,
    type StoreEvent,
} from './behavior_node';
import type { BehaviorTree } from './behavior_tree';

// ---- conditions

/** A condition with state for each entity, in `tree.args`. */
abstract class StatefulCondition extends ConditionNode {
    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.id = tree.allocId(this, parent);
    }
}

/**
 * True for the first `value` checks, or for a random number between `min` and `max`. The loop around it resets the
 * count; without a loop it is always false.
 */
export class CountNode extends StatefulCondition {
    declare range: Range;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.range = readRange(cfg);
        await super.init(tree, parent, cfg);
    }

    override reset(tree: BehaviorTree) {
        tree.args[this.id - 1] = randomIn(tree, this.range);
    }

    override condition(tree: BehaviorTree): boolean {
        const left = tree.args[this.id - 1];
        if (!(left > 0)) return false;
        tree.args[this.id - 1] = left - 1;
        return true;
    }
}

/**
 * True once, then false for `value` milliseconds of simulated time, or for a random time between `min` and `max`. True
 * again earlier if the loop around it is entered again.
 */
export class CooldownNode extends StatefulCondition {
    declare range: Range;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.range = readRange(cfg);
        await super.init(tree, parent, cfg);
    }

    override reset(tree: BehaviorTree) {
        tree.args[this.id - 1] = 0;
    }

    override condition(tree: BehaviorTree): boolean {
        const now = tree.frame.data.curTime;
        if (tree.args[this.id - 1] > now) return false;
        tree.args[this.id - 1] = now + randomIn(tree, this.range);
        return true;
    }
}

/** Token bucket: true `max` times per `frequency` simulated milliseconds. Unused passes are kept, up to `max`. */
export class FlowControlNode extends StatefulCondition {
    frequency = 1000;
    max = 1;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.frequency = cfg.frequency || 1000;
        this.max = cfg.max || 1;
        await super.init(tree, parent, cfg);
    }

    override reset(tree: BehaviorTree) {
        tree.args[this.id - 1] = { time: 0, count: 0 };
    }

    override condition(tree: BehaviorTree): boolean {
        if (!tree.args[this.id - 1]) this.reset(tree);
        const bucket: { time: number; count: number } = tree.args[this.id - 1];
        if (bucket.count > 1) {
            bucket.count--;
            return true;
        }
        const now = tree.frame.data.curTime;
        const passes = Math.trunc(((now - bucket.time) * this.max) / this.frequency + bucket.count);
        if (passes < 1) return false;
        bucket.count = Math.min(passes, this.max) - 1;
        bucket.time = now;
        return true;
    }
}

export class RandNode extends ConditionNode {
    probability = 0;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.probability = cfg.probability ?? 0;
        await super.init(tree, parent, cfg);
    }

    override condition(tree: BehaviorTree): boolean {
        return tree.calc.rand.nextFloat(0, 1) < this.probability;
    }
}

/** Sets the next state of the enclosing `StateNode`. */
export class StateJumpNode extends ConditionNode {
    declare target: number | string;
    declare states: StateNode;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.target = cfg.value;
        let up: NodeParent | undefined = parent;
        while (up && !(up instanceof StateNode)) up = up.getParent();
        if (!up) throw new Error('a StateJumpNode stands outside of any StateNode');
        this.states = up;
    }

    override enter(tree: BehaviorTree): Result {
        this.states.jump(tree, this.target);
        return true;
    }
}

/** Calls the function `funcName` of the world's `Calc`. Succeeds if the result is truthy. */
export class FuncNode extends ConditionNode {
    declare funcName: string;
    declare funcArgs: unknown;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.funcName = cfg.funcName;
        this.funcArgs = cfg.funcArgs;
        await super.init(tree, parent, cfg);
    }

    override enter(tree: BehaviorTree): Result {
        const functions = tree.calc as unknown as Record<string, (entity: number, args: unknown) => unknown>;
        return !!functions[this.funcName](tree.entity, this.funcArgs);
    }
}

// ---- actions

/**
 * Waits for `value` milliseconds of simulated time, or for a random time between `min` and `max`. Succeeds if its
 * precondition is still true after that time.
 */
export class SleepNode extends DoActionNode {
    declare range: Range;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.range = readRange(cfg);
        this.id = tree.allocId(this, parent);
        await super.init(tree, parent, cfg);
    }

    override reset(tree: BehaviorTree) {
        tree.args[this.id - 1] = 0;
    }

    override enter1(tree: BehaviorTree): Result {
        tree.args[this.id - 1] = tree.frame.data.curTime + randomIn(tree, this.range);
        return undefined;
    }

    override waitNextTime(tree: BehaviorTree): number {
        return tree.args[this.id - 1];
    }

    override timeEnter1(tree: BehaviorTree, _time: number, condition: boolean): Result {
        tree.args[this.id - 1] = 0;
        return condition;
    }

    override eventEnter1(
        tree: BehaviorTree,
        _key: string,
        _event: StoreEvent,
        _type: EventType,
        condition: boolean,
    ): Result {
        return this.timeEnter1(tree, 0, condition);
    }
}

interface Range {
    min: number;
    max: number;
}

function readRange({ value, min, max }: BehaviorNodeCfg): Range {
    return { min: min || value || 0, max: max || value || 0 };
}

function randomIn(tree: BehaviorTree, { min, max }: Range): number {
    return max > min ? tree.calc.rand.nextInt(min, max) : min;
}
