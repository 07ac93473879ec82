/*
 * Tests repeated connecting and slow calls with fake timers and a mocked MQTT client. The mock
 * never gets a connection: it records the time of each attempt and then reports a failure. It does
 * answer calls, after the delay that the call's name states, so a test decides how slow each call
 * is.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NetEnv } from 'zu_common/main';
import { SsoClient } from 'zu_common/sso/sso_client';
import type { ConnectOptions } from 'zu_utils/net/mqtt_socket';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { AutoLoginMgr } from './autologin';

/**
 * Filled by the clients of all tests, so it must be emptied before counting anew.
 */
const attempts: number[] = [];
vi.mock('zu_utils/net/mqtt_c', () => ({
    Client: class {
        onConnectionLost() {}
        clientId = 'clientId-1';
        reply!: (body: Uint8Array) => void;
        onMessageWithTopic(_topic: string, listener: (body: Uint8Array) => void) {
            this.reply = listener;
        }
        /** Replies after a delay in milliseconds, which is the name of the call. */
        publish(name: string, frame: Uint8Array) {
            const answer = new BonBuffer().write('answer').getBuffer();
            setTimeout(() => this.reply(Uint8Array.from([...frame.subarray(0, 4), 0, ...answer])), Number(name));
        }
        /**
         * Connects at once, because `firstConnect` relies on the constructor for the first
         * attempt.
         */
        constructor(_host: string, _port: number, _id: string, _tap: undefined, options: ConnectOptions) {
            this.connect(options);
        }
        connect({ onFailure }: ConnectOptions) {
            attempts.push(Date.now());
            // Deferred, so that `firstConnect` has stored the client before the failure arrives.
            // `connect` does nothing without one.
            setTimeout(() => onFailure?.(new Error('no server')));
        }
    },
}));

beforeEach(() => {
    // This also replaces `Date`, so the recorded times follow the fake clock.
    vi.useFakeTimers();
});
afterEach(() => {
    vi.useRealTimers();
});

it('tries again with growing delays, also if the token cannot be renewed, and gives up in the end', async () => {
    const account = new SsoClient('localhost', 1, false);
    account.getAuth = () => Promise.reject(new Error('the login service is unavailable'));
    NetEnv.initAutoLogin(account, 'localhost', 1, 10);
    // The expected pauses add up to 511 seconds. Waiting 10,000 seconds shows that no further
    // attempt follows.
    await vi.advanceTimersByTimeAsync(10_000_000);
    // Rounding down hides the small delay between an attempt and its failure.
    const pauses = attempts.slice(1).map((time, i) => Math.floor((time - attempts[i]) / 1000));
    expect(pauses).toEqual([1, 2, 4, 8, 16, 32, 64, 128, 128, 128]);

    const manager = new AutoLoginMgr('localhost', 1, false, account);
    const failed = vi.fn();
    manager.firstConnect({}, vi.fn(), vi.fn(), failed);
    // With a challenge present, `connect` has to sign first, which fails here before it reaches
    // the client.
    manager.random = 'challenge';
    // Drops the attempt made by `firstConnect`. Its failure never arrives, as the clock isn't
    // advanced again.
    attempts.length = 0;
    await manager.connect();
    expect([failed.mock.calls.length, attempts.length]).toEqual([1, 0]);
});

it('notifies listeners when a call becomes slow and when it has ended', async () => {
    const manager = new AutoLoginMgr('localhost', 1, false, new SsoClient('localhost', 1, false));
    manager.firstConnect({}, vi.fn(), vi.fn(), vi.fn());
    const slowCounts: number[] = [];
    const gone = manager.stateChangeRegister(() => slowCounts.push(-1));
    const stays = manager.stateChangeRegister(({ slowReq }) => slowCounts.push(slowReq));
    manager.stateChangeUnregister(gone);
    // The second listener keeps index 1 although the first is gone.
    expect(stays).toBe(1);
    const callback = vi.fn();
    // Not awaited, so both calls wait at the same time. Only the first exceeds the limit of 20
    // seconds.
    for (const ms of ['25000', '19000']) manager.doClientRpc(ms, null, callback);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(slowCounts).toEqual([1]);
    // At 25 seconds the slow call gets its reply, and the count returns to 0.
    await vi.advanceTimersByTimeAsync(5000);
    expect([slowCounts, callback.mock.calls]).toEqual([
        [1, 0],
        [['answer'], ['answer']],
    ]);
});
