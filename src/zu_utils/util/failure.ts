/**
 * Reports an error that was caught so that other work can continue: logs it, and passes it to the host's `reportError`.
 */
export function reportFailure(where: string, error: unknown) {
    console.error(`${where} failed:`, error);
    (globalThis as { reportError?: (error: unknown) => void }).reportError?.(error);
}
