import type { FrameTime } from 'zu_common/scene/single/global';
import type { SeqDispatcher, World } from 'zu_utils/util/ecs';
import { reportFault } from './fault';

/** Name of the default dispatcher. */
const DEFAULT = '';

export function findDispatchers(world: World, names = [DEFAULT]): SeqDispatcher[] {
    return names.map((name) => {
        const dispatcher = world.getDispatcher(name);
        if (!dispatcher) throw new Error(`run fail, dispach is not exist, name${name}`);
        return dispatcher as SeqDispatcher;
    });
}

/** Runs one frame. If a system throws, the error is reported and the other systems still run. */
export function runFrame(frame: FrameTime, dispatchers: SeqDispatcher[]) {
    frame.count++;
    frame.running = true;
    for (const { list, names } of dispatchers) {
        for (let i = 0; i < list.length; i++) {
            try {
                list[i]();
            } catch (error) {
                reportFault(names[i], error);
            }
        }
    }
    if (frame.endTasks.length > 0) runEndTasks(frame);
    frame.running = false;
}

function runEndTasks(frame: FrameTime) {
    for (const task of frame.endTasks.splice(0)) {
        try {
            task();
        } catch (error) {
            reportFault('end of frame', error);
        }
    }
}

/**
 * Runs frames one after another, up to `target` or `maxCount`. Only the last of them can be rendered, so one more frame
 * follows once `shouldContinue` returns false.
 */
export function runFramesTo(
    frame: FrameTime,
    dispatchers: SeqDispatcher[],
    target: number,
    shouldContinue = () => true,
) {
    while (frame.count < target && frame.count < frame.maxCount) {
        if (!shouldContinue()) target = frame.count + 1;
        frame.isRendered = frame.count + 1 >= target || frame.count + 1 >= frame.maxCount;
        runFrame(frame, dispatchers);
    }
}
