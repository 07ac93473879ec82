import type { BehaviorTree } from './behavior_tree';

/** Between the names of a state path. */
export const StateSeparator = '::';

/** What happened to a store that a tree watches. */
export enum EventType {
    Create = 0,
    Modify = 1,
    Destroy = 2,
}

export interface StoreEvent {
    /** Nothing for a single. */
    id: number;
    field?: string;
}

/** True and false say how a node has ended; nothing says that an action below it waits. */
export type Result = boolean | undefined;

/** A node as data. */
export interface BehaviorNodeCfg {
    /** The name of a class of the framework, or name@module for one of another module. */
    class: string;
    name?: string;
    child?: BehaviorNodeCfg;
    children?: BehaviorNodeCfg[];
    /** Must allow the node: asked at its entry and again when a waiting action wakes. */
    preCondition?: BehaviorNodeCfg;
    /** Entered after the node has ended, whatever the result; the next two after one of the results. */
    postPosition?: BehaviorNodeCfg;
    truePostPosition?: BehaviorNodeCfg;
    falsePostPosition?: BehaviorNodeCfg;
    // biome-ignore lint/suspicious/noExplicitAny: each kind of node has fields of its own
    [field: string]: any;
}

export type TreeNode = BNode | ConditionNode;
export type NodeParent = BNode | BehaviorTree;

/** Who must be set back when its loop starts anew. */
export interface Resettable {
    reset(tree: BehaviorTree): void;
}

/** A node that others can hang on. */
export class BNode {
    /** The number of its slot, 0 without one: the slot is `tree.args[id - 1]`. */
    id = 0;
    /** Its place among the children of its parent. */
    childIndex = 0;
    name: string | undefined;
    preCondition: TreeNode | undefined;
    truePostPosition: TreeNode | undefined;
    falsePostPosition: TreeNode | undefined;
    /** Whether its children are states. */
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

    /** Whether the node sets back what keeps a state below it. */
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

    /** The node's own work. */
    enter1(_tree: BehaviorTree): Result {
        return false;
    }

    /** Goes on after a child has ended that had waited. */
    reEnter(tree: BehaviorTree, _next: number, result: boolean) {
        this.postPosition(tree, result);
    }

    /** Ends the node after a wait and lets its parent go on. */
    postPosition(tree: BehaviorTree, result: Result) {
        if (this.end(tree, result) === undefined) return;
        this.parent.reEnter(tree, this.childIndex + 1, result as boolean);
    }

    /** Enters what follows a result. In a tree that has died meanwhile nothing follows. */
    protected end(tree: BehaviorTree, result: Result): Result {
        if (!tree.root || result === undefined) return undefined;
        (result ? this.truePostPosition : this.falsePostPosition)?.enter(tree);
        return tree.root ? result : undefined;
    }
}

/** Answers at once. As a child it is entered, as a condition of another node asked. */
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

/** Lets pass of whom one thing, such as a state, has one value. Of children guarded so, only those in question are asked. */
export abstract class ValueCondition extends ConditionNode {
    value: unknown = null;

    abstract look(tree: BehaviorTree): unknown;

    override condition(tree: BehaviorTree): boolean {
        return this.look(tree) === this.value;
    }
}

/** An action: the only kind of node that waits. */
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

    /** At the time that it waited for: a result ends the action, nothing lets it wait on. */
    timeEnter1(_tree: BehaviorTree, _time: number, condition: boolean): Result {
        return condition;
    }

    /** At an event that it waited for: as `timeEnter1`. */
    eventEnter1(_tree: BehaviorTree, _key: string, _event: StoreEvent, _type: EventType, condition: boolean): Result {
        return condition;
    }

    /** When to look again, in simulated time; 0 for never. A look that changes nothing must name a later time. */
    waitNextTime(_tree: BehaviorTree): number {
        return 0;
    }

    /** Keys of the stores to watch. An action that answers the same set each time costs least. */
    waitEvent(_tree: BehaviorTree): ReadonlySet<string> | undefined {
        return undefined;
    }

    /** Undoes the action when its tree is cut off. */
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

    /** All children are there. */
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

/** The states that enclose a node, outermost first: each by the name of the child that leads down to the node. */
function findStates(node: TreeNode): string[] {
    const states: string[] = [];
    let below: TreeNode | NodeParent = node;
    for (let up = node.getParent(); up; up = up.getParent()) {
        if (up instanceof BNode && up.holdsStates) states.unshift(below.getName() ?? '');
        below = up;
    }
    return states;
}
