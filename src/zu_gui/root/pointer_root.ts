/*
 * Keeps one listener list per kind of pointer event and calls the listeners of a list in the order
 * in which they were added. Blocking works separately: `forbidEvent` stores an end time and a
 * rectangle, and `blockInput`, registered as a capture listener at the first paint, reads both for
 * down, up and move events. A blocked event gets `stopPropagation` set; the first one let through
 * resets the end time to 0.
 */
import { EventTypes, type GuiEvent } from 'zu_gui/engine/event_base';
import { Widget } from 'zu_gui/widget/widget';
import { now } from 'zu_utils/lang/time';

type Listener = (event: GuiEvent) => void;
export type Rect = [left: number, top: number, right: number, bottom: number];

const addTo = (list: Listener[], listener: Listener) => {
    // Adding the same function twice has no effect, so one removal is enough.
    if (!list.includes(listener)) list.push(listener);
};
const removeFrom = (list: Listener[], listener: Listener) => {
    // An unknown listener gives -1; without the check below, `splice(-1, 1)` would remove the last
    // listener of the list.
    const index = list.indexOf(listener);
    if (index >= 0) list.splice(index, 1);
};
const notify = (list: Listener[], event: GuiEvent) => {
    for (const listener of list) listener(event);
};

/**
 * Passes the pointer events that no screen has stopped to other listeners, such as the 3D scene. Can also block pointer
 * events for a while.
 */
export class PointerRoot extends Widget {
    downList: Listener[] = [];
    upList: Listener[] = [];
    moveList: Listener[] = [];
    clickList: Listener[] = [];
    dbclickList: Listener[] = [];
    multipointerList: Listener[] = [];
    wheelList: Listener[] = [];

    /**
     * End of the block on the clock of `now`, or 0 if nothing is blocked.
     */
    forbidEventTime = 0;
    allowEventRect: Rect = [0, 0, 0, 0];

    override firstPaint() {
        super.firstPaint();
        for (const kind of [EventTypes.down, EventTypes.up, EventTypes.move]) {
            this.vdocument.addCapEventListener(kind, this.blockInput);
        }
    }

    addDownListener(listener: Listener) {
        addTo(this.downList, listener);
    }

    addUpListener(listener: Listener) {
        addTo(this.upList, listener);
    }

    addMoveListener(listener: Listener) {
        addTo(this.moveList, listener);
    }

    addClickListener(listener: Listener) {
        addTo(this.clickList, listener);
    }

    addDBClickListener(listener: Listener) {
        addTo(this.dbclickList, listener);
    }

    addMultiPointerListener(listener: Listener) {
        addTo(this.multipointerList, listener);
    }

    addWheelListener(listener: Listener) {
        addTo(this.wheelList, listener);
    }

    removeDownListener(listener: Listener) {
        removeFrom(this.downList, listener);
    }

    removeUpListener(listener: Listener) {
        removeFrom(this.upList, listener);
    }

    removeMoveListener(listener: Listener) {
        removeFrom(this.moveList, listener);
    }

    removeClickListener(listener: Listener) {
        removeFrom(this.clickList, listener);
    }

    removeDBClickListener(listener: Listener) {
        removeFrom(this.dbclickList, listener);
    }

    removeMultiPointerListener(listener: Listener) {
        removeFrom(this.multipointerList, listener);
    }

    removeWheelListener(listener: Listener) {
        removeFrom(this.wheelList, listener);
    }

    down = (event: GuiEvent) => notify(this.downList, event);
    up = (event: GuiEvent) => notify(this.upList, event);
    move = (event: GuiEvent) => notify(this.moveList, event);
    click = (event: GuiEvent) => notify(this.clickList, event);
    dbclick = (event: GuiEvent) => notify(this.dbclickList, event);
    multipointer = (event: GuiEvent) => notify(this.multipointerList, event);

    /** Ignored: a long tap has no function yet. */
    longtap = (_event: GuiEvent) => {};

    /** Blocks pointer events for the given time, except inside `rect`. The first event inside it ends the block. */
    forbidEvent = (milliseconds?: number, rect?: Rect) => {
        // A missing or zero duration ends a running block. A new call replaces the old end time,
        // even with an earlier one.
        this.forbidEventTime = milliseconds ? now() + milliseconds : 0;
        this.allowEventRect = rect ? [...rect] : [0, 0, 0, 0];
    };

    private blockInput = (event: GuiEvent) => {
        if (this.forbidEventTime <= 0) return;
        const [left, top, right, bottom] = this.allowEventRect;
        // The borders don't belong to the rectangle, so the default of four zeros contains no
        // point and allows nothing.
        const isAllowed = event.x > left && event.x < right && event.y > top && event.y < bottom;
        // With a block of 500 ms set at 1000 for [0, 0, 100, 100], an event at (200, 200) is
        // stopped at 1200. One at (50, 50) passes at 1300 and clears the block, so (200, 200)
        // passes at 1301.
        if (now() < this.forbidEventTime && !isAllowed) event.stopPropagation = true;
        else this.forbidEventTime = 0;
    };
}
