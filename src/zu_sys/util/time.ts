const clock = globalThis.performance;
const wallStart = Date.now();
const clockStart = clock?.now() ?? 0;

/** Milliseconds since the epoch, with a fraction. Doesn't jump when the device's clock is changed. */
export const now = (): number => (clock ? wallStart + clock.now() - clockStart : Date.now());
