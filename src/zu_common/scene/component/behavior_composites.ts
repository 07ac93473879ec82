import { ZUSYS } from 'zu_sys/index';
import {
    type BehaviorNodeCfg,
    BNode,
    ChildNode,
    ChildrenNode,
    type NodeParent,
    type Resettable,
    type Result,
    type TreeNode,
    ValueCondition,
} from './behavior_node';
import type { BehaviorTree } from './behavior_tree';

const MODULE = 'zu_common/scene/component/behavior';
const ENDLESS = 'Endless loop!!!';
/** A loop throws `ENDLESS` after more than this number of passes in a row without a wait. */
const MAX_PASSES = 3;

// ---- composites

/**
 * Enters the children in order until one returns `last`, which is then the result. If none does, the result is the
 * opposite.
 */
abstract class UntilNode extends ChildrenNode {
    protected abstract readonly last: boolean;

    override enter1(tree: BehaviorTree): Result {
        return this.enterFrom(tree, 0);
    }

    override reEnter(tree: BehaviorTree, next: number, result: boolean) {
        this.postPosition(tree, result === this.last ? result : this.enterFrom(tree, next));
    }

    private enterFrom(tree: BehaviorTree, index: number): Result {
        const { children } = this;
        for (let i = this.findNext(tree, index); i < children.length; i = this.findNext(tree, i + 1)) {
            const result = children[i].enter(tree);
            if (result !== !this.last) return result;
        }
        return !this.last;
    }

    /** Returns the index of the next child to enter. `OrNode` can skip children whose precondition is false. */
    protected findNext(_tree: BehaviorTree, index: number): number {
        return index;
    }
}

export class OrNode extends UntilNode {
    protected readonly last = true;
    /** The first precondition that `findGuard` returns for the children. */
    private guard: ValueCondition | undefined;
    /**
     * Indices of the children to enter, by the value that `guard` reads; `others` for all other values. Children that
     * can't be skipped by this value are in every list.
     */
    private readonly byValue = new Map<unknown, number[]>();
    private readonly others: number[] = [];

    override initChildOk() {
        const guards = this.children.map(findGuard);
        this.guard = guards.find((guard) => guard !== undefined);
        const values = guards.map((guard) => (guard?.look === this.guard?.look ? guard : undefined));
        for (const guard of values) if (guard) this.byValue.set(guard.value, []);
        values.forEach((guard, i) => {
            if (guard) this.byValue.get(guard.value)?.push(i);
            else for (const list of [this.others, ...this.byValue.values()]) list.push(i);
        });
    }

    protected override findNext(tree: BehaviorTree, index: number): number {
        if (!this.guard) return index;
        const list = this.byValue.get(this.guard.look(tree)) ?? this.others;
        for (let i = 0; i < list.length; i++) if (list[i] >= index) return list[i];
        return this.children.length;
    }
}

/**
 * Returns the child's precondition if the child can be skipped while this condition is false. A `LoopNode` can't be
 * skipped: it resets the nodes below before it checks its precondition.
 */
function findGuard(child: TreeNode): ValueCondition | undefined {
    const isPlain = child instanceof BNode && !(child instanceof LoopNode);
    return isPlain && child.preCondition instanceof ValueCondition ? child.preCondition : undefined;
}

export class AndNode extends UntilNode {
    protected readonly last = false;
}

/**
 * Like `UntilNode`, in random order. The remaining children are in `tree.args`, so that the node can continue after a
 * wait.
 */
abstract class ShuffledUntilNode extends ChildrenNode {
    protected abstract readonly last: boolean;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.id = tree.allocId(this);
        await super.init(tree, parent, cfg);
    }

    override enter1(tree: BehaviorTree): Result {
        tree.args[this.id - 1] = shuffled(tree, this.children);
        return this.enterRest(tree);
    }

    override reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        this.postPosition(tree, result === this.last ? result : this.enterRest(tree));
    }

    private enterRest(tree: BehaviorTree): Result {
        const rest: TreeNode[] = tree.args[this.id - 1];
        for (let child = rest.pop(); child; child = rest.pop()) {
            const result = child.enter(tree);
            if (result !== !this.last) return result;
        }
        return !this.last;
    }
}

export class RandOrNode extends ShuffledUntilNode {
    protected readonly last = true;
}

export class RandAndNode extends ShuffledUntilNode {
    protected readonly last = false;
}

interface Tally {
    /** Children that haven't been entered yet, the next one last. */
    rest: TreeNode[];
    successes: number;
    failures: number;
}

/** Enters all children. Succeeds if at least `success` of them have succeeded and fewer than `fail` have failed. */
export class AllNode extends ChildrenNode {
    success = 1;
    fail = 1;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.id = tree.allocId(this);
        await super.init(tree, parent, cfg);
    }

    override initChildOk(_tree: BehaviorTree, cfg: BehaviorNodeCfg) {
        const count = (given: number | 'all' | undefined) => (given === 'all' ? this.children.length : given || 1);
        this.success = count(cfg.success);
        this.fail = count(cfg.fail);
    }

    override enter1(tree: BehaviorTree): Result {
        const tally: Tally = { rest: this.order(tree), successes: 0, failures: 0 };
        tree.args[this.id - 1] = tally;
        return this.enterRest(tree, tally);
    }

    override reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        const tally: Tally = tree.args[this.id - 1];
        count(tally, result);
        this.postPosition(tree, this.enterRest(tree, tally));
    }

    protected order(_tree: BehaviorTree): TreeNode[] {
        return [...this.children].reverse();
    }

    private enterRest(tree: BehaviorTree, tally: Tally): Result {
        for (let child = tally.rest.pop(); child; child = tally.rest.pop()) {
            const result = child.enter(tree);
            if (result === undefined) return undefined;
            count(tally, result);
        }
        return tally.failures < this.fail && tally.successes >= this.success;
    }
}

