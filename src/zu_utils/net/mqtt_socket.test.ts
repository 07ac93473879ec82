/*
 * Runs the MQTT classes against a server that is opened once before the tests and closed after
 * them, so the tests share its state. Each test makes its own client, with its own client id, and
 * waits for callbacks or polls with `WAIT`, because the results arrive asynchronously.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { netEventBus, traceHandle } from 'zu_common/gateway/net_status';
import { openServer, type TestServer } from '../../../server/server.fixture';
import { Client } from './mqtt_c';
import { MqttSocket } from './mqtt_socket';

let server: TestServer;
beforeAll(async () => {
    server = await openServer();
});
afterAll(() => server.close());

const options = { timeout: 10, mqttVersion: 3, reconnect: true, cleanSession: true, useSSL: false };
const WAIT = { timeout: 20000, interval: 5 };

/**
 * Resolves for both outcomes and never rejects, so a failed attempt is a value that the caller has
 * to compare.
 */
const connect = (socket: MqttSocket) =>
    new Promise<string>((done) => {
        socket.connect({
            ...{ ...options, keepAliveInterval: 300 },
            onSuccess: () => done('stands'),
            onFailure: () => done('failed'),
        });
    });

test('reports a failed first attempt, even with automatic reconnects', async () => {
    expect(await connect(new MqttSocket('127.0.0.1', 9, 'nobody'))).toBe('failed');
});

test('queues messages while there is no connection, up to the buffer size', async () => {
    const socket = new MqttSocket('127.0.0.1', server.port, 'early');
    const publish = () => socket.publish('a', new Uint8Array(1), 0, false);
    expect(publish).toThrow('not connected');
    // The limit of 2 makes the third message the first one to be refused.
    Object.assign(socket, { disconnectedPublishing: true, disconnectedBufferSize: 2 });
    publish();
    publish();
    expect(publish).toThrow('too many messages');
    // The spy has to be in place before connecting, since the `connect` handler sends the queue at
    // once.
    const sent = vi.spyOn(server.gateway['broker'], 'authorizePublish');
    await connect(socket);
    await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(2), WAIT);
    socket.disconnect();
});

test('traces the state of the connection', async () => {
    const states: string[] = [];
    for (const [name, status] of Object.entries(NET_STATUS)) netEventBus.add(status, () => void states.push(name));
    const socket = new MqttSocket('127.0.0.1', server.port, 'followed');
    socket.trace = traceHandle;
    const reconnects: boolean[] = [];
    socket.onConnectionLost = ({ reconnect }) => reconnects.push(reconnect);
    await connect(socket);
    server.dropConnections();
    // The retry comes only after a pause of 1000 ms, which the timeout has to outlast.
    await vi.waitFor(() => expect(states).toEqual(['PING', 'DISCONNECT', 'RECONNECTING', 'PING']), WAIT);
    // Emptied in place, because the event handlers hold this same array.
    states.length = 0;
    socket.disconnect();
    await vi.waitFor(() => expect(states).toEqual(['OFFLINE', 'DISCONNECT']), WAIT);
    // The dropped connection is going to be retried; the one closed by `disconnect` is not.
    expect(reconnects).toEqual([true, false]);
});

test('reports the result of subscribing and unsubscribing', async () => {
    const client = new Client('127.0.0.1', server.port, 'follower', undefined, { ...options, keepAliveInterval: 300 });
    const request = (how: 'subscribe' | 'unsubscribe') =>
        new Promise((done) => client[how]('$r', { onSuccess: () => done('done'), onFailure: () => done('refused') }));
    await new Promise<void>((done) => client.onConnected(() => done()));
    // Clients without an account may not subscribe, but they may unsubscribe.
    expect([await request('subscribe'), await request('unsubscribe')]).toEqual(['refused', 'done']);
    client.disconnect();
});
