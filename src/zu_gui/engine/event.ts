/*
 * Turns raw pointer input into presses, releases, clicks, long taps, moves and multi-finger
 * events, aimed at elements found by a hit test. A press leaves a record per pointer and, for the
 * primary one, `downResult`, whose path of pressed elements decides where later moves, clicks and
 * long taps go. `moveResult` and `clickResult` carry the previous move and click to the next one.
 * A move or release without a record reaches no element, so a press has to come first. Listeners
 * may destroy elements meanwhile, so stored paths are checked for that before use.
 */
import { now } from 'zu_utils/lang/time';
import type { Element } from './element';
import { EventResult, EventTypes, type GuiEvent, PointerRecord, type RawEvent } from './event_base';
import { ScrollEvents } from './event_scroll';
import { gui } from './gui_lib';

type Paths = [common: Element[], onlyFirst: Element[], onlySecond: Element[]];

const alive = (path: readonly Element[] | undefined) => path?.find((element) => !element.isDestroy);
const squared = (x: number, y: number) => x * x + y * y;

/** Maximum plausible delay of an event. Longer ones are ignored, because no page is busy for so long. */
const MAX_DELAY_MS = 10000;

/**
 * Returns how long an event had to wait for a busy page, so that a quick tap still counts as a tap. Returns 0 if
 * `timeStamp` isn't from the clock of `performance.now()`, as on some hosts.
 */
const delayOf = ({ timeStamp }: RawEvent) => {
    const clock = globalThis.performance;
    const delay = clock && typeof timeStamp === 'number' ? clock.now() - timeStamp : 0;
    // A time stamp counted from 1970 gives a hugely negative difference and ends up as 0, while a
    // plausible 850 is returned as it is.
    return delay > 0 && delay < MAX_DELAY_MS ? delay : 0;
};

/** Turns the pointer and wheel events of a document into events of its elements. */
export class EventManager extends ScrollEvents {
    static ClickEffectiveTimeDiff = 600;
    /**
     * Exclusive for a click, while a move needs more than its own 30 units, so a release at
     * exactly 30 is neither.
     */
    static CilickEffectiveDistancwDiff = 30;
    static DBClickEffectiveTimeDiff = 800;
    static LongTapEffectiveTimeDiff = 1000;
    static MoveEffectiveDistanceDiff = 30;

    /** Whether the primary pointer is pressed. */
    isDown = false;
    /** One record for each pressed pointer whose press began on an element. */
    pointerRecordList: PointerRecord[] = [];
    /**
     * Kept after the release, because `moveFocus` needs the path of the previous press to blur its
     * target.
     */
    downResult?: EventResult;
    moveResult?: EventResult;
    clickResult?: EventResult;

    getEventData(raw: RawEvent): GuiEvent {
        // `timeStamp` is the time of arrival and `timeNow` that of the input itself. Click limits
        // use `timeNow`: arrival at 900 with a wait of 850 counts as 50.
        const time = now();
        return {
            ...raw,
            x: raw.clientX,
            y: raw.clientY,
            pointerID: raw.pointerId ?? 0,
            isPrimary: raw.isPrimary ?? false,
            stopPropagation: false,
            preventDefault: () => raw.preventDefault?.(),
            timeStamp: time,
            timeNow: time - delayOf(raw),
            pointers: [],
            path: [],
        };
    }

    /** Creates an event of type `kind` from an input event of the page. */
    createEvent(raw: RawEvent, kind: EventTypes): GuiEvent {
        return { ...this.getEventData(raw), type: kind, pointerType: kind };
    }

    lookupEleByPointer(x: number, y: number): Element | undefined {
        const { scale, uniqueID, elementMap } = this.vdocument;
        // The hit test works in scaled units: with a scale of 2, x = 150 is queried as 300. An id
        // missing from the map gives undefined.
        return elementMap[gui.query(uniqueID, x * scale, y * scale)];
    }

    pickResult(event: GuiEvent) {
        return this.lookupEleByPointer(event.x, event.y);
    }

    aim(event: GuiEvent, element: Element) {
        event.source = element;
        event.isSendNextLayer = element.attributes.isSendNextLayer;
    }

