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
        disconnect() {}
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
    GateWay.reconnectNow();
    expect(attempts).toHaveBeenCalledTimes(given + 1);
    await vi.advanceTimersByTimeAsync(1500);
    expect(attempts).toHaveBeenCalledTimes(given + 2);
    vi.useRealTimers();
});

it('replaces an attempt that hangs, which makes no second connection later', async () => {
    vi.useFakeTimers();
    attempts.mockClear();
    const signs: ((auth: string) => void)[] = [];
    const getAuth = () => new Promise<string>((done) => void signs.push(done));
    ZUSYS.Env.set('sso', { getAuth, login_type: 1, user: 'somebody' });
    GateWay.reconnectNow();
    GateWay.reconnectNow();
    for (const sign of signs.reverse()) {
        sign('signature');
        await vi.advanceTimersByTimeAsync(0);
    }
    expect([signs.length, attempts.mock.calls.length]).toEqual([2, 1]);
    vi.useRealTimers();
});
