import { Forelet } from 'zu_gui/widget/forelet';
import type { Data } from 'zu_gui/widget/widget';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { set } from 'zu_utils/util/task_mgr';
import { TaskType } from 'zu_utils/util/task_pool';
import type { FormatEvent } from './format_event';
import { type Screen, ScreenStack } from './screen_stack';

export * from './log';

const LINK_PRIORITY = 1000;

export const forelet = new Forelet();
export const cfg = { width: 750, height: 1334, wscale: 0, hscale: 0.25, full: false };
export const rootScale = 1;
export const rootX = 0;
export const rootY = 0;
export const rootWidth = 0;
export const rootHeight = 0;
export const oldHeight = 0;
export const keyBoardHeight = 0;

type Answer = ((result?: Data) => void) | null;
type Close = (screen: Screen) => void;

/**
 * What "back" does to a pop-up. "cancel" closes it, "next" also goes back one more step, "force" leaves it open, and a
 * function is called instead.
 */
export type BackType = 'cancel' | 'next' | 'force' | ((screen: Screen) => void) | number;

export interface BackEntry {
    widget: Screen;
    callback?: Close;
}

/** The opener's callbacks for result, cancellation and progress of a pop-up, and what "back" does to it. */
export type Answers = [ok?: Answer, cancel?: Answer, process?: Answer, backType?: BackType];
const spread = ([ok, cancel, process, backType]: Answers) => [ok, cancel, process, backType] as const;

/** Holds all screens, with the callbacks of pop-ups and the order in which "back" closes them. */
export class Root extends ScreenStack {
    backList: BackEntry[] = [];
    routerList: { name: string; props: Data }[] = [];
    routerRecord = true;

    forbidBack = false;
    preventScroll = false;

    eventFormat?: FormatEvent;
    canvas?: HTMLCanvasElement;

    popNew(name: string, props?: Data, ...answers: Answers): BackEntry | undefined {
        const screen = this.open(name, props);
        return screen && this.pop(screen, ...spread(answers), props);
    }

    openTip(...opening: Parameters<Root['popNew']>) {
        return this.popNew(...opening);
    }

    /** Turns an open screen into a pop-up. Its `ok` and `cancel` close it and then call the opener's callback. */
    pop(screen: Screen, ok?: Answer, cancel?: Answer, process?: Answer, backType?: BackType, props?: Data): BackEntry {
        const entry: BackEntry = { widget: screen, callback: this.backClose };
        const closing = (answer?: Answer) => (result?: Data) => {
            entry.callback!(screen);
            answer?.(result);
        };
        this.backList.push({ widget: screen, callback: this.backActionOf(backType, closing(cancel)) });
        const isSilent = props?.zu_norouter === true || this.routerList.some((one) => one.props?.zu_norouter === true);
        this.routerList.push({ name: screen.name, props: isSilent ? { zu_norouter: true } : props });
        this.routerListSerialize();
        screen.ok = closing(ok);
        screen.$ok = screen.ok;
        screen.cancel = closing(cancel);
        screen.$cancel = screen.cancel;
        screen.process = process;
        screen.$process = process;
        return entry;
    }

    private backActionOf(backType: BackType | undefined, cancel: (result: string) => void): Close | undefined {
        if (typeof backType === 'function') return backType;
        if (backType === 'force') return undefined;
        return () => {
            cancel('back');
            if (backType === 'next') this.backCall();
        };
    }

    backClose = (screen: Screen) => {
        this.removeFromBackList(screen);
        this.close(screen);
    };

    /** Removes a screen, also from the list for "back", which must not lead to a closed pop-up. */
    override remove(screen: Screen) {
        this.removeFromBackList(screen);
        super.remove(screen);
    }

    private removeFromBackList(screen: Screen) {
        const index = this.backList.map((entry) => entry.widget).lastIndexOf(screen);
        if (index < 0) return;
        this.backList.splice(index, 1);
        this.routerList.pop();
        this.routerListSerialize();
    }

    /**
     * Goes back one step and returns the number of remaining steps. A pop-up that stays open still counts as a step.
     */
    backCall = (): number => {
        const entry = this.backList.at(-1);
        entry?.callback?.(entry.widget);
        return this.backList.length;
    };

    /** Goes back until a pop-up stays open or none is left. Returns the number of remaining steps. */
    closeBack = (): number => {
        let before: number;
        do {
            before = this.backList.length;
            this.backCall();
        } while (this.backList.length && this.backList.length < before);
        return this.backList.length;
    };

    routerListSerialize() {}

    /**
     * Opens a second pop-up in a later task, unless the first one has closed by then. `ok` or `cancel` of either pop-up
     * closes both.
     */
    popLink = (first: BackEntry, name: string, props?: Data, ...answers: Answers) => {
        const open = () => {
            if (!first.widget.parentNode) return;
            const screen = this.open(name, props);
            if (!screen) return;
            if (!first.widget.parentNode) {
                this.close(screen);
                return;
            }
            this.linkClose(first, this.pop(screen, ...spread(answers), props));
        };
        getGlobal().setAfter(() => set(open, [], LINK_PRIORITY, TaskType.SYNC));
    };

    linkClose = (first: BackEntry, second: BackEntry) => {
        const [closeFirst, closeSecond] = [first.callback!, second.callback!];
        const closeBoth = () => {
            closeSecond(second.widget);
            closeFirst(first.widget);
        };
        first.callback = closeBoth;
        second.callback = closeBoth;
    };
}
