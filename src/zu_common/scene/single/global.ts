import type { BehaviorTree } from 'zu_common/scene/component/behavior';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { cloneAny } from 'zu_utils/util/clone';
import { type World, writeNotify } from 'zu_utils/util/ecs';

/** Simulated time: whole frames of equal length. */
export class FrameTime {
    maxCount = Number.MAX_SAFE_INTEGER;
    /** True while the systems of a frame run: what is written then is the simulation's own doing. */
    running = false;
    /** False in a frame that others follow at once, so that no picture can show it. */
    seen = true;
    endTasks: (() => void)[] = [];

    constructor(
        /** The number of the frame that was started last. */
        public count = 0,
        /** Milliseconds. */
        public frameInterval = 16,
    ) {}

    get curTime() {
        return this.count * this.frameInterval;
    }

    /** Runs once after all systems of the running frame, or of the next one: the place to take a snapshot. */
    atEnd(task: () => void) {
        this.endTasks.push(task);
    }

    /** What was put off to the end of the frame is the original's. */
    clone() {
        const copy = new FrameTime(this.count, this.frameInterval);
        copy.maxCount = this.maxCount;
        return copy;
    }
}

/** Stops the clock, or drives it faster. Its times are those of `now`. */
export class PauseSingle {
    @writeNotify isPause = false;
    pauseStartTime = 0;
    totalPauseTime = 0;
    /** Frames to run for each one that is due. */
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

/** A call that waits for its frame. */
export class Timer<A = unknown> {
    /** The frame in which it is due, once that is settled. */
    nextTime = 0;
    /** How many timers have set one another in a row, each without delay, before this one. */
    chain = 0;

    constructor(
        /** Milliseconds of simulated time; none when nothing is given. */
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

/** Writing a timer here sets it. */
export class Timeout {
    // biome-ignore lint/suspicious/noExplicitAny: each timer knows what it hands on
    @writeNotify value: Timer<any> | undefined = undefined;

    /** The timers themselves are with their system. */
    clone() {
        return new Timeout();
    }
}

/** The behaviour trees by name. All who behave alike share the nodes of one. */
export class BehaviorLib {
    map = new Map<string, BehaviorTree>();

    clone() {
        const copy = new BehaviorLib();
        copy.map = new Map(this.map);
        return copy;
    }
}

/** Someone or something to be made. Further fields are for those who make it. */
export interface EntityRecord {
    position?: number[];
    direction?: number[];
    speed?: number;
    behavior?: string;
}

/** Writing a list here makes the entities. */
export class AddCmd<R extends EntityRecord = EntityRecord> {
    @writeNotify value: R[] | undefined = undefined;

    clone() {
        const copy = new AddCmd<R>();
        copy.value = cloneAny(this.value);
        return copy;
    }
}

/** What was commanded since the last snapshot, entry after entry. */
export class CmdRecord {
    bon = new BonBuffer();
    count = 0;

    /** For whoever has just written a snapshot. */
    clear() {
        this.bon.clear();
        this.count = 0;
    }
}

/** A command log as it was handed over to be kept. */
export interface CmdLog {
    /** Milliseconds since 1970. */
    saveTime: number;
    /** The frame that the world had reached. */
    saveFram: number;
    count: number;
    bin: Uint8Array;
}

/** Writing a log here brings the world to the frame in which that log was kept. */
export class RecordLoadCmd {
    @writeNotify data: CmdLog | undefined = undefined;

    load(data: CmdLog) {
        this.data = data;
    }
}
