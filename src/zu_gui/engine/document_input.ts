import type { Document } from './document';
import { EventTypes, type GuiEvent, type RawEvent } from './event_base';

/** Names of the fields in which a document keeps its own listeners, by type of event. */
const captures = {
    [EventTypes.up]: 'upCaps',
    [EventTypes.down]: 'downCaps',
    [EventTypes.move]: 'moveCaps',
    [EventTypes.click]: 'clickCaps',
    [EventTypes.longTap]: 'longTapCaps',
    [EventTypes.dbclick]: 'dbclickCaps',
    [EventTypes.blur]: 'blurCaps',
    [EventTypes.focus]: 'focusCaps',
    [EventTypes.wheel]: 'wheelCaps',
} as const;

type Captured = keyof typeof captures;

/** Receives a document's pointer events. The document's own listeners receive presses, moves and releases first. */
export class DocumentInput {
    constructor(private readonly document: Document) {}

    /** Returns the listeners for this type of event; undefined if the document has no list for it. */
    capturesOf(kind: string) {
        return Object.hasOwn(captures, kind) ? this.document[captures[kind as Captured]] : undefined;
    }

    down(event: RawEvent) {
        if (this.passListeners(event, EventTypes.down)) this.document.eventMgr.downFire(event);
    }

    up(event: RawEvent) {
        if (this.passListeners(event, EventTypes.up)) this.document.eventMgr.upFire(event);
        else this.document.eventMgr.endPress(event);
    }

    move(event: RawEvent) {
        const { eventMgr, debug } = this.document;
        if (this.passListeners(event, EventTypes.move)) eventMgr.moveFire(event);
        else if (debug) eventMgr.lookupEleByPointer(event.clientX, event.clientY);
    }

    wheel(event: RawEvent) {
        if (!this.isForbidden(event)) this.document.eventMgr.wheelFire(event);
    }

    private isForbidden({ clientX, clientY }: RawEvent) {
        return this.document.eventLimit.checkForbid(clientX, clientY);
    }

    private passListeners(event: RawEvent, kind: Captured): boolean {
        if (this.isForbidden(event)) return false;
        const data: GuiEvent = this.document.eventMgr.getEventData(event);
        this.document[captures[kind]].notify(data);
        return !data.stopPropagation;
    }
}
