import { uuid } from 'app_a/util/tool';

/** What wakes a page comes before all that it does then. */
const WAKE_EVENTS = ['storage', 'visibilitychange', 'pageshow'];

/**
 * Takes a save from the other windows of this browser, and hears of it when one of them takes it later. Two schools that
 * write over each other would lose both. Pages that the player goes back to have slept, and look when they wake.
 */
export function takeWindowLock(name: string, onLost: () => void) {
    if (typeof document === 'undefined') return;
    const own = uuid();
    try {
        localStorage.setItem(name, own);
    } catch {
        // A host without it runs one game at a time, and a browser that refuses it keeps no school either.
        return;
    }
    const look = () => {
        const owner = localStorage.getItem(name);
        // Nobody has it once the player has cleared the browser's data.
        if (!owner || owner === own) return;
        for (const moment of WAKE_EVENTS) removeEventListener(moment, look, true);
        document.documentElement?.classList.add('taken');
        onLost();
    };
    for (const moment of WAKE_EVENTS) addEventListener(moment, look, true);
}