export class RandAllNode extends AllNode {
    protected override order(tree: BehaviorTree): TreeNode[] {
        return shuffled(tree, this.children);
    }
}

/** Enters one random child. */
export class RandOneNode extends ChildrenNode {
    override enter1(tree: BehaviorTree): Result {
        return this.children[tree.calc.rand.nextInt(0, this.children.length - 1)]?.enter(tree);
    }
}

/** Enters one random child. Its probability depends on the `weight` in its configuration. */
export class WeightNode extends ChildrenNode {
    weights: number[] = [];
    total = 0;

    override initChildOk(_tree: BehaviorTree, cfg: BehaviorNodeCfg) {
        this.weights = (cfg.children ?? []).map(({ weight }) => weight ?? 0);
        this.total = this.weights.reduce((sum, weight) => sum + weight, 0);
    }

    override enter1(tree: BehaviorTree): Result {
        let draw = tree.calc.rand.nextInt(0, this.total);
        for (let i = this.children.length - 1; i >= 0; i--) {
            draw -= this.weights[i];
            if (draw <= 0) return this.children[i].enter(tree);
        }
        return true;
    }
}

/** State machine. Each child is a state, numbered from 1. Ends with the first state that doesn't jump. */
export class StateNode extends ChildrenNode {
    override holdsStates = true;
    defaultState = 1;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.id = tree.allocId(this);
        this.defaultState = cfg.defaultState || 1;
        await super.init(tree, parent, cfg);
    }

    /** Sets the next state, by its number or by the name of the child. */
    jump(tree: BehaviorTree, state: number | string) {
        const find = (name: string) => this.children.findIndex((child) => child.getName() === name) + 1;
        tree.args[this.id - 1] = typeof state === 'string' ? find(state) : state;
    }

    override enter1(tree: BehaviorTree): Result {
        return this.run(tree, tree.args[this.id - 1] || this.defaultState, false);
    }

    override reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        this.postPosition(tree, this.run(tree, tree.args[this.id - 1], result));
    }

    private run(tree: BehaviorTree, first: number, last: boolean): Result {
        let state = first;
        let result = last;
        for (let passes = 0; state; passes++) {
            if (passes > this.children.length) throw new Error(ENDLESS);
            tree.args[this.id - 1] = 0;
            const answer = this.children[state - 1].enter(tree);
            if (answer === undefined) return undefined;
            result = answer;
            state = tree.args[this.id - 1];
        }
        return result;
    }
}

// ---- decorators

export class NotNode extends ChildNode {
    override enter1(tree: BehaviorTree): Result {
        const result = super.enter1(tree);
        return result === undefined ? undefined : !result;
    }

    override reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        this.postPosition(tree, !result);
    }
}

/** Returns `value` instead of the child's result. */
export class ForceNode extends ChildNode {
    value = false;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.value = !!cfg.value;
        await super.init(tree, parent, cfg);
    }

    override enter1(tree: BehaviorTree): Result {
        return super.enter1(tree) === undefined ? undefined : this.value;
    }

    override reEnter(tree: BehaviorTree) {
        this.postPosition(tree, this.value);
    }
}

/** Repeats its child until the child returns `breakType` or the loop's precondition is false. */
export class LoopNode extends ChildNode {
    breakType: boolean | undefined;
    /** Nodes below to reset whenever the loop is entered. */
    private readonly resets: Resettable[] = [];
    private isBuilt = false;

    override async initChild(tree: BehaviorTree, cfg: BehaviorNodeCfg) {
        this.breakType = cfg.breakType;
        await super.initChild(tree, cfg);
        // The loop's own precondition is built after its child. It must be reset by an outer loop, not by this one.
        this.isBuilt = true;
    }

    override adopt(node: Resettable): boolean {
        if (!this.isBuilt) this.resets.push(node);
        return !this.isBuilt;
    }

    override enter(tree: BehaviorTree): Result {
        for (const node of this.resets) node.reset(tree);
        const result = this.loop(tree);
        return result === 'refused' ? false : this.end(tree, result);
    }

    override reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        const last = result === this.breakType ? result : this.loop(tree, result);
        this.postPosition(tree, last === 'refused' ? false : last);
    }

    private loop(tree: BehaviorTree, before?: boolean): Result | 'refused' {
        let result: Result = before;
        for (let passes = 0; passes <= MAX_PASSES; passes++) {
            if (!this.condition(tree)) return 'refused';
            result = this.child?.enter(tree);
            if (result === undefined || result === this.breakType) return result;
        }
        this.logEndlessLoop(tree, result);
        throw new Error(ENDLESS);
    }

    private logEndlessLoop(tree: BehaviorTree, result: Result) {
        if (!ZUSYS.Log.cc.error(MODULE)) return;
        const states = tree.depend.fetchByKey('behaviorState') as { get?(id: number): { value?: unknown } | undefined };
        ZUSYS.Log.log('endless loop', tree.entity, this.name, result, states?.get?.(tree.entity)?.value);
    }
}

function shuffled<T>(tree: BehaviorTree, items: T[]): T[] {
    const copy = [...items];
    tree.calc.rand.shuffle(copy);
    return copy;
}

function count(tally: Tally, result: boolean) {
    if (result) tally.successes++;
    else tally.failures++;
}
