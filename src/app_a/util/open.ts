import * as gui from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_a/util/open': typeof import('app_a/util/open');
    }
}

const MODULE = 'app_a/util/open';

type Props = Record<string, unknown>;
type Callback = (value?: unknown) => void;
/** Arguments that open a screen. `process` receives its progress. */
type Opening = [name: string, props?: Props, ok?: Callback, cancel?: Callback, process?: Callback, back?: number];

export const animKey = Symbol('ANIMATION');

/** Whether `popNew` has opened pop-ups and all of them have been closed. */
export let hasCovered = false;

/** Number of open pop-ups by name, without those of `popTip`. */
const openPopUps = new Map<string, number>();

function countClosed(name: string) {
    const count = openPopUps.get(name);
    if (count === undefined) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('----------currentOk异常-----------');
        return;
    }
    if (count > 1) openPopUps.set(name, count - 1);
    else openPopUps.delete(name);
    if (openPopUps.size === 0) hasCovered = true;
}

export function popNew(...[name, props, ok, cancel, process, back]: Opening) {
    const counting = (answer?: Callback) => (value?: unknown) => {
        countClosed(name);
        answer?.(value);
    };
    const entry = gui.popNew(name, props, counting(ok), counting(cancel), process, back);
    if (entry?.widget) {
        if (openPopUps.size === 0) hasCovered = false;
        openPopUps.set(name, (openPopUps.get(name) ?? 0) + 1);
    }
    return entry;
}

export function popTip(...opening: Opening) {
    return gui.popNew(...opening);
}

export function open(name: string, props?: Props) {
    return gui.open(name, props);
}

export function destory(widget: Parameters<typeof gui.close>[0]) {
    gui.close(widget);
}

// ---- queue of pop-ups

interface Waiting {
    priority: number;
    opening: Opening;
}

const queue: Waiting[] = [];
let gateOpen = true;

/**
 * Queues a pop-up. Queued pop-ups open one at a time, the highest priority first. After a cancelled one, the queue
 * waits for `setPopWait(true)` and the next `popWait`.
 */
export function popWait(
    name: string,
    props?: Props,
    priority = 0,
    ok?: Callback,
    cancel?: Callback,
    process?: Callback,
    back?: number,
) {
    const closed = (value?: unknown) => {
        ok?.(value);
        gateOpen = true;
        showNext();
    };
    queue.push({ priority, opening: [name, props, closed, cancel, process, back] });
    queue.sort((a, b) => b.priority - a.priority);
    showNext();
}

export function setPopWait(isOpen: boolean) {
    gateOpen = isOpen;
}

function showNext() {
    const next = gateOpen && queue.shift();
    if (!next) return;
    gateOpen = false;
    popNew(...next.opening);
}