    checkMoving() {
        return this.moveResult !== undefined;
    }

    createPointerRecord({ pointerID, isPrimary }: GuiEvent): PointerRecord {
        let record = this.readPointerRecord(pointerID);
        if (!record) {
            record = new PointerRecord(pointerID, isPrimary);
            this.pointerRecordList.push(record);
        }
        return record;
    }

    readPointerRecord(pointerID: number) {
        return this.pointerRecordList.find((record) => record.pointerID === pointerID);
    }

    /** Removes a record and stops its timer, which could otherwise fire during the next press of the same pointer. */
    removePointerRecordID(pointerID: number) {
        const record = this.readPointerRecord(pointerID);
        if (!record) return;
        clearTimeout(record.longTapHandler);
        this.pointerRecordList = this.pointerRecordList.filter((one) => one !== record);
    }

    removePointerRecord(event: GuiEvent) {
        this.removePointerRecordID(event.pointerID);
    }

    clearPointerRecord() {
        this.clearLongTapHandler();
        this.pointerRecordList = [];
    }

    clearLongTapHandler() {
        for (const record of this.pointerRecordList) {
            clearTimeout(record.longTapHandler);
            record.longTapHandler = undefined;
        }
    }

    downFire(raw: RawEvent) {
        this.stopScroll();
        this.tryCancelHover();
        const event = this.getEventData(raw);
        const element = this.pickResult(event);
        event.source = element;
        if (event.isPrimary) {
            this.isDown = true;
            // A new primary press starts from nothing, so records whose release got lost can't
            // make it look like a multi-finger gesture.
            this.clearPointerRecord();
        }
        if (!element) return;
        const record = this.createPointerRecord(event);
        Object.assign(record, { isDown: true, isMove: false, isLongTap: false });
        Object.assign(record, { moveStartX: event.x, moveStartY: event.y, currX: event.x, currY: event.y });
        if (!record.isPrimary) {
            // A second finger ends a pending long tap and sends no press; it counts only through
            // its record in later moves.
            this.clearLongTapHandler();
            return;
        }
        this.aim(event, element);
        this.vdocument.downCaps.notify(event);
        if (event.stopPropagation) return;
        // Hands over the press event itself, so the long tap is looked up where the press began.
        record.longTapHandler = setTimeout(() => this.longTapFire(raw), EventManager.LongTapEffectiveTimeDiff);
        element.down(event);
        // Has to run before `downResult` is replaced, because it finds the element to blur in the
        // previous one.
        this.moveFocus(event, element);
        this.downResult = new EventResult(event);
    }

    private moveFocus(event: GuiEvent, element: Element) {
        const before = this.downResult?.path[0];
        const known = before && !before.isDestroy;
        if (known && element.isFocus) return;
        if (known) before.blur(event);
        this.vdocument.focusCaps.notify(event);
        element.focus(event);
    }

    /** Sends a move to the element on which the press began. */
    moveFire(raw: RawEvent) {
        // Stored even without a press, as hovering needs it. Other fingers must not shift the
        // hover position.
        if (raw.isPrimary) this.follow(raw);
        const record = this.readPointerRecord(raw.pointerId ?? 0);
        if (!record?.isDown) return;
        const event = this.getEventData(raw);
        const target = alive(this.downResult?.path);
        if (!target) return;
        this.checkMoveEffective(record, event);
        if (!record.isMove) return;
        this.clearLongTapHandler();
        record.currX = event.x;
        record.currY = event.y;
        if (this.pointerRecordList.length > 1) {
            // `checkMoving` is false during a multi-finger gesture, and the next single move
            // starts with a delta of 0.
            this.moveResult = undefined;
            this.multiPointerFire(raw, target);
            return;
        }
        // Without an earlier move the event is compared with itself, which gives 0. The sign is
        // last minus current: from 181 to 450 is -269.
        const { x: lastX, y: lastY } = this.moveResult ?? event;
        Object.assign(event, { lastX, lastY, deltaX: lastX - event.x, deltaY: lastY - event.y });
        // Copied before listeners see the event, so that `drag` gets the unchanged values and
        // lists of its own.
        const scrolling: GuiEvent = { ...event, path: [], pointers: [] };
        this.aim(event, target);
        this.vdocument.moveCaps.notify(event);
        if (!event.stopPropagation) target.move(event);
        // A stopped move doesn't become `moveResult`. After 181, a stopped 200 and then 210 gives
        // 181 - 210 = -29, so the skipped distance isn't lost.
        if (event.stopPropagation) return;
        this.drag(scrolling, target);
        this.movePostprocess(event);
        this.moveResult = new EventResult(event);
    }

