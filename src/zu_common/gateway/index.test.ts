import { expect, it, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { NET_STATUS } from './constant';
import { GateWay } from './index';
import { netEventBus } from './net_status';

const attempts = vi.fn();
/** While set, attempts to connect hang, and their callbacks are stored here. */
let hanging: { onSuccess(): void; onFailure(): void }[] | undefined;

vi.mock('zu_utils/net/mqtt_c', () => ({
    /** Fake MQTT client. Its attempts to connect fail, unless `hanging` is set. */
    Client: class {
        connected = false;
        constructor(...[, , , , outcome]: [string, number, string, undefined, NonNullable<typeof hanging>[0]]) {
            attempts();
            if (hanging) hanging.push(outcome);
            else setTimeout(outcome.onFailure);
        }
        onConnectionLost() {}
        onMessageWithTopic() {}
        publish() {}
        disconnect() {}
    },
}));

it('reconnects on request, even after the last automatic attempt', async () => {
    vi.useFakeTimers();
    ZUSYS.Env.set('remoteBase', 'localhost');
    GateWay.connect();
    await vi.advanceTimersByTimeAsync(3 * 60 * 60 * 1000);
    const attemptsMade = attempts.mock.calls.length;
    await vi.advanceTimersByTimeAsync(60 * 60 * 1000);
    expect(attempts).toHaveBeenCalledTimes(attemptsMade);
    GateWay.reconnectNow();
    expect(attempts).toHaveBeenCalledTimes(attemptsMade + 1);
    await vi.advanceTimersByTimeAsync(1500);
    expect(attempts).toHaveBeenCalledTimes(attemptsMade + 2);
    vi.useRealTimers();
});

it('replaces an attempt that hangs, which then makes no second connection', async () => {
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

it('reports no loss when an attempt that was replaced ends after the new one has connected', async () => {
    vi.useFakeTimers();
    ZUSYS.Env.set('sso', { getAuth: async () => 'signature', login_type: 1, user: 'somebody' });
    hanging = [];
    for (let i = 0; i < 2; i++) {
        GateWay.reconnectNow();
        await vi.advanceTimersByTimeAsync(0);
    }
    const lost = vi.fn();
    netEventBus.add(NET_STATUS.DISCONNECT, lost);
    hanging[1].onSuccess();
    hanging[0].onFailure();
    expect([hanging.length, lost.mock.calls.length]).toEqual([2, 0]);
    vi.useRealTimers();
});
