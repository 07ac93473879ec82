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
/** A tree that has woken so often at one time would wake itself for ever. */
const MAX_WAKES = 1000;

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
    /** When it was time to wake last, and how often it has woken at that very time. */
    private lastWake = 0;
    private wakes = 0;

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
        this.wakes = time === this.lastWake ? this.wakes + 1 : 0;
        this.lastWake = time;
        if (this.wakes > MAX_WAKES) throw new Error('wakes itself without end');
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