    checkMoveEffective(record: PointerRecord, { x, y }: GuiEvent) {
        const far = EventManager.MoveEffectiveDistanceDiff ** 2;
        if (record.isMove || squared(x - record.moveStartX, y - record.moveStartY) <= far) return;
        Object.assign(record, { isMove: true, moveStartX: x, moveStartY: y });
    }

    movePostprocess(event: GuiEvent) {
        event.isPostprocess = true;
        const [, only] = EventManager.comparePath(this.downResult!.path, event.path);
        for (const element of only) element.move(event);
    }

    multiPointerFire(raw: RawEvent, target: Element) {
        const event = this.createEvent(raw, EventTypes.multiPointer);
        // Positions come from the records, so fingers that rest are included too. The last entry
        // is no finger: its `id` names the element.
        event.pointers = this.pointerRecordList.map(({ currX: x, currY: y, pointerID: id }) => ({ x, y, id }));
        event.pointers.push({ x: 1, y: 1, id: target.uniqueID });
        this.aim(event, target);
        target.multipointer(event);
    }

    upFire(raw: RawEvent) {
        this.release(raw, true);
    }

    /** Called when the pointer was cancelled. Elements that received the press receive its end, but no click. */
    cancelFire(raw: RawEvent) {
        this.release(raw, false);
    }

    private release(raw: RawEvent, clicks: boolean) {
        this.moveResult = undefined;
        const record = this.readPointerRecord(raw.pointerId ?? 0);
        if (!record) {
            this.isDown = false;
            return;
        }
        const event = this.getEventData(raw);
        const element = this.pickResult(event);
        event.source = element;
        if (record.isPrimary) this.isDown = false;
        this.trySmoothScroll(event);
        if (element) {
            this.clearLongTapHandler();
            record.currX = event.x;
            record.currY = event.y;
            if (record.isPrimary) {
                this.aim(event, element);
                this.vdocument.upCaps.notify(event);
                if (event.stopPropagation) return this.endPress(raw);
                // `up` has to come first: the next step compares the path it fills with the
                // pressed one.
                element.up(event);
                this.upPostprocess(raw, event, record, clicks);
            }
        } else if (record.isPrimary) this.endForAll(event);
        Object.assign(record, { isMove: false, isDown: false, isLongTap: false });
        this.removePointerRecord(event);
    }

    /** Ends a press whose release event was blocked or stopped before it reached any element. */
    endPress(raw: RawEvent) {
        const event = this.getEventData(raw);
        const record = this.readPointerRecord(event.pointerID);
        this.removePointerRecord(event);
        if (!record?.isPrimary) return;
        this.isDown = false;
        this.moveResult = undefined;
        this.endForAll(event);
    }

    /**
     * Sends the release to all elements that received the press, wherever the pointer was released: a button must not
     * stay pressed.
     */
    private endForAll(event: GuiEvent) {
        event.isPostprocess = true;
        // Checked right before each call, since an earlier listener may have destroyed the
        // element.
        for (const element of this.downResult?.path ?? []) if (!element.isDestroy) element.up(event);
    }

    upPostprocess(raw: RawEvent, event: GuiEvent, record: PointerRecord, clicks = true) {
        const pressed = this.downResult?.path ?? [];
        // Pressed on a button, released on its parent: the paths are [button, parent] and
        // [parent]. The button gets the release it missed, and the click goes to the parent.
        const [[common], only] = EventManager.comparePath(pressed, event.path);
        // A text input hides the release from the elements around it, even if they were pressed.
        const missed = event.isOnlyBubble ? pressed : only;
        // Otherwise the missed elements would pass the event on without calling their listeners.
        event.isOnlyBubble = false;
        event.isPostprocess = true;
        for (const element of missed) if (!element.isDestroy) element.up(event);
        this.checkClickEffective(record, event);
        if (clicks && record.isClickEffective && !record.isLongTap && common) this.clickFire(raw, common);
    }

