/**
 * Tells of an error that was caught so that others could go on: the console and whoever listens to the host's errors
 * hear of it.
 */
export function reportFailure(where: string, error: unknown) {
    console.error(`${where} failed:`, error);
    (globalThis as { reportError?: (error: unknown) => void }).reportError?.(error);
}
