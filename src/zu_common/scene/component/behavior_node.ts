import type { BehaviorTree } from './behavior_tree';

/** Separates the names in a state path, as in `home::sleep`. */
export const StateSeparator = '::';

/** What happened to a store that a tree watches. */
export enum EventType {
    Create = 0,
    Modify = 1,
    Destroy = 2,
}

export interface StoreEvent {
    /** Entity id; undefined for a `Single`. */
    id: number;
    field?: string;
}

/** True for success, false for failure, undefined while an action in the node is still running. */
export type Result = boolean | undefined;

/** Configuration of a node. */
export interface BehaviorNodeCfg {
    /** `Class` for a node of this framework, `Class@module` for any other. */
    class: string;
    name?: string;
    child?: BehaviorNodeCfg;
    children?: BehaviorNodeCfg[];
    /** The node is only entered if this is true. A running action receives the current value whenever it is woken. */
    preCondition?: BehaviorNodeCfg;
    /**
     * Node that is entered after this one has ended. `truePostPosition` and `falsePostPosition` replace it after a
     * success or a failure.
     */
    postPosition?: BehaviorNodeCfg;
    truePostPosition?: BehaviorNodeCfg;
    falsePostPosition?: BehaviorNodeCfg;
    // biome-ignore lint/suspicious/noExplicitAny: each kind of node has fields of its own
    [field: string]: any;
}

export type TreeNode = BNode | ConditionNode;
export type NodeParent = BNode | BehaviorTree;

/** A node with state that is reset when the loop around it is entered. */
export interface Resettable {
    reset(tree: BehaviorTree): void;
}

/** Base class of all nodes that can have children, a precondition or follow-up nodes. */
export class BNode {
    /** The node's state is in `tree.args[id - 1]`. 0 for a node without state. */
    id = 0;
    /** Index among the children of the parent. */
    childIndex = 0;
    name: string | undefined;
    preCondition: TreeNode | undefined;
    truePostPosition: TreeNode | undefined;
    falsePostPosition: TreeNode | undefined;
    /** Whether the children are states. */
    holdsStates = false;
    declare parent: NodeParent;

    getId() {
        return this.id;
    }

    getName() {
        return this.name;
    }

    getParent(): NodeParent | undefined {
        return this.parent;
    }

    getChildIndex() {
        return this.childIndex;
    }

    /** Registers a node below that this one must reset. Returns false if this node doesn't reset it. */
    adopt(_node: Resettable): boolean {
        return false;
    }

    async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.name = cfg.name;
        this.parent = parent;
        await this.initChild(tree, cfg);
        const build = async (part: BehaviorNodeCfg | undefined) => part && tree.build(this, part);
        const [condition, afterBoth, afterTrue, afterFalse] = await Promise.all([
            build(cfg.preCondition),
            build(cfg.postPosition),
            build(cfg.truePostPosition),
            build(cfg.falsePostPosition),
        ]);
        this.preCondition = condition;
        this.truePostPosition = afterTrue ?? afterBoth;
        this.falsePostPosition = afterFalse ?? afterBoth;
    }

    async initChild(_tree: BehaviorTree, _cfg: BehaviorNodeCfg) {}

    reset(_tree: BehaviorTree) {}

    condition(tree: BehaviorTree): boolean {
        return this.preCondition?.condition(tree) ?? true;
    }

    enter(tree: BehaviorTree): Result {
        if (!this.condition(tree)) return false;
        return this.end(tree, this.enter1(tree));
    }

    /** Runs the node after its precondition has been checked. */
    enter1(_tree: BehaviorTree): Result {
        return false;
    }

    /** Called when the running child or, for an action, the node itself has ended. `_next`: index of the next child. */
    reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        this.postPosition(tree, result);
    }

    /** Ends a node that was running and continues its parent. Does nothing if `result` is undefined. */
    postPosition(tree: BehaviorTree, result: Result) {
        if (this.end(tree, result) === undefined) return;
        this.parent.reEnter(tree, this.childIndex + 1, result as boolean);
    }

    /** Enters the follow-up node of `result`. Returns undefined if the node is still running or its tree was killed. */
    protected end(tree: BehaviorTree, result: Result): Result {
        if (!tree.root || result === undefined) return undefined;
        (result ? this.truePostPosition : this.falsePostPosition)?.enter(tree);
        return tree.root ? result : undefined;
    }
}

/** Base class of nodes that end immediately. `enter` runs the node as a child, `condition` as a precondition. */
export class ConditionNode {
    id = 0;
    name: string | undefined;
    stateArr: string[] = [];
    state = '';
    declare parent: NodeParent;

    getId() {
        return this.id;
    }