    checkClickEffective(record: PointerRecord, event: GuiEvent) {
        const down = this.downResult;
        const near = EventManager.CilickEffectiveDistancwDiff ** 2;
        // Squares are compared, so no root is needed. 20 units each way give 800, below 900, and
        // count; 22 each way give 968 and don't.
        record.isClickEffective =
            down !== undefined &&
            event.timeNow - down.time < EventManager.ClickEffectiveTimeDiff &&
            squared(event.x - down.x, event.y - down.y) < near;
    }

    clickFire(raw: RawEvent, element: Element) {
        const event = this.createEvent(raw, EventTypes.click);
        this.aim(event, element);
        this.vdocument.clickCaps.notify(event);
        element.click(event);
        this.clickPostprocess(raw, event);
    }

    /** Sends a double click after the second of two quick clicks. A third click begins the next pair. */
    clickPostprocess(raw: RawEvent, event: GuiEvent) {
        const first = this.clickResult;
        if (!first || event.timeNow - first.time > EventManager.DBClickEffectiveTimeDiff) {
            this.clickResult = new EventResult(event);
            return;
        }
        // Clicks on two different buttons of one parent pair up as a double click on the parent.
        const [common] = EventManager.comparePath(first.path, event.path);
        const element = alive(common);
        // Cleared before the event is sent, and also when no element is shared, so a click is used
        // in one pair at most.
        this.clickResult = undefined;
        if (element) this.dbclickFire(raw, element);
    }

    dbclickFire(raw: RawEvent, element: Element) {
        const event = this.createEvent(raw, EventTypes.dbclick);
        this.aim(event, element);
        this.vdocument.dbclickCaps.notify(event);
        element.dbclick(event);
    }

    longTapFire(raw: RawEvent) {
        const record = this.readPointerRecord(raw.pointerId ?? 0);
        if (!record) return;
        record.longTapHandler = undefined;
        if (record.isMove) return;
        const event = this.createEvent(raw, EventTypes.longTap);
        // Set before an element is looked for, so the release gives no click even if none is
        // found.
        record.isLongTap = true;
        const chain: Element[] = [];
        // The event hasn't travelled yet, so its path is empty and the chain of parents is walked
        // instead.
        for (let up = this.pickResult(event); up; up = up.parentNode) chain.push(up);
        if (!chain.length) return;
        // If another element now lies there, the long tap goes to the nearest one that was also
        // pressed.
        const [common] = EventManager.comparePath(this.downResult?.path ?? [], chain);
        const element = alive(common);
        if (!element) return;
        this.aim(event, element);
        this.vdocument.longTapCaps.notify(event);
        element.longTap(event);
    }

    /**
     * Compares two paths from an element to the root. Returns their first common element, and the elements below it on
     * each path.
     */
    static comparePath(first: readonly Element[], second: readonly Element[]): Paths {
        const a = first.filter((element) => !element.isDestroy);
        const b = second.filter((element) => !element.isDestroy);
        const onlyFirst: Element[] = [];
        const onlySecond: Element[] = [];
        let i = 0;
        let j = 0;
        // Needs `layer` to fall towards the root. The deeper element can't be on the rest of the
        // other path, so it is set aside; at equal depth, two different ones both are.
        while (i < a.length && j < b.length) {
            const deeper = a[i].layer - b[j].layer;
            if (deeper === 0 && a[i] === b[j]) return [[a[i]], onlyFirst, onlySecond];
            if (deeper >= 0) onlyFirst.push(a[i++]);
            if (deeper <= 0) onlySecond.push(b[j++]);
        }
        return [[], [...onlyFirst, ...a.slice(i)], [...onlySecond, ...b.slice(j)]];
    }
}
