import { uuid } from 'app_a/util/tool';

/** Events that a page receives when it wakes up, or when another window takes the lock. */
const WAKE_EVENTS = ['storage', 'visibilitychange', 'pageshow'];

/**
 * Takes the lock on a save from the other windows of this browser, since two schools would overwrite each other's save.
 * Calls `onLost` when another window takes it. Sleeping pages check the lock when they wake up.
 */
export function takeWindowLock(name: string, onLost: () => void) {
    if (typeof document === 'undefined') return;
    const own = uuid();
    try {
        localStorage.setItem(name, own);
    } catch {
        // Hosts without `localStorage` run one game at a time, and a browser that blocks it doesn't save either.
        return;
    }
    const checkLock = () => {
        const owner = localStorage.getItem(name);
        // There is no owner if the player has cleared the browser's data.
        if (!owner || owner === own) return;
        for (const event of WAKE_EVENTS) removeEventListener(event, checkLock, true);
        document.documentElement?.classList.add('taken');
        onLost();
    };
    for (const event of WAKE_EVENTS) addEventListener(event, checkLock, true);
}
