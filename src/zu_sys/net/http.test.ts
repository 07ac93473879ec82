import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import * as HTTP from './http';

type Answer = Partial<{ status: number; response: unknown; responseText: string; location: string }> | 'dead';

/** Responses by URL. Requests to other URLs get no response. */
const answers = new Map<string, Answer>();
const requested: string[] = [];
let last: FakeRequest;

class FakeRequest {
    status = 0;
    statusText = '';
    response: unknown;
    responseText = '';
    upload = {};
    onload?: (event: object) => void;
    onerror?: (event: object) => void;
    onabort?: () => void;
    onprogress?: (event: object) => void;
    private url = '';
    private answer?: Answer;

    open(_method: string, url: string) {
        last = this;
        this.url = url;
        requested.push(url);
    }

    setRequestHeader() {}

    send() {
        this.answer = answers.get(this.url);
        if (!this.answer) return;
        queueMicrotask(() => {
            if (this.answer === 'dead') return this.onerror?.({});
            Object.assign(this, { status: 200 }, this.answer);
            this.onload?.({});
        });
    }

    getResponseHeader() {
        return (this.answer as { location: string }).location;
    }

    abort() {
        this.onabort?.();
    }
}

beforeEach(() => {
    vi.stubGlobal('XMLHttpRequest', FakeRequest);
    answers.clear();
    requested.length = 0;
});

afterEach(() => vi.useRealTimers());

const failure = (request: Promise<unknown>) => request.catch(({ type, reason }) => [type, reason]);

describe('requests', () => {
    it('add parameters to the URL and decode responses by type', async () => {
        answers.set('/a?x=1&y=%26', { responseText: '{"b":2}' });
        answers.set('/a?q=0&x=1', { responseText: 'text' });
        expect(await HTTP.get('/a', null, { x: 1, y: '&' }, HTTP.RESP_TYPE_JSON)).toEqual({ b: 2 });
        expect(await HTTP.get('/a?q=0', null, { x: 1 })).toBe('text');
    });

    it.each([
        [{ status: 302, location: '/there' }, HTTP.ERR_LOCATION, '/there'],
        [{ status: 404, statusText: 'gone' }, HTTP.ERR_NORMAL, 'error status: 404 gone, /a'],
        [{ responseText: '{' }, HTTP.ERR_JSON, 'error json: {, /a'],
        ['dead' as const, HTTP.ERR_NORMAL, 'error status: 0 , /a'],
    ])('fail with a reason: %o', async (answer, type, reason) => {
        answers.set('/a', answer);
        expect(await failure(HTTP.get('/a', null, null, HTTP.RESP_TYPE_JSON))).toEqual([type, reason]);
    });

    it('time out only without progress', async () => {
        vi.useFakeTimers();
        const ended = vi.fn();
        const request = failure(HTTP.get('/slow', null, null, HTTP.RESP_TYPE_BIN, 1000)).then(ended);
        for (let i = 0; i < 5; i++) {
            await vi.advanceTimersByTimeAsync(900);
            last.onprogress?.({ total: 10, loaded: i });
        }
        expect(ended).not.toBeCalled();
        const abort = vi.spyOn(last, 'abort');
        await vi.advanceTimersByTimeAsync(1000);
        await request;
        expect(ended).toBeCalledWith([HTTP.ERR_TIMEOUT, 'timeout, /slow']);
        expect(abort).toBeCalledTimes(1);
    });
});

describe('a download', () => {
    it('tries the first server twice, then the others', async () => {
        for (const server of ['A', 'B']) answers.set(`${server}/f`, 'dead');
        answers.set('C/f', { response: 'bytes' });
        expect(await new HTTP.HttpDownload(['A', 'B', 'C'], '/f').start()).toBe('bytes');
        expect(requested).toEqual(['A/f', 'A/f', 'B/f', 'C/f']);
        answers.set('C/f', 'dead');
        expect(await failure(new HTTP.HttpDownload(['C'], '/f').start())).toEqual([
            HTTP.ERR_NORMAL,
            'error status: 0 , C/f',
        ]);
    });
});