    getName() {
        return this.name;
    }

    getParent(): NodeParent | undefined {
        return this.parent;
    }

    getStateArr() {
        return this.stateArr;
    }

    getState() {
        return this.state;
    }

    async init(_tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        this.name = cfg.name;
        this.parent = parent;
        this.stateArr = findStates(this);
        this.state = this.stateArr.join(StateSeparator);
    }

    reset(_tree: BehaviorTree) {}

    condition(_tree: BehaviorTree): boolean {
        return false;
    }

    enter(tree: BehaviorTree): Result {
        return this.condition(tree);
    }
}

/** True if a value of the entity, such as its state, equals `value`. `OrNode` can skip nodes with this precondition. */
export abstract class ValueCondition extends ConditionNode {
    value: unknown = null;

    abstract look(tree: BehaviorTree): unknown;

    override condition(tree: BehaviorTree): boolean {
        return this.look(tree) === this.value;
    }
}

/** Base class of actions, the only nodes that can wait for a time or an event. */
export class DoActionNode extends BNode {
    stateArr: string[] = [];
    state = '';

    getStateArr() {
        return this.stateArr;
    }

    getState() {
        return this.state;
    }

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.stateArr = findStates(this);
        this.state = this.stateArr.join(StateSeparator);
    }

    override enter(tree: BehaviorTree): Result {
        if (!this.condition(tree)) return false;
        const result = this.enter1(tree);
        if (result === undefined) tree.nodeSet(this);
        return this.end(tree, result);
    }

    timeEnter(tree: BehaviorTree, time: number, condition: boolean): Result {
        return this.timeEnter1(tree, time, condition);
    }

    eventEnter(tree: BehaviorTree, key: string, event: StoreEvent, type: EventType, condition: boolean): Result {
        return this.eventEnter1(tree, key, event, type, condition);
    }

    /** Called at the time from `waitNextTime`. A result ends the action, undefined keeps it running. */
    timeEnter1(_tree: BehaviorTree, _time: number, condition: boolean): Result {
        return condition;
    }

    /** Called when a store from `waitEvent` changes. A result ends the action, undefined keeps it running. */
    eventEnter1(_tree: BehaviorTree, _key: string, _event: StoreEvent, _type: EventType, condition: boolean): Result {
        return condition;
    }

    /**
     * Returns the simulated time at which `timeEnter1` is called, in milliseconds; 0 for never. Called again after each
     * wake-up that doesn't end the action. The same time isn't scheduled twice in a row.
     */
    waitNextTime(_tree: BehaviorTree): number {
        return 0;
    }

    /** Keys of the stores to watch. Fastest if the same set object is returned each time. */
    waitEvent(_tree: BehaviorTree): ReadonlySet<string> | undefined {
        return undefined;
    }

    /**
     * Called when the entity's behaviour is restarted, replaced or ended while this action is running. Undoes what the
     * action has begun.
     */
    abort(_tree: BehaviorTree): boolean {
        return true;
    }
}

/** A node with several children. */
export class ChildrenNode extends BNode {
    children: TreeNode[] = [];

    override async initChild(tree: BehaviorTree, cfg: BehaviorNodeCfg) {
        const count = cfg.children?.length ?? 0;
        this.children = new Array(count);
        const builds: Promise<void>[] = [];
        for (let i = count - 1; i >= 0; i--) builds.push(this.initChildIndex(tree, cfg, i));
        await Promise.all(builds);
        this.initChildOk(tree, cfg);
    }

    async initChildIndex(tree: BehaviorTree, cfg: BehaviorNodeCfg, index: number) {
        const child = await tree.build(this, (cfg.children as BehaviorNodeCfg[])[index]);
        if (child instanceof BNode) child.childIndex = index;
        this.children[index] = child;
    }

    /** Called when all children have been built. */
    initChildOk(_tree: BehaviorTree, _cfg: BehaviorNodeCfg) {}
}

/** A node with one child. */
export class ChildNode extends BNode {
    child: TreeNode | undefined;

    override async initChild(tree: BehaviorTree, cfg: BehaviorNodeCfg) {
        if (cfg.child) this.child = await tree.build(this, cfg.child);
    }

    override enter1(tree: BehaviorTree): Result {
        return this.child?.enter(tree);
    }
}

/** Names of the states that a node is in, outermost first. A state is a child of a node with `holdsStates`. */
function findStates(node: TreeNode): string[] {
    const states: string[] = [];
    let below: TreeNode | NodeParent = node;
    for (let up = node.getParent(); up; up = up.getParent()) {
        if (up instanceof BNode && up.holdsStates) states.unshift(below.getName() ?? '');
        below = up;
    }
    return states;
}
