import type { Element } from 'zu_gui/engine/element';
import { paintCmd3 } from 'zu_gui/widget/flush';
import { now } from 'zu_utils/lang/time';

export const LogLimit = 100;
export const LogClearInterval = 2000;
export const LogClearTimeout = 20000;

/** Elements in the log group, newest first. */
export const logs: Element[] = [];
export let logContainer: Element | undefined;
export let logClearTime = 0;

export function setLogContainer(container: Element | undefined) {
    logContainer = container;
}

export function setLogClearTime(time: number) {
    logClearTime = time;
}

const drop = (entry: Element) => paintCmd3(entry, 'remove', []);

/**
 * Removes the entries above `LogLimit`, or the oldest one after `logClearTime`. Runs again every `LogClearInterval`
 * milliseconds until none is left.
 */
export function clearLog() {
    if (logs.length > LogLimit) logs.splice(LogLimit).forEach(drop);
    else if (now() > logClearTime && logs.length) drop(logs.pop()!);
    if (logs.length) setTimeout(clearLog, LogClearInterval);
    else if (logContainer) {
        drop(logContainer);
        logContainer = undefined;
    }
}
