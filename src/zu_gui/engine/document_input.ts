import { ListenerList } from 'zu_utils/util/event';
import type { Document } from './document';
import { DocumentView } from './document_view';
import { EventManager } from './event';
import { EventTypes, type GuiEvent, type RawEvent } from './event_base';
import { EventLimiter } from './event_limiter';

/** The way in for pointers, past those who listen to the whole document. */
export class DocumentInput extends DocumentView {
    readonly eventMgr = new EventManager(this as unknown as Document);
    readonly eventLimit = new EventLimiter(this as unknown as Document);

    upCaps = new ListenerList<GuiEvent>();
    downCaps = new ListenerList<GuiEvent>();
    moveCaps = new ListenerList<GuiEvent>();
    clickCaps = new ListenerList<GuiEvent>();
    longTapCaps = new ListenerList<GuiEvent>();
    dbclickCaps = new ListenerList<GuiEvent>();
    blurCaps = new ListenerList<GuiEvent>();
    focusCaps = new ListenerList<GuiEvent>();
    wheelCaps = new ListenerList<GuiEvent>();

    downFire = (event: RawEvent) => {
        if (this.admit(event, this.downCaps)) this.eventMgr.downFire(event);
    };

    upFire = (event: RawEvent) => {
        if (this.admit(event, this.upCaps)) this.eventMgr.upFire(event);
        else this.eventMgr.endPress(event);
    };

    moveFire = (event: RawEvent) => {
        if (this.admit(event, this.moveCaps)) this.eventMgr.moveFire(event);
    };

    cancelFire = (event: RawEvent) => {
        this.eventMgr.cancelFire(event);
    };

    wheelFire = (event: RawEvent) => {
        if (!this.eventLimit.checkForbid(event.clientX, event.clientY)) this.eventMgr.wheelFire(event);
    };

    private admit(event: RawEvent, listeners: ListenerList<GuiEvent>): boolean {
        if (this.eventLimit.checkForbid(event.clientX, event.clientY)) return false;
        const data = this.eventMgr.getEventData(event);
        listeners.notify(data);
        return !data.stopPropagation;
    }

    private get captures(): Record<string, ListenerList<GuiEvent>> {
        return {
            [EventTypes.up]: this.upCaps,
            [EventTypes.down]: this.downCaps,
            [EventTypes.move]: this.moveCaps,
            [EventTypes.click]: this.clickCaps,
            [EventTypes.longTap]: this.longTapCaps,
            [EventTypes.dbclick]: this.dbclickCaps,
            [EventTypes.blur]: this.blurCaps,
            [EventTypes.focus]: this.focusCaps,
            [EventTypes.wheel]: this.wheelCaps,
        };
    }

    addCapEventListener(kind: string, listener: (event: GuiEvent) => void) {
        this.captures[kind]?.add(listener);
    }

    removeCapEventListener(kind: string, listener: (event: GuiEvent) => void) {
        this.captures[kind]?.remove(listener);
    }
}
