import { nothing } from '../silent';

type LifeListener = (event: string) => void;

const listeners = new Set<LifeListener>();

export const exitApp = nothing;
export const triggerGC = nothing;
export const getPackageName = async () => '';
export const getFlavorName = async () => '';
export const getVersionName = async () => '';
export const getVersionCode = async () => 0;

const tell = (event: string) => {
    for (const listener of listeners) listener(event);
};

/** A hidden page is an app in the background: "onPause", and "onResume" when it is back. */
const watchPage = () => {
    document.addEventListener('visibilitychange', () => tell(document.hidden ? 'onPause' : 'onResume'));
};

export const registerAppLifeListener = (listener: LifeListener) => {
    if (!listeners.size && typeof document !== 'undefined') watchPage();
    listeners.add(listener);
};

export const unregisterAppLifeListener = (listener: LifeListener) => {
    listeners.delete(listener);
};
