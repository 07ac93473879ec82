import type { WindowsHost, WindowsMouseEvent } from '../host/windows';
import { dispatchEvent } from '../native/base/event';
import { EventType } from '../native/base/screen_event';
import { firePointer, isGameCovered } from './pointer.canvas';
import { followTouchesOf } from './touch.canvas';

export { touchEventHandlerFactory } from './touch.canvas';

const host = globalThis as unknown as WindowsHost;

host.canvas ??= new host.Canvas();

/** Returns a mouse listener. There is only one mouse, so it is always the primary pointer. */
export const winEventHandlerFactory = (type: EventType) => (event: WindowsMouseEvent) => firePointer(type, event, true);

const onWheel = (event: WindowsMouseEvent) => {
    if (isGameCovered()) return;
    dispatchEvent(EventType.Wheel, event);
    // The zoom of the school is implemented in the `onwheel` handler of the page's body.
    (document.body.onwheel as ((event: unknown) => void) | null)?.(event);
};

const listen: Record<string, () => void> = {
    mobile: () => followTouchesOf(host),
    pc() {
        host.onMouseWheel(onWheel);
        host.onMouseUp(winEventHandlerFactory(EventType.PointerUp));
        host.onMouseMove(winEventHandlerFactory(EventType.PointerMove));
        host.onMouseDown(winEventHandlerFactory(EventType.PointerDown));
    },
};

if (!Object.hasOwn(listen, host.platform)) throw new Error('platform screen_event not support!!!!');
listen[host.platform]();
