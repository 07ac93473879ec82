import * as gui from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_a/util/open': typeof import('app_a/util/open');
    }
}

const MODULE = 'app_a/util/open';

type Props = Record<string, unknown>;
type Answer = (value?: unknown) => void;
/** What opens a screen: its name, what it gets, whom it answers, who follows its progress, how "back" leaves it. */
type Opening = [name: string, props?: Props, ok?: Answer, cancel?: Answer, process?: Answer, back?: number];

/** Marks elements that are being animated. */
export const animKey = Symbol('ANIMATION');

/** True once every pop-up that was opened here has been answered. */
export let hasCovered = false;

/** Pop-ups by name that wait for an answer. */
const unanswered = new Map<string, number>();

function countAnswer(name: string) {
    const count = unanswered.get(name);
    if (count === undefined) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('----------currentOk异常-----------');
        return;
    }
    if (count > 1) unanswered.set(name, count - 1);
    else unanswered.delete(name);
    if (unanswered.size === 0) hasCovered = true;
}

export function popNew(...[name, props, ok, cancel, process, back]: Opening) {
    const counting = (answer?: Answer) => (value?: unknown) => {
        countAnswer(name);
        answer?.(value);
    };
    const entry = gui.popNew(name, props, counting(ok), counting(cancel), process, back);
    if (entry?.widget) {
        if (unanswered.size === 0) hasCovered = false;
        unanswered.set(name, (unanswered.get(name) ?? 0) + 1);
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

// ---- pop-ups that take turns

interface Waiting {
    priority: number;
    opening: Opening;
}

const queue: Waiting[] = [];
let gateOpen = true;

/** Shows the screen when its turn comes: one at a time, the highest priority first. */
export function popWait(
    name: string,
    props?: Props,
    priority = 0,
    ok?: Answer,
    cancel?: Answer,
    process?: Answer,
    back?: number,
) {
    const answered = (value?: unknown) => {
        ok?.(value);
        gateOpen = true;
        showNext();
    };
    queue.push({ priority, opening: [name, props, answered, cancel, process, back] });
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
