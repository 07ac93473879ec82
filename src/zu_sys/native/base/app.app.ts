import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';
import { nothing } from '../silent';
import { lifeEvent, watchContextLoss } from './life';

const { App } = Native;

export const exitApp = () => void oneWayMethod(App, 'exitApp')();
export const triggerGC = nothing;
export const getPackageName = methodWithReply(App, 'getPackageName', String);
export const getFlavorName = methodWithReply(App, 'getFlavorName', String);
export const getVersionName = methodWithReply(App, 'getVersionName', String);
export const getVersionCode = methodWithReply(App, 'getVersionCode', Number);

let hasSentEvent = false;
/** Listeners receive "onPause", "onResume" and "onDestroy". */
const life = listenersTo(App, 'registerAppLifeListener', [], (event) => {
    hasSentEvent = true;
    return lifeEvent(event as string);
});
watchContextLoss(life);
// An app can load the page before it shows it, and sends no event when it does. Later, its own events are enough: a
// page can also become visible while the app is paused.
globalThis.document?.addEventListener('visibilitychange', () => {
    if (!document.hidden && !hasSentEvent) life.notify(...lifeEvent('onResume'));
});

export const { add: registerAppLifeListener, remove: unregisterAppLifeListener } = life;
