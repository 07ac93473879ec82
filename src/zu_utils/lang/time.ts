const clock = globalThis.performance;
const startDate = Date.now();
const startReading = clock?.now();

/** Milliseconds since 1970. Never runs back, also when the device's date is changed. */
export const now: () => number = clock ? () => startDate + (clock.now() - startReading) : Date.now;
