import { RestoreSingle } from 'zu_common/scene/component/cmd_save_c';
import {
    BehaviorLib,
    type CmdLog,
    CmdRecord,
    FrameTime,
    PauseSingle,
    RecordLoadCmd,
    Timeout,
} from 'zu_common/scene/single/global';
import type { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { CmdRecordSys, RestoreSys } from 'zu_common/scene/system/cmd_record_sys';
import { TimeoutSys } from 'zu_common/scene/system/timeout_sys';
import { Calc } from 'zu_common/util/calc';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import { SeqDispatcher, World } from 'zu_utils/util/ecs';
import { findDispatchers, runFrame, runFramesTo } from './run_frame';

export { runFrame };

const MODULE = 'zu_common/scene/util/init_util';

/** Name of the default dispatcher. */
const DEFAULT = '';

/** After a longer gap between two calls of a `Run`, the page must have been asleep. The whole gap counts as a pause. */
const SLEEP_THRESHOLD_MS = 10_000;

/** Runs the frames that are due. Returns how many have run, undefined during a pause, or -1 at the last frame. */
export type Run = () => number | undefined;
export type TimedRun = (time: number) => number | undefined;

/** The pending timer and animation frame of a running loop. */
export interface RunHandle {
    ref: HostTimer;
    raf: number;
    link: World | null;
}
type HostTimer = ReturnType<typeof setTimeout> | 0;

/** Creates a world that has a clock, timers and a pause. */
export function init(dispatcherName = DEFAULT): World {
    const world = new World();
    world.registerSingle(new FrameTime());
    world.registerSingle(new PauseSingle());
    world.registerSingle(new Timeout());
    world.registerSingle(new Calc());
    world.registerSystem('TimeoutSys', new TimeoutSys());
    appendSystems(world, dispatcherName, 'TimeoutSys');
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('================================= initworld');
    return world;
}

export function initBehavior(world: World, system: BehaviorSys, dispatcherName = DEFAULT) {
    world.registerSingle(new BehaviorLib());
    world.registerSystem('BehaviorSys', system);
    appendSystems(world, dispatcherName, 'BehaviorSys');
}

/**
 * Records the changes that are made between frames to the stores with these keys.
 *
 * @param send saves the log; must copy the bytes before it returns
 * @param moveToBackup called with a log that can't be read, before it is overwritten
 */
export function initCmdRecord(
    world: World,
    keys: string[],
    send: (frameCount: number, record: CmdRecord) => void,
    dispatcherName = 'recordDispatcher',
    moveToBackup?: (log: CmdLog) => void,
) {
    world.registerSingle(new RestoreSingle());
    world.registerSingle(new CmdRecord());
    world.registerSingle(new RecordLoadCmd(), 'recordLoadCmd');
    world.registerSystem('RestoreSys', new RestoreSys(moveToBackup));
    world.registerSystem('CmdRecordSys', new CmdRecordSys(keys, send));
    appendSystems(world, dispatcherName, 'RestoreSys', 'CmdRecordSys');
}

/** Appends systems to a dispatcher, which is created if it doesn't exist. */
export function appendSystems(world: World, dispatcherName: string, ...systems: string[]) {
    let dispatcher = world.getDispatcher(dispatcherName) as SeqDispatcher | undefined;
    if (!dispatcher) {
        dispatcher = new SeqDispatcher();
        world.addDispatcher(dispatcherName, dispatcher);
    }
    dispatcher.build(systems, world);
}

/** Runs frames one after another until `maxCount`. */
export function calcRun(world: World, dispatcherNames?: string[]) {
    const frame = world.single(FrameTime);
    runFramesTo(frame, findDispatchers(world, dispatcherNames), Number.POSITIVE_INFINITY);
}

/** Runs one frame for each `frameInterval` of real time, also during a pause. */
export function frameRun(world: World, dispatcherNames?: string[]): RunHandle {
    const frame = world.single(FrameTime);
    const dispatchers = findDispatchers(world, dispatcherNames);
    const handle: RunHandle = { ref: 0, raf: 0, link: null };
    let nominal = now();
    const tick = () => {
        runFrame(frame, dispatchers);
        if (frame.count >= frame.maxCount) {
            handle.ref = 0;
            return;
        }
        handle.ref = setTimeout(tick, Math.floor(Math.max(0, frame.frameInterval - (now() - nominal))));
        nominal += frame.frameInterval;
    };
    handle.ref = setTimeout(tick, 0);
    return handle;
}

/** Returns a function that runs the frames that are due. The time spent in pauses doesn't count. */
export function getRun(world: World, dispatcherNames?: string[], takesTime?: false, speedRate?: number): Run;
export function getRun(
    world: World,
    dispatcherNames: string[] | undefined,
    takesTime: true,
    speedRate?: number,
): TimedRun;
export function getRun(world: World, dispatcherNames?: string[], takesTime = false, speedRate = 1): Run | TimedRun {
    const frame = world.single(FrameTime);
    const pause = world.single(PauseSingle);
    const dispatchers = findDispatchers(world, dispatcherNames);
    pause.speedRate = speedRate;

    // `start` and `last` exclude pauses, also one that has already begun.
    let start = (pause.isPause ? pause.pauseStartTime : now()) - pause.pauseTime;
    let last = start;
    let base = frame.count;
    let target = base;
    let rate = speedRate;
    const isPaceUnchanged = () => pause.speedRate === rate && !pause.isPause;

    const step = (time: number) => {
        if (pause.isPause) return undefined;
        const awake = time - pause.pauseTime;
        if (awake - last > SLEEP_THRESHOLD_MS) start += awake - last;
        last = awake;
        const due = Math.trunc(base + (awake - start) / frame.frameInterval);
        if (due <= target) return 0;

        const missing = due - frame.count;
        rate = pause.speedRate;
        target = frame.count + missing * rate;
        base += missing * (rate - 1);
        const before = frame.count;
        // Runs at least one frame, even if another loop has run the due ones.
        runFramesTo(frame, dispatchers, Math.max(target, before + 1), isPaceUnchanged);
        // Drops the remaining frames, which were due at another speed or before a pause.
        if (frame.count < target) [start, base, target] = [awake, frame.count, frame.count];
        return frame.count < frame.maxCount ? frame.count - before : -1;
    };
    return takesTime ? step : () => step(now());
}

/** Calls `run` when no frame has run for `interval` milliseconds. Ends when `run` reports a pause or the last frame. */
export function timerRun(world: World, run: TimedRun, interval = 200): RunHandle {
    const frame = world.single(FrameTime);
    const handle: RunHandle = { ref: 0, raf: 0, link: null };
    let seen = frame.count;
    const tick = () => {
        const shouldContinue = frame.count > seen || (run(now()) ?? -1) >= 0;
        handle.ref = shouldContinue ? setTimeout(tick, interval) : 0;
        seen = frame.count;
    };
    handle.ref = setTimeout(tick, interval);
    return handle;
}

/** Runs the world in the host's animation frames, and starts `timerRun`, which runs it when there are none. */
export function foreStart(world: World): RunHandle {
    const run = getRun(world);
    const handle = timerRun(world, run);
    const { requestAnimationFrame } = globalThis as Partial<typeof globalThis>;
    const draw = () => {
        run();
        handle.raf = requestAnimationFrame?.(draw) ?? 0;
    };
    handle.raf = requestAnimationFrame?.(draw) ?? 0;
    handle.link = world;
    return handle;
}
