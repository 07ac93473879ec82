import { expect, it, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { GateWay } from './index';

const attempts = vi.fn();

vi.mock('zu_utils/net/mqtt_c', () => ({
    /** Finds no server. */
    Client: class {
        connected = false;
        constructor(...[, , , , { onFailure }]: [string, number, string, undefined, { onFailure(): void }]) {
            attempts();
            setTimeout(onFailure);
        }
        onConnectionLost() {}
    },
}));

it('tries again as soon as somebody asks for it, also after it has given up', async () => {
    vi.useFakeTimers();
    ZUSYS.Env.set('remoteBase', 'localhost');
    GateWay.connect();
    await vi.advanceTimersByTimeAsync(3 * 60 * 60 * 1000);
    const given = attempts.mock.calls.length;
    await vi.advanceTimersByTimeAsync(60 * 60 * 1000);
    expect(attempts).toHaveBeenCalledTimes(given);
    GateWay.knock();
    expect(attempts).toHaveBeenCalledTimes(given + 1);
    await vi.advanceTimersByTimeAsync(1500);
    expect(attempts).toHaveBeenCalledTimes(given + 2);
    vi.useRealTimers();
});
