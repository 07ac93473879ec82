import type { Document } from 'zu_gui/engine/document';
import type { RawEvent } from 'zu_gui/engine/event_base';
import { ZUSYS } from 'zu_sys/index';

type Listener = (event: RawEvent) => void;
export type HostEvent = { clientX: number; clientY: number; preventDefault?: () => void } & Record<string, unknown>;

const attributes = [
    ...['type', 'pointerId', 'button', 'pointerType', 'target', 'srcElement', 'isPrimary', 'timeStamp'],
    ...['movementX', 'mozMovementX', 'webkitMovementX', 'msMovementX'],
    ...['movementY', 'mozMovementY', 'webkitMovementY', 'msMovementY'],
    ...['keyCode', 'ctrlKey', 'deltaX', 'deltaY', 'deltaMode', 'sourceEvent', 'gamepad'],
    ...['alpha', 'beta', 'gamma', 'pageX', 'pageY'],
];

/** Converts the host's pointer and wheel events to those of a document. */
export class FormatEvent {
    downListener: Listener[] = [];
    upListener: Listener[] = [];
    moveListener: Listener[] = [];
    wheelListener: Listener[] = [];
    cancelListener: Listener[] = [];
    attrList = attributes;
    funcList = ['preventDefault'];
    canvas?: HTMLCanvasElement;

    constructor(public _vdocument?: Document) {}

    /** Starts to listen to the host's events. */
    format(canvas: HTMLCanvasElement) {
        this.canvas = canvas;
        const pass =
            (listeners: Listener[], preventsDefault = true) =>
            (event: HostEvent) => {
                try {
                    const converted = this.formatTransEvent_(event);
                    for (const listener of listeners) listener(converted);
                } catch (error) {
                    console.error(error);
                }
                if (preventsDefault) event.preventDefault?.();
            };
        ZUSYS.event.addListener('pointermove', pass(this.moveListener));
        ZUSYS.event.addListener('pointerdown', pass(this.downListener));
        ZUSYS.event.addListener('pointerup', pass(this.upListener));
        ZUSYS.event.addListener('pointercancel', pass(this.cancelListener));
        ZUSYS.event.addListener('wheel', pass(this.wheelListener, false));
        if (!ZUSYS.Env.get('debug')) canvas.addEventListener?.('contextmenu', (event) => event.preventDefault());
    }

    private add(listeners: Listener[], listener: Listener) {
        if (!listeners.includes(listener)) listeners.push(listener);
    }

    addDownListener(listener: Listener) {
        this.add(this.downListener, listener);
    }

    addUpListener(listener: Listener) {
        this.add(this.upListener, listener);
    }

    addMoveListener(listener: Listener) {
        this.add(this.moveListener, listener);
    }

    addWheelListener(listener: Listener) {
        this.add(this.wheelListener, listener);
    }

    addCancelListener(listener: Listener) {
        this.add(this.cancelListener, listener);
    }

    formatTransEvent_(event: HostEvent): RawEvent {
        const [clientX, clientY] = this._vdocument!.fromScreenPoint(event.clientX, event.clientY);
        const converted = { clientX, clientY } as RawEvent;
        this.recordEventAttr(event, converted);
        return converted;
    }

    recordEventAttr(event: HostEvent, record: Record<string, unknown>) {
        for (const name of this.attrList) record[name] = event[name];
        for (const name of this.funcList) record[name] = () => (event[name] as (() => void) | undefined)?.();
        record.sourceEvent = event;
    }
}
