/*
 * Tests remote calls with a fake connection that records what is sent and replies when a test
 * calls `answer`, and with a real in-memory database. `open` makes a new connection and client,
 * while `stored`, the database and the counter `MqttRpc.rid` live on, so a second `open` within a
 * test acts as a restart. The test of `updateCDB` uses the same database to check which rows from
 * the server may replace local ones.
 */
import { beforeEach, expect, it, test, vi } from 'vitest';
import { syncDb } from 'zu_common/server_base/datasync.topic';
import { init as initDatabases } from 'zu_common/util/db';
import { ZUSYS } from 'zu_sys/index';
import type { Client } from 'zu_utils/net/mqtt_c';
import { MqttRpc } from 'zu_utils/net/rpc';
import { Error as RpcError } from 'zu_utils/net/rpc_r.struct';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { record, Str, U32 } from 'zu_utils/serialization/record';
import { CallFailCode, create, RpcClient, type RpcOption } from './rpc';
import { init, updateCDB } from './version_db';

const Score = record('test/gate_way.Score', { primary: 'id', db: 'memory', dbMonitor: 'true' }, { id: U32, name: Str });
const TABLE = { ware: 'memory', tab: Score._$info.name };
const databases = initDatabases([{ name: 'memory' }]);
/**
 * Writes as the application would, outside of any row from the server, so it counts as a local
 * change.
 */
const write = (id: number, name: string) =>
    databases.write_sync((tr) => tr.modify_sync([{ ...TABLE, key: id, value: new Score({ id, name }) }]));
const nameOf = (id: number) => databases.read_sync((tr) => tr.query_sync([{ ...TABLE, key: id }]))[0].value?.name;

/** Simulates a host that can only store text. */
const stored = new Map<string, string>();
ZUSYS.Store.createStore = async () =>
    ({
        // A missing key reads as null.
        read: async (key: string) => JSON.parse(stored.get(key) ?? 'null'),
        has: async (key: string) => stored.has(key),
        // Goes through JSON, so a stored call must survive being turned into text and back.
        write: async (key: string, value: unknown) => void stored.set(key, JSON.stringify(value)),
    }) as unknown as Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;
/**
 * Each stored value is a list of calls; this joins the lists of all keys.
 */
const storedCalls = () => [...stored.values()].flatMap((text) => JSON.parse(text));

/**
 * `vi.mock` is moved above the imports, so the object that its factory uses has to be created just
 * as early. Tests replace `save` on this one object.
 */
const handlers = vi.hoisted(() => ({ save: (_arg: unknown): unknown => undefined }));
vi.mock('zu_common/scene/util/load_module', () => ({ loadModule: async () => handlers }));

/** A connection whose server replies when the test calls `answer`. */
class Connection {
    connected = true;
    sent: { id: number; name: string; arg: unknown }[] = [];
    private readonly lost: (() => void)[] = [];
    /**
     * Set when the client subscribes, so `answer` works only after that.
     */
    private reply!: (body: Uint8Array) => void;

    onConnectionLost = (listener: () => void) => void this.lost.push(listener);
    onMessageWithTopic = (_topic: string, listener: (body: Uint8Array) => void) => {
        this.reply = listener;
    };

    /**
     * A frame is a 32-bit id, one byte and then the argument. They must be read in this order,
     * even though the byte isn't used here.
     */
    publish(name: string, frame: Uint8Array) {
        if (!this.connected) throw new Error('no connection');
        const buffer = new BonBuffer(frame);
        const id = buffer.readU32();
        buffer.readU8();
        this.sent.push({ id, name, arg: buffer.read() });
    }

    answer(id: number, value: unknown) {
        const buffer = new BonBuffer();
        buffer.writeU32(id);
        // A reply has the same layout as a call. The id decides which call it belongs to.
        buffer.writeU8(0);
        this.reply(buffer.write(value).getBuffer());
    }

    cut() {
        // Comes before the listeners, so that they already find the connection closed.
        this.connected = false;
        for (const listener of this.lost) listener();
    }
}

let connection: Connection;
let failures: { code: CallFailCode; name: string }[];
const option = { isActive: true, userId: 'panda', dbMgr: databases, localWhiteRoster: new Set(['score.save']) };
const open = async (more: Partial<RpcOption> = {}): Promise<[ReturnType<typeof create>[0], RpcClient]> => {
    connection = new Connection();
    failures = [];
    // The database outlives the clients, so a listener under this name would otherwise carry over
    // from one client to the next.
    databases.cancelListener('__$db_operation_listener');
    const made = create(connection as unknown as Client, {
        ...option,
        callFail: ({ code, name }) => failures.push({ code, name }),
        ...more,
    });
    // Waits until the calls of an earlier run are loaded.
    await made[1].initStore();
    return made;
};

beforeEach(() => {
    stored.clear();
    handlers.save = () => 'here';
});

it('allows one pending call of a name, and the next one after a lost connection', async () => {
    const [rpc] = await open({ seriesWhiteRoster: new Set(['pay']) });
    const first = rpc('pay', 1);
    // Refused and never sent, because the first 'pay' has no answer yet.
    rpc('pay', 2);
    expect(failures).toEqual([{ code: CallFailCode.Waiting, name: 'pay' }]);
    connection.answer(connection.sent[0].id, 'paid');
    expect(await first).toBe('paid');
    rpc('pay', 3);
    // Fails the pending call 3. Call 4 then fails for lack of a connection, which makes two equal
    // failures.
    connection.cut();
    rpc('pay', 4);
    expect(failures.slice(1)).toEqual(Array(2).fill({ code: CallFailCode.DisConnect, name: 'pay' }));
    connection.connected = true;
    // The lost call no longer blocks the name, so this one is sent.
    rpc('pay', 5);
    expect(connection.sent.map(({ arg }) => arg)).toEqual([1, 3, 5]);
});

