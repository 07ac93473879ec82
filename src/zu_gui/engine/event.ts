import { now } from 'zu_utils/lang/time';
import type { Element } from './element';
import { EventResult, EventTypes, type GuiEvent, PointerRecord, type RawEvent } from './event_base';
import { HoverEvents } from './event_hover';

type Paths = [common: Element[], onlyFirst: Element[], onlySecond: Element[]];
type Smooth = {
    element: Element;
    event: GuiEvent;
    x: number;
    y: number;
    signX: number;
    signY: number;
    duration: number;
    passed: number;
};

const alive = (path: readonly Element[] | undefined) => path?.find((element) => !element.isDestroy);
const squared = (x: number, y: number) => x * x + y * y;
const signOf = (delta: number) => (delta < 0 ? -1 : 1);

/** Turns the raw pointers and wheels of one document into events of its elements. */
export class EventManager extends HoverEvents {
    static ClickEffectiveTimeDiff = 600;
    static CilickEffectiveDistancwDiff = 30;
    static DBClickEffectiveTimeDiff = 800;
    static LongTapEffectiveTimeDiff = 1000;
    static MoveEffectiveDistanceDiff = 30;

    /** One for each pointer that is pressed on an element. */
    pointerRecordList: PointerRecord[] = [];
    downResult?: EventResult;
    moveResult?: EventResult;
    clickResult?: EventResult;
    wheelResult?: EventResult;
    lastDeltaX = 0;
    lastDeltaY = 0;
    curScrollElement?: Element;
    smoothScrollCallBack?: () => void;

    /** An event that the manager makes up itself. */
    private made(raw: RawEvent, kind: EventTypes): GuiEvent {
        return { ...this.getEventData(raw), type: kind, pointerType: kind };
    }

    getEventDataWheel(raw: RawEvent): GuiEvent | undefined {
        if (raw.deltaMode !== 0) return undefined;
        const event = this.made(raw, EventTypes.wheel);
        const { deltaX = 0, deltaY = 0 } = raw;
        // a plain wheel turns horizontal lists as well
        return Object.assign(event, {
            type: raw.type,
            lastX: event.x,
            lastY: event.y,
            deltaX: deltaX || deltaY,
            deltaY,
            pointerID: -1,
            isPrimary: true,
        });
    }

