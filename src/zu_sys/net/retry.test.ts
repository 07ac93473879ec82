import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { notifyOnline, reportRequest, retry } from './retry';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Starts a retry loop that succeeds once `network.isOnline` is set. `attempts` lists the time of each attempt in
 * seconds.
 */
function startRetries(network: { isOnline: boolean }, isWanted = () => true) {
    const start = Date.now();
    const attempts: number[] = [];
    const onFirstError = vi.fn();
    const attempt = async () => {
        attempts.push((Date.now() - start) / 1000);
        if (!network.isOnline) throw new Error('offline');
        return 'thing';
    };
    return { attempts, onFirstError, result: retry(attempt, isWanted, onFirstError) };
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

describe('a retry loop', () => {
    it('repeats the attempt with growing delays, and reports the first error', async () => {
        const network = { isOnline: false };
        const { attempts, onFirstError, result } = startRetries(network);
        await pass(95);
        const pauses = attempts.slice(1).map((second, i) => second - attempts[i]);
        expect(pauses).toEqual([...pauses].sort((a, b) => a - b));
        expect(pauses[0]).toBe(1);
        for (const pause of pauses.slice(-2)) expect(pause >= 15 && pause <= 30).toBe(true);
        expect(onFirstError).toHaveBeenCalledTimes(1);
        network.isOnline = true;
        await pass(30);
        expect(await result).toBe('thing');
    });

    it.each([
        ['an event of the host', notifyOnline],
        ['a successful request', () => reportRequest(true)],
    ])('retries at once when the device is online again: %s', async (_, reconnect) => {
        const network = { isOnline: false };
        const [first, second] = [startRetries(network), startRetries(network)];
        reportRequest(false);
        await pass(40);
        network.isOnline = true;
        reconnect();
        await pass(0);
        expect(await Promise.all([first.result, second.result])).toEqual(['thing', 'thing']);
    });

    it('retries soon if the device came back online during a hanging attempt', async () => {
        const answers: ((isOnline: boolean) => void)[] = [];
        const attempt = () =>
            new Promise((done, fail) => answers.push((isOnline) => (isOnline ? done('thing') : fail())));
        const result = retry(attempt, () => true);
        for (let tries = 0; tries < 5; tries++) {
            answers.at(-1)!(false);
            await pass(30);
        }
        notifyOnline();
        answers.at(-1)!(false);
        await pass(1);
        answers.at(-1)!(true);
        expect(await result).toBe('thing');
    });

    it('limits the number of attempts on an unstable connection', async () => {
        const { attempts } = startRetries({ isOnline: false });
        for (let i = 0; i < 100; i++) {
            reportRequest(false);
            reportRequest(true);
            await pass(0.1);
        }
        expect(attempts.length).toBeLessThanOrEqual(11);
    });

    it('ends when the result is no longer wanted', async () => {
        let isWanted = true;
        const { attempts, result } = startRetries({ isOnline: false }, () => isWanted);
        const end = expect(result).rejects.toThrow('offline');
        await pass(5);
        isWanted = false;
        const before = attempts.length;
        await pass(60);
        await end;
        expect(attempts.length).toBe(before);
    });
});
