import type { Widget } from 'zu_gui/widget/widget';
import { HandlerMap } from 'zu_utils/util/event';

/** What the parts of the game tell each other, by its name, and what comes with it. */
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

type Answer<Name extends keyof Notices> = (data: Notices[Name]) => unknown;

const bus = new HandlerMap();

/** Hands the data to all who registered under the name, the newest first. */
export function notifyMsg<Name extends keyof Notices>(name: Name, data?: Notices[Name]) {
    bus.notify(name, data);
}

/** A screen's handler leaves with the screen that is given. */
export function register<Name extends keyof Notices>(name: Name, answer: Answer<Name>, screen?: Widget) {
    bus.add(name, answer);
    screen?.atEnd(() => unregister(name, answer));
}

/** Without a handler, all of the name leave. */
export function unregister<Name extends keyof Notices>(name: Name, answer?: Answer<Name>) {
    bus.remove(name, answer);
}