it('answers locally first, then requests the rows that a refused call has written', async () => {
    const [, client] = await open();
    handlers.save = (name) => {
        // The handler gets the argument of the call, here 'x'. It writes row 1 twice, to show how
        // repeated writes are handled.
        write(1, String(name));
        write(1, 'twice');
    };
    const answers: unknown[] = [];
    client.run('score.save', 'x', (value) => answers.push(value), 1000);
    // The first answer is the result of the local handler, which returns nothing. The server
    // hasn't replied yet.
    await vi.waitFor(() => expect(answers).toEqual([undefined]));
    // Written outside the call, so row 2 must not be requested after the refusal.
    write(2, 'somebody else');
    connection.answer(connection.sent[0].id, new RpcError({ code: 1, info: 'no' }));
    expect(answers[1]).toMatchObject({ code: 1 });
    // One request for each of the two writes, both for row 1, with the key as text.
    expect(connection.sent.slice(1)).toEqual(
        Array(2).fill({ id: expect.any(Number), name: syncDb, arg: expect.objectContaining({ ...TABLE, key: '1' }) }),
    );
    handlers.save = () => Promise.reject(new Error('full'));
    client.run('score.save', 'x', (value) => answers.push(value), 1000);
    // The error's message is included as JSON, hence the quotes around "full".
    await vi.waitFor(() => expect(answers[2]).toMatchObject({ code: 505, info: 'call local rpc fail, e:"full"' }));
});

it('stores calls during a lost connection and a restart, sends them in order, and mixes up no replies', async () => {
    const [rpc] = await open();
    // The first run counts from 9 and the second from 1, as after a restart. The ids of old and
    // new calls must still differ.
    MqttRpc.rid = 9;
    // Answered locally, but never by the server, so it has to be stored when the connection is
    // lost.
    await rpc('score.save', 'on its way');
    connection.cut();
    for (const arg of ['b', 'c']) expect(await rpc('score.save', arg)).toBe('here');

    MqttRpc.rid = 1;
    const [later, client] = await open();
    const waiting = later('ask', null);
    await client.sendDisConnectCall();
    // 'ask' was called first; the stored calls follow in their original order.
    expect(connection.sent.map(({ arg }) => arg)).toEqual([null, 'on its way', 'b', 'c']);
    expect(new Set(connection.sent.map(({ id }) => id)).size).toBe(4);
    // Resolves 'ask' alone, which would fail if a stored call had taken the same id.
    connection.answer(connection.sent[0].id, 'mine');
    expect(await waiting).toBe('mine');
    connection.sent = [];
    // Calls that are already on their way aren't sent twice.
    await client.sendDisConnectCall();
    expect(connection.sent).toEqual([]);
    connection.cut();
    // 'ask' has its answer, so only the three unanswered calls are stored again.
    expect(storedCalls()).toHaveLength(3);
    // Without a connection, the attempt must neither lose nor duplicate them.
    await client.sendDisConnectCall();
    expect(storedCalls()).toHaveLength(3);
});

it('stores a call that comes before those of the last run are loaded after them, with its own id', async () => {
    const [rpc] = await open();
    MqttRpc.rid = 1;
    connection.cut();
    await rpc('score.save', 'old');
    await vi.waitFor(() => expect(storedCalls()).toHaveLength(1));

    MqttRpc.rid = 1;
    // Not awaited on purpose: `open` has already replaced `connection`, but the stored calls may
    // not be loaded yet when 'new' is run.
    const opening = open();
    connection.connected = false;
    const client = new RpcClient(connection as unknown as Client, option);
    client.run('score.save', 'new', () => {}, 1000);
    await opening;
    // The old call keeps id 1, and the new one gets 2 although the counter was set back to 1.
    await vi.waitFor(() => expect(storedCalls().map(({ id }) => id)).toEqual([1, 2]));
});

test('a row from the server is written unless a local change is newer', () => {
    init(databases);
    // Pairs the result of `updateCDB` with the name in the table afterwards; the order of the two
    // elements matters.
    const push = (name: string, id = 7) => [updateCDB(new Score({ id, name })), nameOf(id)];
    expect([push('a'), push('a'), push('b')]).toEqual([
        [true, 'a'],
        [true, 'a'],
        [true, 'b'],
    ]);
    // After these local writes, 'old' is held back with undefined, the row that equals the local
    // one gives false, and 'new' is written again.
    write(7, 'mine');
    write(7, 'mine too');
    expect([push('old'), push('mine too'), push('new')]).toEqual([
        [undefined, 'mine too'],
        [false, 'mine too'],
        [true, 'new'],
    ]);
    // A text, null and an RPC error give true as well.
    expect([updateCDB('text'), updateCDB(null), updateCDB(new RpcError())]).toEqual([true, true, true]);
});

it('reports stored calls that can no longer be read, and keeps those of this run', async () => {
    const [, client] = await open();
    connection.cut();
    client.callWithLocal('score.save', 1, () => {}, 1000);
    await vi.waitFor(() => expect(storedCalls()).toHaveLength(1));
    // Cuts the text short, so that parsing it throws.
    for (const key of stored.keys()) stored.set(key, '[{');
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const [, next] = await open();
    // The client still opens, and reports the loss once.
    expect(report).toHaveBeenCalledOnce();
    connection.cut();
    next.callWithLocal('score.save', 2, () => {}, 1000);
    // `storedCalls` would throw on the broken text, so this also shows that it has been replaced.
    await vi.waitFor(() => expect(storedCalls()).toHaveLength(1));
    report.mockRestore();
});
