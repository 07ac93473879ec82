const clock = globalThis.performance;
const wallStart = Date.now();
const clockStart = clock?.now() ?? 0;

/** Milliseconds since the epoch. Changes of the device's clock don't affect them if the host has `performance`. */
export const now = (): number => (clock ? wallStart + clock.now() - clockStart : Date.now());
