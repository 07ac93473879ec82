import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { notifyOnline, reportRequest, retry } from './retry';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Starts a retry loop that succeeds once `line.isThere` is set. Returns the seconds at which it was attempted. */
function want(line: { isThere: boolean }, isWanted = () => true) {
    const start = Date.now();
    const asked: number[] = [];
    const failed = vi.fn();
    const ask = async () => {
        asked.push((Date.now() - start) / 1000);
        if (!line.isThere) throw new Error('no line');
        return 'thing';
    };
    return { asked, failed, thing: retry(ask, isWanted, failed) };
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

describe('whatever is fetched', () => {
    it('is asked for until it comes, less and less often, and its first failure is told', async () => {
        const line = { isThere: false };
        const { asked, failed, thing } = want(line);
        await pass(95);
        const pauses = asked.slice(1).map((second, i) => second - asked[i]);
        expect(pauses).toEqual([...pauses].sort((a, b) => a - b));
        expect(pauses[0]).toBe(1);
        for (const pause of pauses.slice(-2)) expect(pause >= 15 && pause <= 30).toBe(true);
        expect(failed).toHaveBeenCalledTimes(1);
        line.isThere = true;
        await pass(30);
        expect(await thing).toBe('thing');
    });

    it.each([
        ['the host says so', notifyOnline],
        ['another request is answered', () => reportRequest(true)],
    ])('comes at once when the line is back: %s', async (_, comeBack) => {
        const line = { isThere: false };
        const [first, second] = [want(line), want(line)];
        reportRequest(false);
        await pass(40);
        line.isThere = true;
        comeBack();
        await pass(0);
        expect(await Promise.all([first.thing, second.thing])).toEqual(['thing', 'thing']);
    });

    it('is asked for again soon when the line came back during a try that hung', async () => {
        const answers: ((isThere: boolean) => void)[] = [];
        const ask = () => new Promise((done, fail) => answers.push((isThere) => (isThere ? done('thing') : fail())));
        const thing = retry(ask, () => true);
        for (let tries = 0; tries < 5; tries++) {
            answers.at(-1)!(false);
            await pass(30);
        }
        notifyOnline();
        answers.at(-1)!(false);
        await pass(1);
        answers.at(-1)!(true);
        expect(await thing).toBe('thing');
    });

    it('never floods a line that comes and goes', async () => {
        const { asked } = want({ isThere: false });
        for (let i = 0; i < 100; i++) {
            reportRequest(false);
            reportRequest(true);
            await pass(0.1);
        }
        expect(asked.length).toBeLessThanOrEqual(11);
    });

    it('is left alone when nobody wants it any more', async () => {
        let isWanted = true;
        const { asked, thing } = want({ isThere: false }, () => isWanted);
        const end = expect(thing).rejects.toThrow('no line');
        await pass(5);
        isWanted = false;
        const before = asked.length;
        await pass(60);
        await end;
        expect(asked.length).toBe(before);
    });
});
