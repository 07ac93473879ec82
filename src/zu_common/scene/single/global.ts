import type { BehaviorTree } from 'zu_common/scene/component/behavior';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { cloneAny } from 'zu_utils/util/clone';
import { type World, writeNotify } from 'zu_utils/util/ecs';

/** Simulated time: whole frames of equal length. */
export class FrameTime {
    maxCount = Number.MAX_SAFE_INTEGER;
    /** True while a frame runs, and during other changes that must not be recorded as commands of the player. */
    running = false;
    /** Whether the frame can be rendered. False only if another frame follows immediately. */
    isRendered = true;
    endTasks: (() => void)[] = [];

    constructor(
        /** The number of the frame that was started last. */
        public count = 0,
        /** In simulated milliseconds. */
        public frameInterval = 16,
    ) {}

    get curTime() {
        return this.count * this.frameInterval;
    }

    /**
     * Calls `task` once, at the end of the running frame, after all systems. A task that is added between frames or by
     * another task waits for the end of the next frame. This is the place to take a snapshot.
     */
    atEnd(task: () => void) {
        this.endTasks.push(task);
    }

    /** Copies the time without `endTasks`, which only run in the original world. */
    clone() {
        const copy = new FrameTime(this.count, this.frameInterval);
        copy.maxCount = this.maxCount;
        return copy;
    }
}

/** Pauses the simulation or speeds it up. Times are in milliseconds, from `now()`. */
export class PauseSingle {
    @writeNotify isPause = false;
    pauseStartTime = 0;
    totalPauseTime = 0;
    /** Number of frames to run for each one that is due. Must be a positive integer. */
    speedRate = 1;

    get pauseTime() {
        return this.totalPauseTime;
    }

    pause(time: number) {
        if (this.isPause) return;
        this.pauseStartTime = time;
        this.isPause = true;
    }

    unpause(time: number) {
        this.isPause = false;
        if (this.pauseStartTime > 0) this.totalPauseTime += time - this.pauseStartTime;
        this.pauseStartTime = 0;
    }
}

/** A function to be called after a delay in simulated time. */
export class Timer<A = unknown> {
    /** Number of the frame in which the timer is due; 0 before the timer is started. */
    nextTime = 0;
    /** Number of timers before this one in a chain in which each has started the next for the same frame. */
    chain = 0;

    constructor(
        /** Delay in simulated milliseconds; none if undefined. */
        public timeout: number | undefined,
        public func: (args: A, world: World) => void,
        public args: A,
    ) {}

    run(world: World) {
        this.func(this.args, world);
    }

    clone() {
        const copy = new Timer(this.timeout, this.func, cloneAny(this.args));
        copy.nextTime = this.nextTime;
        return copy;
    }
}

/** Writing a timer starts it. */
export class Timeout {
    // biome-ignore lint/suspicious/noExplicitAny: each timer has its own type of arguments
    @writeNotify value: Timer<any> | undefined = undefined;

    /** The copy is empty: `TimeoutSys` stores the pending timers and clones them. */
    clone() {
        return new Timeout();
    }
}

/** Behaviour trees by name. All entities with the same behaviour share its nodes. */
export class BehaviorLib {
    map = new Map<string, BehaviorTree>();

    clone() {
        const copy = new BehaviorLib();
        copy.map = new Map(this.map);
        return copy;
    }
}

/** Describes an entity to create. The game adds its own fields. */
export interface EntityRecord {
    position?: number[];
    direction?: number[];
    speed?: number;
    behavior?: string;
}

/** Writing a list creates its entities. */
export class AddCmd<R extends EntityRecord = EntityRecord> {
    @writeNotify value: R[] | undefined = undefined;

    clone() {
        const copy = new AddCmd<R>();
        copy.value = cloneAny(this.value);
        return copy;
    }
}

/** The commands since the last snapshot, encoded one after another. */
export class CmdRecord {
    bon = new BonBuffer();
    count = 0;

    /** Must be called when a snapshot is taken. */
    clear() {
        this.bon.clear();
        this.count = 0;
    }
}

/** A command log as it is saved. */
export interface CmdLog {
    /** Milliseconds since 1970. */
    saveTime: number;
    /** Number of the last frame that was started before the log was saved. */
    saveFram: number;
    count: number;
    bin: Uint8Array;
}

/** Writing a log replays it, up to the frame `saveFram`. */
export class RecordLoadCmd {
    @writeNotify data: CmdLog | undefined = undefined;

    load(data: CmdLog) {
        this.data = data;
    }
}
