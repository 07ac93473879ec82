/**
 * Tells the other windows of this browser that a save is open here now, and hears of it when one of them opens it later.
 * Two schools that write over each other would lose both.
 */
export function takeFromOtherWindows(name: string, onLost: () => void) {
    if (typeof document === 'undefined' || typeof BroadcastChannel === 'undefined') return;
    const channel = new BroadcastChannel(name);
    channel.onmessage = () => {
        channel.close();
        onLost();
    };
    channel.postMessage('open');
}
