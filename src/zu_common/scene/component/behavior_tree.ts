import type { FrameTime } from 'zu_common/scene/single/global';
import type { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { loadModule } from 'zu_common/scene/util/load_module';
import type { Calc } from 'zu_common/util/calc';
import type { Single } from 'zu_utils/util/ecs';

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

const OWN_MODULE = 'zu_common/scene/component/behavior';

/**
 * One entity's way through a behaviour. The nodes are shared by all who behave alike, so whatever belongs to the
 * entity stands here: in the slots that nodes take while the first tree of the behaviour is built.
 */
export class BehaviorTree {
    /** Nothing once the tree is dead: it has failed, or another has taken its place. */
    root: TreeNode | undefined;
    // biome-ignore lint/suspicious/noExplicitAny: each node knows what it keeps
    args: any[] = [];
    /** 0 for the first tree of a behaviour, which never runs. */
    entity = 0;
    /** The action that the tree waits for. */
    node: DoActionNode | undefined;
    /** When the tree wants to wake, in simulated time; 0 for never. */
    nextTime = 0;
    /** Keys of the stores whose events wake it. */
    waitEvent: ReadonlySet<string> | undefined;
    _heapIndex = -1;
    /** Tells one wait from the next, also when both are for the same action. */
    private waits = 0;

    declare calc: Calc;
    declare frame: Single<FrameTime>;
    declare depend: BehaviorSys;

    copy(first: BehaviorTree) {
        this.root = first.root;
        this.args = new Array(first.args.length).fill(undefined);
    }

    setup(calc: Calc, frame: Single<FrameTime>, depend: BehaviorSys) {
        this.calc = calc;
        this.frame = frame;
        this.depend = depend;
    }

    async init(_parent: unknown, _owner: unknown, cfg: BehaviorNodeCfg) {
        this.root = await this.build(this, cfg);
    }

    async build<N extends TreeNode>(parent: NodeParent, cfg: BehaviorNodeCfg): Promise<N> {
        const [className, moduleName = OWN_MODULE] = cfg.class.split('@');
        const NodeClass = (await loadModule(moduleName))[className] as (new () => N) | undefined;
        if (!NodeClass) throw new Error(`no behaviour node ${cfg.class}`);
        const node = new NodeClass();
        await node.init(this, parent, cfg);
        return node;
    }

    /** Takes a slot for a node, which the nearest loop from `above` on will set back. */
    allocId(node: Resettable, above?: NodeParent): number {
        for (let up = above; up; up = up.getParent()) if (up.adopt(node)) break;
        return this.args.push(undefined);
    }

    adopt(_node: Resettable): boolean {
        return false;
    }

    getEntity() {
        return this.entity;
    }

    getId() {
        return 0;
    }

    getName(): string | undefined {
        return undefined;
    }

    getParent(): NodeParent | undefined {
        return undefined;
    }

    condition(_tree?: BehaviorTree) {
        return true;
    }

    enter(_tree?: BehaviorTree): Result {
        return this.root?.enter(this);
    }

    /** The root has ended after a wait. */
    reEnter(_tree: BehaviorTree, _next: number, _result: boolean) {
        this.node = undefined;
    }

    getStateArr() {
        return this.node?.getStateArr();
    }

    getState() {
        return this.node?.getState();
    }

    timeRun(time: number) {
        const { node, waits } = this;
        if (!node) return;
        const result = node.timeEnter(this, time, node.condition(this));
        if (this.waits === waits) this.wake(node, result, false);
    }

    eventReEnter(key: string, event: StoreEvent, type: EventType) {
        const { node, waits } = this;
        if (!node) return;
        const result = node.eventEnter(this, key, event, type, node.condition(this));
        // What the action has just written may have woken this tree already, or ended it.
        if (this.waits === waits) this.wake(node, result, true);
    }

    /** Waits for an action. A dead tree doesn't. */
    nodeSet(node: DoActionNode) {
        if (!this.root) return;
        if (this.node) this.nodeUnset(true);
        this.node = node;
        this.waits++;
        this.nextTime = node.waitNextTime(this);
        this.waitEvent = node.waitEvent(this);
        if (this.nextTime > 0) this.depend.setTimeout(this);
        for (const key of this.waitEvent ?? []) this.depend.setEvent(key, this);
    }

    /** Asks the action again what it waits for. */
    nodeReset(releaseTimer = false) {
        const node = this.node as DoActionNode;
        const time = node.waitNextTime(this);
        if (time !== this.nextTime) {
            if (releaseTimer) this.depend.clearTimeout(this);
            this.nextTime = time;
            if (time > 0) this.depend.setTimeout(this);
        }
        const old = this.waitEvent;
        const keys = node.waitEvent(this);
        if (keys === old) return;
        for (const key of keys ?? []) if (!old?.has(key)) this.depend.setEvent(key, this);
        for (const key of old ?? []) if (!keys?.has(key)) this.depend.clearEvent(key, this);
        this.waitEvent = keys;
    }

    nodeUnset(releaseTimer = false) {
        this.node = undefined;
        this.waits++;
        if (releaseTimer) this.depend.clearTimeout(this);
        for (const key of this.waitEvent ?? []) this.depend.clearEvent(key, this);
        this.waitEvent = undefined;
    }

    abort(callsHook = true) {
        if (!this.node) return;
        if (callsHook) this.node.abort(this);
        this.nodeUnset(true);
    }

    /** Ends the tree for good, also when it is in the middle of a step or has yet to start. */
    kill(callsHook: boolean) {
        // The first tree of a behaviour lends its nodes to all others.
        if (this.entity === 0) return;
        this.abort(callsHook);
        this.root = undefined;
    }

    private wake(node: DoActionNode, result: Result, releaseTimer: boolean) {
        if (result === undefined) {
            this.nodeReset(releaseTimer);
            return;
        }
        this.nodeUnset(releaseTimer);
        node.reEnter(this, 0, result);
    }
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
        [this.preCondition, this.truePostPosition, this.falsePostPosition] = await Promise.all([
            build(cfg.preCondition),
            build(cfg.truePostPosition ?? cfg.postPosition),
            build(cfg.falsePostPosition ?? cfg.postPosition),
        ]);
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
