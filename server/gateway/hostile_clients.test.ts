import { readdirSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { readGuide } from 'app_a/cmd/server/record_guide.topic';
import { login } from 'app_a/login/server/login.topic';
import { LoginData } from 'app_a/struct/login.struct';
import { RoleGuideDb } from 'app_a/struct/sdb_role.struct';
import fc from 'fast-check';
import { connectAsync, type MqttClient } from 'mqtt';
import { generate, type Packet } from 'mqtt-packet';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { encodeKey } from 'zu_common/gateway/util';
import type { SsoClient } from 'zu_common/sso/sso_client';
import { getAuthState } from 'zu_pt/base_rpc/rpc_base.topic';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { hasOtherAddresses } from '../addresses.fixture';
import { PlayerService } from '../players';
import { openServer, type TestServer } from '../server.fixture';
import { Web } from '../web';

let server: TestServer;
const clients: MqttClient[] = [];

beforeEach(async () => {
    server = await openServer();
});

afterEach(async () => {
    for (const client of clients.splice(0)) client.end(true);
    await server.close();
});

const connect = async (password: string, clientId = `stranger-${Math.random()}`) => {
    const client = await connectAsync(`ws://127.0.0.1:${server.port}/mqtt`, {
        ...{ protocolId: 'MQIsdp', protocolVersion: 3, reconnectPeriod: 0 },
        ...{ clientId, username: 'anybody', password },
    });
    client.on('error', () => {});
    clients.push(client);
    return client;
};

const call = (client: MqttClient, name: string, value: unknown = null) => {
    const buffer = new BonBuffer();
    buffer.writeU8(0);
    buffer.writeU32(1);
    buffer.writeU8(0);
    buffer.write(value);
    client.publish(name, Buffer.from(buffer.getBuffer()));
};

const request = (client: MqttClient, name: string, value: unknown = null) =>
    new Promise<unknown>((answer, fail) => {
        client.once('message', (_topic, payload) => answer(new BonBuffer(new Uint8Array(payload), 6).read()));
        const onClose = () => fail(new Error('the connection was closed'));
        client.once('close', onClose).once('message', () => client.off('close', onClose));
        call(client, name, value);
    });

const isSignedIn = async (password: string) =>
    ((await request(await connect(password), getAuthState)) as { auth_state: boolean }).auth_state;

const rowOf = ({ uuid }: SsoClient) => `logfile.${RoleGuideDb._$info.name}.${encodeKey(server.roles.of(uuid!).rid)}`;

const signed = async (account: SsoClient) => JSON.stringify(await account.getAuth('school'));

test('a malformed password or call does not stop the server', async () => {
    const account = server.newAccount();
    const auth = await account.getAuth('school');
    const fields = [...Object.keys(auth), ...Object.keys(auth.token).map((name) => `token.${name}`)];
    const field = fc.constantFrom(...fields);
    const spoil = fc.tuple(field, fc.jsonValue()).map(([name, value]) => {
        const copy = structuredClone(auth) as unknown as Record<string, Record<string, unknown>>;
        if (name.startsWith('token.')) copy.token[name.slice('token.'.length)] = value;
        else copy[name] = value as Record<string, unknown>;
        return JSON.stringify(copy);
    });
    const text = fc.oneof(spoil, fc.json(), fc.string());
    await fc.assert(
        fc.asyncProperty(text, async (password) => {
            expect(await isSignedIn(password)).toBe(false);
        }),
        { numRuns: 150, examples: [[JSON.stringify({ ...auth, token: { ...auth.token, sign: {} } })]] },
    );
    const player = await connect(await signed(account));
    await fc.assert(
        fc.asyncProperty(text, async (record) => {
            expect(await request(player, login, new LoginData({ auth: record, firstLogin: false }))).toBe(0);
        }),
        { numRuns: 100 },
    );
    expect(await isSignedIn(await signed(account))).toBe(true);
});

test('a signed record cannot sign in twice: not after a restart, and not if it was sent in a call', async () => {
    const account = server.newAccount();
    const password = await signed(account);
    const player = await connect(password);
    // Records of one account differ only by the millisecond in which they were signed.
    await new Promise((done) => setTimeout(done, 2));
    const record = await signed(account);
    expect(await request(player, login, new LoginData({ auth: record, firstLogin: true }))).toBeGreaterThan(0);
    const { folder } = server;
    await server.close();
    server = await openServer({ folder });
    expect([await isSignedIn(password), await isSignedIn(record), await isSignedIn(await signed(account))]).toEqual([
        false,
        false,
        true,
    ]);
});

test('a disk error fails one sign-in; a deleted folder is created again', async () => {
    const account = server.newAccount();
    const used = join(server.folder, 'used');
    rmSync(used, { recursive: true, force: true });
    writeFileSync(used, 'in the way');
    const report = vi.spyOn(console, 'error').mockReturnValue();
    for (let times = 0; times < 2; times++)
        await expect(signed(account).then((password) => connect(password))).rejects.toThrow('Server unavailable');
    expect(report).toHaveBeenCalledOnce();
    report.mockRestore();
    rmSync(server.folder, { recursive: true });
    const player = await connect(await signed(account));
    expect(await request(player, readGuide)).toBe(0);
});

test('a token expires', async () => {
    await server.close();
    const week = 7 * 24 * 3600 * 1000;
    server = await openServer({ now: () => Date.now() - week - 1000 });
    const account = server.newAccount();
    // Prevents the client from renewing its token.
    account.updateAuth = async () => true;
    await server.close();
    server = await openServer({ folder: server.folder });
    expect(await isSignedIn(await signed(account))).toBe(false);
});

test("a player cannot subscribe to others' rows, or close their connection by using its client id", async () => {
    const account = server.newAccount();
    const player = await connect(await signed(account), 'panda');
    expect(await request(player, readGuide)).toBe(0);
    const thief = server.newAccount();
    const other = await connect(await signed(thief), 'panda');
    await connect('nothing', 'panda');
    expect(await request(other, readGuide)).toBe(0);
    expect([await request(player, readGuide), player.connected]).toEqual([0, true]);

    const refused = 128;
    const follow = async (topic: string) => {
        const [grant] = await other.subscribeAsync(topic).catch(() => [{ qos: refused }]);
        return grant.qos !== refused;
    };
    expect([await follow(rowOf(thief)), await follow(rowOf(account)), await follow('#')]).toEqual([true, false, false]);
});

test('one player cannot take all places', async () => {
    await server.close();
    server = await openServer({ capacity: 9 });
    const greedy = server.newAccount();
    const own: MqttClient[] = [];
    for (let i = 0; i < 12; i++) {
        own.push(await connect(await signed(greedy)));
        expect(await request(own[i], readGuide)).toBe(0);
    }
    expect(await isSignedIn(await signed(server.newAccount()))).toBe(true);
    await expect.poll(() => own.map(({ connected }) => connected)).toEqual(own.map((_, i) => i >= 4));
});

test('a connection that does not read is closed when too much data is pending, and delays no other', async () => {
    const account = server.newAccount();
    const follower = await connect(await signed(account));
    expect(await request(follower, readGuide)).toBe(0);
    await follower.subscribeAsync(rowOf(account));
    server.stopReading();
    const player = await connect(await signed(account));
    const row = new RoleGuideDb({ rid: server.roles.of(account.uuid!).rid, guideId: 1 });
    for (let round = 0; round < 50 && follower.connected; round++) {
        for (let i = 0; i < 1000; i++) server.gateway.push(account.uuid!, row);
        expect(await request(player, readGuide)).toBe(0);
    }
    expect(follower.connected).toBe(false);
});

test('a connection that sends more packets than any game is closed before they are handled', async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/mqtt`, 'mqttv3.1');
    await new Promise((done) => socket.on('open', done));
    let received = 0;
    socket.on('message', (bytes: Buffer) => {
        received += bytes.length;
    });
    const pings = (count: number) => socket.send(Buffer.concat(Array(count).fill(generate({ cmd: 'pingreq' }))));
    socket.send(generate({ cmd: 'connect', protocolId: 'MQIsdp', protocolVersion: 3, clientId: 'a', keepalive: 0 }));
    await expect.poll(() => received).toBe(4);
    pings(200);
    await expect.poll(() => received).toBe(404);
    pings(30_000);
    await new Promise((done) => socket.on('close', done));
    expect(received).toBe(404);
});

test('a packet with thousands of topics reads the role only once', async () => {
    const account = server.newAccount();
    const player = await connect(await signed(account));
    expect(await request(player, readGuide)).toBe(0);
    const others = Array.from({ length: 1000 }, (_, i) => `${rowOf(account)}${i}`);
    const read = vi.spyOn(server.roles, 'find');
    const refusal = await player.subscribeAsync([...others, rowOf(account)]).catch((error) => error);
    expect(refusal.packet.granted).toEqual([...others.map(() => 128), 0]);
    expect(read).toHaveBeenCalledOnce();
});

test('the oldest connections without a sign-in are closed when there are too many', async () => {
    const first = await connect('nothing');
    const others = await Promise.all(Array.from({ length: 300 }, () => connect('nothing')));
    await expect.poll(() => first.connected).toBe(false);
    expect(others.filter(({ connected }) => connected).length).toBeGreaterThan(200);
    expect(await isSignedIn(await signed(server.newAccount()))).toBe(true);
});

test('records with a future time take no disk space, and cannot sign in when that time has come', async () => {
    const account = server.newAccount();
    const player = await connect(await signed(account));
    const later = Date.now() + 3_600_000;
    const notes = () => readdirSync(join(server.folder, 'used')).length;
    const before = notes();
    const record = JSON.stringify(await account.getAuth('school', later));
    for (const auth of [record, JSON.stringify(await account.getAuth('school', later + 1))])
        expect(await request(player, login, new LoginData({ auth, firstLogin: false }))).toBeGreaterThan(0);
    expect(notes()).toBe(before);
    const { folder } = server;
    await server.close();
    server = await openServer({ folder, now: () => later });
    expect([
        await isSignedIn(record),
        await isSignedIn(JSON.stringify(await account.getAuth('school', later + 2))),
    ]).toEqual([false, true]);
});

test('a packet that announces too great a length closes the connection at once', async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/mqtt`, 'mqttv3.1');
    const closed = new Promise((done) => socket.on('close', done));
    socket.on('error', () => {});
    await new Promise((done) => socket.on('open', done));
    // Header of a CONNECT packet of 128 MiB, and the first bytes of its content.
    socket.send(Buffer.from([0x10, 0x80, 0x80]));
    socket.send(Buffer.from([0x80, 0x40, 0, 6]));
    await closed;
});

