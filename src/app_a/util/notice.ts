import type { Widget } from 'zu_gui/widget/widget';
import { HandlerMap } from 'zu_utils/util/event';

/** Events between parts of the game, with the type of their data. */
export interface Notices {
    barrageAnimEnd: number;
    buildStep: number;
    clickBubble: string;
    clickPointer: string;
    closeMask: undefined;
    closeShowMask: undefined;
    competition_choose_tea: number;
    endEffect: boolean;
    'ev-closeReDe': undefined;
    'ev-ques': undefined;
    flyAdNum: undefined;
    guideFlyAd: undefined;
    handleEffect: { position: string; hide: boolean };
    lock: undefined;
    msg: { des: string; idx: string };
    resize: undefined;
    secShowTips: number;
    showMath: number;
    showProfit: boolean;
    showTips: string;
    takeExamPrize: undefined;
    Unlocking: undefined;
    updateUnlockBooks: undefined;
}

type Handler<Name extends keyof Notices> = (data: Notices[Name]) => unknown;

const bus = new HandlerMap();

/** Calls the handlers of an event, the newest first. */
export function notifyMsg<Name extends keyof Notices>(name: Name, data?: Notices[Name]) {
    bus.notify(name, data);
}

/** Adds a handler. If `screen` is given, the handler is removed when that screen closes. */
export function register<Name extends keyof Notices>(name: Name, handler: Handler<Name>, screen?: Widget) {
    bus.add(name, handler);
    screen?.atEnd(() => unregister(name, handler));
}

/** Removes a handler of an event. Removes all its handlers if `handler` is undefined. */
export function unregister<Name extends keyof Notices>(name: Name, handler?: Handler<Name>) {
    bus.remove(name, handler);
}
