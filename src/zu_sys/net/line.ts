/** Milliseconds between two tries; the last pause stays. */
const PAUSES = [1000, 2000, 4000, 8000, 15000, 20000];
/** Nothing is asked for more often, however the line comes and goes. */
const SHORTEST = PAUSES[0];

const waiting = new Set<() => void>();
/** How often the line has come back. */
let returns = 0;
let isLost = false;

/** Whatever waits for the line asks now. A host that hears of it by itself says so here. */
export function lineIsBack() {
    isLost = false;
    returns++;
    for (const go of [...waiting]) go();
}

/** Every request tells whether it was answered: in a lift the host believes in a line on which nothing moves. */
export function noteAnswer(isAnswered: boolean) {
    if (isAnswered && isLost) lineIsBack();
    isLost = !isAnswered;
}

const sleep = (time: number) => new Promise<void>((done) => setTimeout(done, time));

async function pause(time: number, returnsBefore: number) {
    await sleep(SHORTEST);
    if (returns !== returnsBefore || time <= SHORTEST) return;
    await new Promise<void>((done) => {
        const go = () => {
            clearTimeout(timer);
            waiting.delete(go);
            done();
        };
        const timer = setTimeout(go, time - SHORTEST);
        waiting.add(go);
    });
}

/**
 * The road for all that is fetched: asks until the thing has come, and at once when the line is back. It gives up, with the
 * last reason, only when nobody wants the thing any more.
 *
 * @param ask one try, which must end by itself
 * @param failed hears of the first failure, so that nobody's way hangs on the thing
 */
export async function keepAsking<T>(
    ask: () => Promise<T>,
    isWanted: () => boolean,
    failed?: (reason: unknown) => void,
): Promise<T> {
    let hasFailed = false;
    for (let tries = 0; ; tries++) {
        const returnsBefore = returns;
        try {
            return await ask();
        } catch (reason) {
            if (!hasFailed) failed?.(reason);
            hasFailed = true;
            if (isWanted()) await pause(PAUSES[Math.min(tries, PAUSES.length - 1)], returnsBefore);
            if (!isWanted()) throw reason;
            // A line that has just come back may need a moment more.
            if (returns !== returnsBefore) tries = -1;
        }
    }
}

// Not every host has such an event.
(globalThis as { addEventListener?: (event: string, listener: () => void) => void }).addEventListener?.(
    'online',
    lineIsBack,
);