test('the server stores no packets whose delivery is never completed', async () => {
    setFlagsFromString('--expose-gc');
    const collect: () => void = runInNewContext('gc');
    const held = () => {
        collect();
        return process.memoryUsage().arrayBuffers;
    };
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/mqtt`, 'mqttv3.1');
    await new Promise((done) => socket.on('open', done));
    const send = (packet: Packet) => socket.send(generate(packet));
    const received = (count: number) =>
        new Promise<void>((done) => {
            socket.on('message', () => --count || done());
        });
    const welcome = received(1);
    send({ cmd: 'connect', protocolId: 'MQIsdp', protocolVersion: 3, clientId: 'a', clean: false, keepalive: 0 });
    await welcome;
    const before = held();
    const [count, size] = [200, 60_000];
    const taken = received(count);
    const payload = Buffer.alloc(size);
    for (let messageId = 1; messageId <= count; messageId++)
        send({ cmd: 'publish', topic: 'anything', payload, messageId, qos: 2, dup: false, retain: false });
    await taken;
    await expect.poll(held).toBeLessThan(before + (count * size) / 4);
    socket.terminate();
});

test('other websites in the browser cannot connect to a server on this machine', async () => {
    const web = new Web(['https://School.example/game/index.html', 'app://school/']);
    const players = new PlayerService(server.folder);
    await players.start(web);
    const address = await web.listen('127.0.0.1', 0);
    const open = (origin?: string) =>
        new Promise((answer) => {
            const socket = new WebSocket(`${address.replace('http', 'ws')}/mqtt`, { origin });
            socket.on('open', () => answer(true)).on('error', () => answer(false));
        });
    const others = ['https://example.com', 'https://school.example.com', 'null'];
    expect(await Promise.all(others.map(open))).toEqual([false, false, false]);
    const own = [address, 'https://school.example', 'app://school', undefined];
    expect(await Promise.all(own.map(open))).toEqual([true, true, true, true]);
    await players.stop();
    await web.close();
});

test('new accounts and quick sign-ins are limited per address, while all players can sign in', async ({ skip }) => {
    skip(!hasOtherAddresses);
    const web = new Web();
    const players = new PlayerService(server.folder);
    await players.start(web);
    const address = await web.listen('127.0.0.1', 0);
    const answered: string[] = [];
    const request = (request: string, localAddress = '127.0.0.2') =>
        new Promise((done) => {
            const query = 'login_type=1&user=panda&salt=x&hash_count=10&pk=04&sign=0123456789abcdef';
            get(`${address}/api/sso/${request}?${query}`, { localAddress }, (response) => {
                response.resume();
                answered.push(`${request} ${localAddress}`);
                done(response.statusCode);
            });
        });
    for (let i = 0; i < 300; i++) expect([await request('register'), await request('login')]).toEqual([200, 200]);
    const statuses = [request('register'), request('random'), request('register', '127.0.0.3')];
    expect(await Promise.all(statuses)).toEqual([429, 200, 200]);
    const delayed = request('login');
    for (let i = 0; i < 5; i++) expect(await request('login', '127.0.0.3')).toBe(200);
    expect(await delayed).toBe(200);
    expect(answered.at(-1)).toBe('login 127.0.0.2');
    // Behind a reverse proxy, players share the address of a client that sends many sign-ins.
    const flood = Array.from({ length: 300 }, () => request('login'));
    await expect.poll(() => answered.length).toBeGreaterThan(800);
    expect(await request('random')).toBe(200);
    expect(new Set(await Promise.all(flood))).toEqual(new Set([200, 429]));
    await players.stop();
    await web.close();
});
