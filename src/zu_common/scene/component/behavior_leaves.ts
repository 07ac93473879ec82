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

/** A condition that keeps something for each entity. */
abstract class KeepingCondition extends ConditionNode {
    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.id = tree.allocId(this, parent);
    }
}

/** Lets pass so many times. */
export class CountNode extends KeepingCondition {
    declare range: Range;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.range = readRange(cfg);
        await super.init(tree, parent, cfg);
    }

    override reset(tree: BehaviorTree) {
        tree.args[this.id - 1] = drawFrom(tree, this.range);
    }

    override condition(tree: BehaviorTree): boolean {
        const left = tree.args[this.id - 1];
        if (!(left > 0)) return false;
        tree.args[this.id - 1] = left - 1;
        return true;
    }
}

/** Lets pass once, then not for a while. */
export class CooldownNode extends KeepingCondition {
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
        tree.args[this.id - 1] = now + drawFrom(tree, this.range);
        return true;
    }
}

/** Lets pass `max` times in `frequency` milliseconds. What isn't used is kept, up to `max`. */
export class FlowControlNode extends KeepingCondition {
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
        const kept: { time: number; count: number } = tree.args[this.id - 1];
        if (kept.count > 1) {
            kept.count--;
            return true;
        }
        const now = tree.frame.data.curTime;
        const passes = Math.trunc(((now - kept.time) * this.max) / this.frequency + kept.count);
        if (passes < 1) return false;
        kept.count = Math.min(passes, this.max) - 1;
        kept.time = now;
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

/** Names the next state of the `StateNode` around it. */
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

/** Answers what a function of the world's `Calc` answers. */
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

/** Waits for a while, then answers its condition. */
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
        tree.args[this.id - 1] = tree.frame.data.curTime + drawFrom(tree, this.range);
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

function drawFrom(tree: BehaviorTree, { min, max }: Range): number {
    return max > min ? tree.calc.rand.nextInt(min, max) : min;
}
