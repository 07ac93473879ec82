import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { notifyOnline, reportRequest, retry } from './retry';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Starts a retry loop that succeeds once `network.isOnline` is set. Returns the seconds at which it was attempted. */
function startRetries(network: { isOnline: boolean }, isWanted = () => true) {
    const start = Date.now();
    const attempts: number[] = [];
    const onFirstError = vi.fn();
    const attempt = async () => {
        attempts.push((Date.now() - start) / 1000);
        if (!network.isOnline) throw new Error('no line');
        return 'thing';
    };
    return { attempts, onFirstError, result: retry(attempt, isWanted, onFirstError) };
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

describe('whatever is fetched', () => {
    it('is asked for until it comes, less and less often, and its first failure is told', async () => {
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
        ['the host says so', notifyOnline],
        ['another request is answered', () => reportRequest(true)],
    ])('comes at once when the line is back: %s', async (_, reconnect) => {
        const network = { isOnline: false };
        const [first, second] = [startRetries(network), startRetries(network)];
        reportRequest(false);
        await pass(40);
        network.isOnline = true;
        reconnect();
        await pass(0);
        expect(await Promise.all([first.result, second.result])).toEqual(['thing', 'thing']);
    });

    it('is asked for again soon when the line came back during a try that hung', async () => {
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

    it('never floods a line that comes and goes', async () => {
        const { attempts } = startRetries({ isOnline: false });
        for (let i = 0; i < 100; i++) {
            reportRequest(false);
            reportRequest(true);
            await pass(0.1);
        }
        expect(attempts.length).toBeLessThanOrEqual(11);
    });

    it('is left alone when nobody wants it any more', async () => {
        let isWanted = true;
        const { attempts, result } = startRetries({ isOnline: false }, () => isWanted);
        const end = expect(result).rejects.toThrow('no line');
        await pass(5);
        isWanted = false;
        const before = attempts.length;
        await pass(60);
        await end;
        expect(attempts.length).toBe(before);
    });
});
