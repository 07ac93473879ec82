import { Listeners } from '../listeners';
import { nothing } from '../silent';
import { lifeEvent, watchContextLoss } from './life';

/** Listeners receive "onPause" or "onResume" when the visibility of the page changes. */
const listeners = new Listeners<[event: string]>(() => {
    if (typeof document === 'undefined') return;
    const notify = () => listeners.notify(...lifeEvent(document.hidden ? 'onPause' : 'onResume'));
    document.addEventListener('visibilitychange', notify);
    watchContextLoss(listeners);
});

export const exitApp = nothing;
export const triggerGC = nothing;
export const getPackageName = async () => '';
export const getFlavorName = async () => '';
export const getVersionName = async () => '';
export const getVersionCode = async () => 0;
export const { add: registerAppLifeListener, remove: unregisterAppLifeListener } = listeners;
