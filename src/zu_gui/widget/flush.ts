import { reportFailure } from 'zu_utils/util/failure';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { type AnyFunction, call, objCall } from 'zu_utils/util/util';
import type { Widget } from './widget';

const MODULE = 'zu_gui/widget/painter';

type Move = [widget: Widget, arg: unknown];

let commands: (() => void)[] = [];
let attaches: Move[] = [];
let detaches: Move[] = [];
let isPending = false;

/** Requests a flush, which runs everything that paints have queued, before the next frame is drawn. */
export function requestFlush() {
    if (isPending) return;
    isPending = true;
    getGlobal().setBefore(flushPaint);
}

function queue(command: () => void) {
    commands.push(command);
    requestFlush();
}

/** Calls the function in the next flush. An array is passed as separate arguments. */
export const paintCmd = (func: AnyFunction, args?: unknown) => queue(() => call(func, args));

/** In the next flush, calls the method if the value is an array; otherwise sets the property. */
export function paintCmd3(target: object, name: string, value: unknown) {
    queue(() => {
        if (Array.isArray(value)) objCall(target, name, value);
        else (target as Record<string, unknown>)[name] = value;
    });
}

/** Queues the call of `attach` or `detach` for the next flush, without requesting one. */
export const paintAttach = (widget: Widget, arg?: unknown) => attaches.push([widget, arg]);
export const paintDetach = (widget: Widget, arg?: unknown) => detaches.push([widget, arg]);

function guard(action: () => void) {
    try {
        action();
    } catch (error) {
        reportFailure(MODULE, error);
    }
}

function attach(widget: Widget, arg: unknown) {
    if (widget.inDomTree || !widget.tree) return;
    widget.inDomTree = true;
    guard(() => widget.attach(arg));
    for (const child of widget.children) attach(child, arg);
}

function detach(widget: Widget) {
    if (!widget.inDomTree) return;
    widget.inDomTree = false;
    for (const child of widget.children) detach(child);
    guard(() => widget.detach());
}

/** Runs everything that is queued. Whatever is queued meanwhile waits for the next flush. */
export function flushPaint() {
    const [leaving, calls, coming] = [detaches, commands, attaches];
    detaches = [];
    commands = [];
    attaches = [];
    isPending = false;
    for (const [widget] of leaving) detach(widget);
    for (const command of calls) guard(command);
    for (const [widget, arg] of coming) attach(widget, arg);
}
