import { BehaviorC, BehaviorTree, EventType, type StoreEvent } from 'zu_common/scene/component/behavior';
import { nextTimeCmp } from 'zu_common/scene/component/common';
import { BehaviorLib, FrameTime, Timeout, Timer } from 'zu_common/scene/single/global';
import { reportFault } from 'zu_common/scene/util/fault';
import { Calc } from 'zu_common/util/calc';
import {
    type Component,
    type DestroyEvent,
    Entity,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    Multi,
    read,
    type Single,
    type World,
    write,
} from 'zu_utils/util/ecs';
import { IndexHeap } from 'zu_utils/util/index_heap';

export type WatchedStore = Single<object> | Multi<Component>;

/** Time between writing a behaviour and the start of its tree, in simulated milliseconds. */
const START_DELAY_MS = 100;

/** The trees that wait for events of one store. */
abstract class Watcher {
    constructor(
        readonly name: string,
        readonly component: WatchedStore,
        readonly wakes: boolean,
    ) {}

    abstract add(tree: BehaviorTree): void;
    abstract delete(tree: BehaviorTree): void;
    protected abstract notify(event: StoreEvent, type: EventType): void;

    create(event: StoreEvent) {
        this.notify(event, EventType.Create);
    }

    modify(event: StoreEvent) {
        this.notify(event, EventType.Modify);
    }

    destroy(event: StoreEvent) {
        this.notify(event, EventType.Destroy);
    }
}

/** The trees that wait for changes of a `Single`, in the order in which they started to wait. */
export class SingleItem extends Watcher {
    readonly set = new Set<BehaviorTree>();

    add(tree: BehaviorTree) {
        this.set.add(tree);
    }

    delete(tree: BehaviorTree) {
        this.set.delete(tree);
    }

    protected notify(event: StoreEvent, type: EventType) {
        if (this.set.size === 0) return;
        // A copy: woken trees that wait again are appended to the set, and must not be woken twice by one event.
        for (const tree of [...this.set]) if (this.set.has(tree)) wakeByEvent(tree, this.name, event, type);
    }
}

/** The trees that wait for changes of a component of their own entity. */
export class MultiItem extends Watcher {
    readonly map = new Map<number, BehaviorTree>();

    add(tree: BehaviorTree) {
        this.map.set(tree.entity, tree);
    }

    delete(tree: BehaviorTree) {
        this.map.delete(tree.entity);
    }

    protected notify(event: StoreEvent, type: EventType) {
        const tree = this.map.get(event.id);
        if (tree) wakeByEvent(tree, this.name, event, type);
    }
}

/** Starts the entities' behaviour trees and wakes them: at a given time, or when a store that they watch changes. */
export class BehaviorSys {
    /** Stores that nodes can read, by key. */
    componentMap = new Map<string, SingleItem | MultiItem>();
    heap = new IndexHeap<BehaviorTree>(nextTimeCmp);

    constructor(
        private readonly keys: string[],
        public btreeClass: new () => BehaviorTree = BehaviorTree,
        /** Keys of the stores whose events can wake trees. The others are only read: some change very often. */
        private readonly wakingKeys: readonly string[] = keys,
    ) {}

    setup(world: World) {
        for (const key of this.keys) {
            const store = world.fetchByKey(key) as WatchedStore | undefined;
            if (!store) throw new Error(`no store ${key} for the behaviour trees to watch`);
            const item = new (store instanceof Multi ? MultiItem : SingleItem)(
                key,
                store,
                this.wakingKeys.includes(key),
            );
            this.componentMap.set(key, item);
            if (!item.wakes) continue;
            store.addCreateListener((event) => item.create(event));
            store.addModifyListener((event) => item.modify(event));
            store.addDestroyListener((event) => item.destroy(event));
        }
    }

    fetchByKey(key: string): WatchedStore | undefined {
        return this.componentMap.get(key)?.component;
    }

    setEvent(key: string, tree: BehaviorTree) {
        const item = this.componentMap.get(key);
        if (!item?.wakes) throw new Error(`the behaviour trees do not watch ${key}`);
        item.add(tree);
    }

    clearEvent(key: string, tree: BehaviorTree) {
        this.componentMap.get(key)?.delete(tree);
    }

    setTimeout(tree: BehaviorTree) {
        this.heap.insert(tree);
    }

    clearTimeout(tree: BehaviorTree) {
        this.heap.remove(tree);
    }

    @listenModify([Entity, BehaviorC])
    @read(FrameTime, Calc, BehaviorLib)
    @write(Timeout, [Entity, BehaviorC])
    listen(
        { id }: ModifyEvent,
        [frame, { data: calc }, { data: lib }]: [Single<FrameTime>, Single<Calc>, Single<BehaviorLib>],
        [{ data: timeout }, behaviors]: [Single<Timeout>, Multi<BehaviorC>],
    ) {
        const behavior = behaviors.get(id);
        if (!behavior) return;
        behavior.tree?.kill(true);
        behavior.tree = undefined;
        if (!behavior.value) return;
        const first = lib.map.get(behavior.value);
        if (!first) throw new Error(`no behaviour is called ${behavior.value}`);
        const tree = new this.btreeClass();
        tree.copy(first);
        tree.setup(calc, frame, this);
        tree.entity = id;
        behavior.tree = tree;
        timeout.value = new Timer(START_DELAY_MS, start, tree);
    }

    @listenDestroy([Entity, BehaviorC])
    @write([Entity, BehaviorC])
    listenDestroy({ id }: DestroyEvent, _world: World, [behaviors]: [Multi<BehaviorC>]) {
        behaviors.get(id)?.tree?.kill(false);
    }

    @write(FrameTime)
    run(_world: World, [{ data: frame }]: [Single<FrameTime>]) {
        const { heap } = this;
        const now = frame.curTime;
        for (let tree = heap.get(); tree && tree.nextTime <= now; tree = heap.get()) {
            heap.pop();
            try {
                tree.timeRun(now);
            } catch (error) {
                stopFailed(tree, error);
            }
        }
    }
}

function start(tree: BehaviorTree) {
    try {
        tree.enter();
    } catch (error) {
        stopFailed(tree, error);
    }
}

function wakeByEvent(tree: BehaviorTree, key: string, event: StoreEvent, type: EventType) {
    try {
        tree.eventReEnter(key, event, type);
    } catch (error) {
        stopFailed(tree, error);
    }
}

/** Stops a tree that has thrown an error. Its entity can be given a new behaviour. */
function stopFailed(tree: BehaviorTree, error: unknown) {
    reportFault(`behaviour of entity ${tree.entity}`, error);
    tree.kill(false);
}
