/** Delays between attempts; the last one repeats. */
const RETRY_DELAYS_MS = [1000, 2000, 4000, 8000, 15000, 20000];
/** Minimum delay before every retry, even while the device keeps switching between online and offline. */
const MIN_RETRY_DELAY_MS = RETRY_DELAYS_MS[0];

/** Functions that end the delays of waiting retries early. */
const waiting = new Set<() => void>();
/** Number of calls of `notifyOnline`. */
let reconnects = 0;
let isOffline = false;

/**
 * Ends the delays of all retries, except for the minimum delay: the device is online again, or the player has tapped
 * "try again".
 */
export function notifyOnline() {
    isOffline = false;
    reconnects++;
    for (const resume of [...waiting]) resume();
}

/**
 * Reports whether a request got a response. The first response after a failure counts as a reconnect: a phone in a lift
 * gets no `online` event, since it never goes offline.
 */
export function reportRequest(isAnswered: boolean) {
    if (isAnswered && isOffline) notifyOnline();
    isOffline = !isAnswered;
}

const sleep = (time: number) => new Promise<void>((done) => setTimeout(done, time));

async function pause(time: number, reconnectsBefore: number) {
    await sleep(MIN_RETRY_DELAY_MS);
    if (reconnects !== reconnectsBefore || time <= MIN_RETRY_DELAY_MS) return;
    await new Promise<void>((done) => {
        const resume = () => {
            clearTimeout(timer);
            waiting.delete(resume);
            done();
        };
        const timer = setTimeout(resume, time - MIN_RETRY_DELAY_MS);
        waiting.add(resume);
    });
}

/**
 * Repeats `attempt` until it succeeds, after growing delays that end early when the device is online again. Rejects
 * with the last error once `isWanted` returns false.
 *
 * @param attempt must have a timeout of its own
 * @param onFirstError called once, so that the caller can show an error or continue without the result
 */
export async function retry<T>(
    attempt: () => Promise<T>,
    isWanted: () => boolean,
    onFirstError?: (reason: unknown) => void,
): Promise<T> {
    let hasFailed = false;
    for (let attempts = 0; ; attempts++) {
        const reconnectsBefore = reconnects;
        try {
            return await attempt();
        } catch (reason) {
            if (!hasFailed) onFirstError?.(reason);
            hasFailed = true;
            if (isWanted())
                await pause(RETRY_DELAYS_MS[Math.min(attempts, RETRY_DELAYS_MS.length - 1)], reconnectsBefore);
            if (!isWanted()) throw reason;
            // Requests can still fail right after a reconnect: start again with the shortest delay.
            if (reconnects !== reconnectsBefore) attempts = -1;
        }
    }
}

// Node.js has no global `addEventListener`.
(globalThis as { addEventListener?: (event: string, listener: () => void) => void }).addEventListener?.(
    'online',
    notifyOnline,
);
