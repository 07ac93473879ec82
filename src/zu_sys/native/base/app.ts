import { Listeners } from '../listeners';
import { nothing } from '../silent';

/** A hidden page is an app in the background: "onPause", and "onResume" when it is back. */
const listeners = new Listeners<[event: string]>(() => {
    if (typeof document === 'undefined') return;
    document.addEventListener('visibilitychange', () => listeners.tell(document.hidden ? 'onPause' : 'onResume'));
});

export const exitApp = nothing;
export const triggerGC = nothing;
export const getPackageName = async () => '';
export const getFlavorName = async () => '';
export const getVersionName = async () => '';
export const getVersionCode = async () => 0;
export const { add: registerAppLifeListener, remove: unregisterAppLifeListener } = listeners;