    pickResult(event: GuiEvent) {
        return this.lookupEleByPointer(event.x, event.y);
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

    /** A record's timer ends with it: the next press of the same pointer must not hear of this one. */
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

    private aim(event: GuiEvent, element: Element) {
        event.source = element;
        event.isSendNextLayer = element.attributes.isSendNextLayer;
    }

    downFire(raw: RawEvent) {
        if (this.smoothScrollCallBack) this.vdocument.removeFramCallBefore(this.smoothScrollCallBack);
        this.smoothScrollCallBack = undefined;
        this.curScrollElement = undefined;
        this.tryCancelHover();
        const event = this.getEventData(raw);
        const element = this.pickResult(event);
        event.source = element;
        if (event.isPrimary) {
            this.isDown = true;
            this.clearPointerRecord();
        }
        if (!element) return;
        const record = this.createPointerRecord(event);
        Object.assign(record, { isDown: true, isMove: false, isLongTap: false });
        Object.assign(record, { moveStartX: event.x, moveStartY: event.y, currX: event.x, currY: event.y });
        if (!record.isPrimary) {
            this.clearLongTapHandler();
            return;
        }
        this.aim(event, element);
        this.vdocument.downCaps.notify(event);
        if (event.stopPropagation) return;
        record.longTapHandler = setTimeout(() => this.longTapFire(raw), EventManager.LongTapEffectiveTimeDiff);
        element.down(event);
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

    /** Moves go to where the press began. */
    moveFire(raw: RawEvent) {
        if (raw.isPrimary) {
            this.currX = raw.clientX;
            this.currY = raw.clientY;
        }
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
            this.moveResult = undefined;
            this.multiPointerFire(raw, target);
            return;
        }
        const { x: lastX, y: lastY } = this.moveResult ?? event;
        Object.assign(event, { lastX, lastY, deltaX: lastX - event.x, deltaY: lastY - event.y });
        const scrolling: GuiEvent = { ...event, path: [], pointers: [] };
        this.aim(event, target);
        this.vdocument.moveCaps.notify(event);
        if (!event.stopPropagation) target.move(event);
        if (event.stopPropagation) return;
        const scroller = this.curScrollElement ?? target.getScrollElement();
        scroller?.wheel(scrolling);
        this.curScrollElement = scroller;
        this.movePostprocess(event);
        this.lastDeltaX = this.wheelResult?.deltaX ?? 0;
        this.lastDeltaY = this.wheelResult?.deltaY ?? 0;
        this.wheelResult = new EventResult(scrolling);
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
        const event = this.made(raw, EventTypes.multiPointer);
        event.pointers = this.pointerRecordList.map(({ currX: x, currY: y, pointerID: id }) => ({ x, y, id }));
        event.pointers.push({ x: 1, y: 1, id: target.uniqueID });
        this.aim(event, target);
        target.multipointer(event);
    }

    upFire(raw: RawEvent) {
        this.release(raw, true);
    }

    /** The page took the pointer away: whoever heard the press hears its end, but nobody clicked. */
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
                if (event.stopPropagation) return;
                element.up(event);
                this.upPostprocess(raw, event, record, clicks);
            }
        } else {
            event.isPostprocess = true;
            alive(this.downResult?.path)?.up(event);
        }
        Object.assign(record, { isMove: false, isDown: false, isLongTap: false });
        this.removePointerRecord(event);
    }

    upPostprocess(raw: RawEvent, event: GuiEvent, record: PointerRecord, clicks = true) {
        event.isPostprocess = true;
        const [[common], only] = EventManager.comparePath(this.downResult?.path ?? [], event.path);
        for (const element of only) element.up(event);
        this.checkClickEffective(record, event);
        if (clicks && record.isClickEffective && !record.isLongTap && common) this.clickFire(raw, common);
    }

    checkClickEffective(record: PointerRecord, event: GuiEvent) {
        const down = this.downResult;
        const near = EventManager.CilickEffectiveDistancwDiff ** 2;
        record.isClickEffective =
            down !== undefined &&
            event.timeNow - down.time < EventManager.ClickEffectiveTimeDiff &&
            squared(event.x - down.x, event.y - down.y) < near;
    }

    clickFire(raw: RawEvent, element: Element) {
        const event = this.made(raw, EventTypes.click);
        this.aim(event, element);
        this.vdocument.clickCaps.notify(event);
        element.click(event);
        this.clickPostprocess(raw, event);
    }

    /** Two clicks make a double click; a third one begins the next pair. */
    clickPostprocess(raw: RawEvent, event: GuiEvent) {
        const first = this.clickResult;
        if (!first || event.timeNow - first.time > EventManager.DBClickEffectiveTimeDiff) {
            this.clickResult = new EventResult(event);
            return;
        }
        const [common] = EventManager.comparePath(first.path, event.path);
        const element = alive(common);
        this.clickResult = undefined;
        if (element) this.dbclickFire(raw, element);
    }

    dbclickFire(raw: RawEvent, element: Element) {
        const event = this.made(raw, EventTypes.dbclick);
        this.aim(event, element);
        this.vdocument.dbclickCaps.notify(event);
        element.dbclick(event);
    }

    longTapFire(raw: RawEvent) {
        const record = this.readPointerRecord(raw.pointerId ?? 0);
        if (!record) return;
        record.longTapHandler = undefined;
        if (record.isMove) return;
        const event = this.made(raw, EventTypes.longTap);
        record.isLongTap = true;
        const chain: Element[] = [];
        for (let up = this.pickResult(event); up; up = up.parentNode) chain.push(up);
        if (!chain.length) return;
        const [common] = EventManager.comparePath(this.downResult?.path ?? [], chain);
        const element = alive(common);
        if (!element) return;
        this.aim(event, element);
        this.vdocument.longTapCaps.notify(event);
        element.longTap(event);
    }

    /** Paths run from an element towards the root. Gives where they meet, and what lies below that on each. */
    static comparePath(first: readonly Element[], second: readonly Element[]): Paths {
        const a = first.filter((element) => !element.isDestroy);
        const b = second.filter((element) => !element.isDestroy);
        const onlyFirst: Element[] = [];
        const onlySecond: Element[] = [];
        let i = 0;
        let j = 0;
        while (i < a.length && j < b.length) {
            const deeper = a[i].layer - b[j].layer;
            if (deeper === 0 && a[i] === b[j]) return [[a[i]], onlyFirst, onlySecond];
            if (deeper >= 0) onlyFirst.push(a[i++]);
            if (deeper <= 0) onlySecond.push(b[j++]);
        }
        return [[], [...onlyFirst, ...a.slice(i)], [...onlySecond, ...b.slice(j)]];
    }

    /** After a drag the list runs on for a while, slower and slower. */
    trySmoothScroll(event: GuiEvent) {
        const element = this.curScrollElement;
        if (element && !element.isDestroy && element.style._scrollBehavior === 'smooth') {
            const x = this.wheelResult?.deltaX || this.lastDeltaX;
            const y = this.wheelResult?.deltaY || this.lastDeltaY;
            const duration = Math.max(Math.abs(x), Math.abs(y)) / 0.02;
            if (!duration) return;
            this.smoothScroll({
                element,
                event: { ...event, deltaX: x, deltaY: y },
                x: Math.abs(x),
                y: Math.abs(y),
                signX: signOf(x),
                signY: signOf(y),
                duration,
                passed: 0,
            });
        }
        this.wheelResult = undefined;
        this.lastDeltaX = 0;
        this.lastDeltaY = 0;
    }

    smoothScroll(run: Smooth) {
        this.smoothScrollCallBack = undefined;
        if (run.passed > run.duration) return;
        const share = Math.sin(((run.passed / run.duration) * 3.14) / 2);
        const time = now();
        const passed = run.passed + time - run.event.timeStamp;
        const x = Math.max(0, run.x - share * run.x);
        const y = Math.max(0, run.y - share * run.y);
        if (!x && !y) return;
        const event: GuiEvent = {
            ...run.event,
            type: EventTypes.wheel,
            pointerType: EventTypes.wheel,
            stopPropagation: false,
            timeStamp: time,
            timeNow: time,
            pointers: [],
            path: [],
            deltaX: x * run.signX,
            deltaY: y * run.signY,
        };
        run.element.wheel(event);
        this.smoothScrollCallBack = () => this.smoothScroll({ ...run, event, passed });
        this.vdocument.addFramCallBefore(this.smoothScrollCallBack);
    }

    wheelFire(raw: RawEvent) {
        this.tryCancelHover();
        const event = this.getEventDataWheel(raw);
        if (!event) {
            this.wheelResult = undefined;
            return;
        }
        const element = this.pickResult(event);
        if (!element) return;
        if (this.wheelResult) Object.assign(event, { lastX: this.wheelResult.x, lastY: this.wheelResult.y });
        this.aim(event, element);
        element.wheel(event);
        this.wheelResult = new EventResult(event);
    }
}
