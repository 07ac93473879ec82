import type { FrameTime } from 'zu_common/scene/single/global';
import type { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { loadModule } from 'zu_common/scene/util/load_module';
import type { Calc } from 'zu_common/util/calc';
import type { Single } from 'zu_utils/util/ecs';
import type {
    BehaviorNodeCfg,
    DoActionNode,
    EventType,
    NodeParent,
    Resettable,
    Result,
    StoreEvent,
    TreeNode,
} from './behavior_node';

const OWN_MODULE = 'zu_common/scene/component/behavior';
/** How often a timer may wake a tree again at the same simulated time. More wake-ups are treated as an endless loop. */
const MAX_WAKES_AT_SAME_TIME = 1000;

/**
 * The state of one entity in its behaviour tree. Nodes are shared by all entities with the same behaviour, so they keep
 * the entity's data in `args`. Nodes that keep data reserve an index there while the behaviour is loaded.
 */
export class BehaviorTree {
    /**
     * Undefined once the tree was killed: after an error, or when the entity is destroyed or its behaviour is written.
     */
    root: TreeNode | undefined;
    // biome-ignore lint/suspicious/noExplicitAny: each node has a type of its own
    args: any[] = [];
    /** Id of the entity. 0 for the template that all trees of a behaviour are copied from, which never runs. */
    entity = 0;
    /** The running action. */
    node: DoActionNode | undefined;
    /** Simulated time in milliseconds at which a timer wakes `node`; 0 for never. */
    nextTime = 0;
    /** Keys of the stores that `node` watches. */
    waitEvent: ReadonlySet<string> | undefined;
    _heapIndex = -1;
    /** Changes whenever an action starts or stops running, also if the same action is restarted. */
    private waitId = 0;
    private lastWakeTime = 0;
    private wakesAtSameTime = 0;

    declare calc: Calc;
    declare frame: Single<FrameTime>;
    declare depend: BehaviorSys;

    copy(template: BehaviorTree) {
        this.root = template.root;
        this.args = new Array(template.args.length).fill(undefined);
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

    /**
     * Reserves an entry of `args` for a node and returns its index + 1. If the node's parent `above` is given, a loop
     * around the node resets the entry.
     */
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

    /** Called when the root has ended, unless it ended as soon as it was entered. */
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
        const { node, waitId } = this;
        if (!node) return;
        this.wakesAtSameTime = time === this.lastWakeTime ? this.wakesAtSameTime + 1 : 0;
        this.lastWakeTime = time;
        if (this.wakesAtSameTime > MAX_WAKES_AT_SAME_TIME) throw new Error('wakes itself without end');
        const result = node.timeEnter(this, time, node.condition(this));
        if (this.waitId === waitId) this.wake(node, result, false);
    }

    eventReEnter(key: string, event: StoreEvent, type: EventType) {
        const { node, waitId } = this;
        if (!node) return;
        const result = node.eventEnter(this, key, event, type, node.condition(this));
        // The action's own writes may already have woken or killed this tree.
        if (this.waitId === waitId) this.wake(node, result, true);
    }

    /** Makes `node` the running action and registers its timer and events. Does nothing in a killed tree. */
    nodeSet(node: DoActionNode) {
        if (!this.root) return;
        if (this.node) this.nodeUnset(true);
        this.node = node;
        this.waitId++;
        this.nextTime = node.waitNextTime(this);
        this.waitEvent = node.waitEvent(this);
        if (this.nextTime > 0) this.depend.setTimeout(this);
        for (const key of this.waitEvent ?? []) this.depend.setEvent(key, this);
    }

    /** Updates the timer and events of an action that keeps running. */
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
        this.waitId++;
        if (releaseTimer) this.depend.clearTimeout(this);
        for (const key of this.waitEvent ?? []) this.depend.clearEvent(key, this);
        this.waitEvent = undefined;
    }

    abort(callsHook = true) {
        if (!this.node) return;
        if (callsHook) this.node.abort(this);
        this.nodeUnset(true);
    }

    /** Stops the tree permanently, even if it hasn't started yet. */
    kill(callsHook: boolean) {
        // The template keeps its root: later trees are copied from it.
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
