/*
 * Runs the client against a real test server, from signing in to recovering from a lost
 * connection. `recordGuide` is answered on the client by a mocked handler, while `readGuide` needs
 * the server, so the two show which calls survive being offline. The steps build on each other and
 * share one server and one local database.
 */
import { readGuide, recordGuide } from 'app_a/cmd/server/record_guide.topic';
import { RoleGuideDb } from 'app_a/struct/sdb_role.struct';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { encodeKey } from 'zu_common/gateway/util';
import { openServer, type TestServer } from '../../server/server.fixture';
import { initBase, NetEnv } from './main';

const databases = initBase([{ name: 'memory' }, { name: 'logfile' }]).dbMgr;
const TABLE = { ware: 'logfile', tab: RoleGuideDb._$info.name };
/**
 * Reads the local copy of the table, not the server's. Gives undefined as long as no record has
 * arrived for this role.
 */
const keptStep = (rid: number) =>
    databases.read_sync((tr) => tr.query_sync([{ ...TABLE, key: rid }]))[0].value?.guideId;

// Vitest moves this call above the imports, so the mock is in place before `./main` loads.
vi.mock('zu_common/scene/util/load_module', () => ({
    loadModule: async () => ({ recordGuide: (step: number) => `${step} is noted` }),
}));

let server: TestServer;

beforeAll(async () => {
    server = await openServer();
});

afterAll(() => server.close());

it('signs in by a challenge, answers locally, and sends the calls made offline after reconnecting', async () => {
    const wait = { timeout: 20000, interval: 5 };
    const loginSuccess = vi.fn();
    const callFail = vi.fn();
    const { port, roles } = server;
    const account = server.newAccount();
    NetEnv.login({ ssoClient: account, host: '127.0.0.1', port, connectOptions: { useSSL: false }, loginSuccess });
    await vi.waitFor(() => expect(loginSuccess).toHaveBeenCalledTimes(1), wait);

    NetEnv.initGateway(databases, 'panda', { localWhiteRoster: new Set([recordGuide]), callFail });
    const rpc = NetEnv.rpc!;
    const { rid } = roles.change(account.uuid!, {});
    // Without this subscription the server's change to the record would not reach the local copy
    // that `keptStep` reads.
    NetEnv.mqttClient!.subscribe(`logfile.${RoleGuideDb._$info.name}.${encodeKey(rid)}`);
    expect(await rpc(recordGuide, 7)).toBe('7 is noted');
    await vi.waitFor(() => expect(keptStep(rid)).toBe(7), wait);
    expect(await rpc(readGuide, null)).toBe(7);

    server.dropConnections();
    await vi.waitFor(() => expect(NetEnv.mqttClient!.connected).toBe(false), wait);
    // The connection is down here, so these answers can come from the local handler alone.
    expect(await Promise.all([8, 9].map((step) => rpc(recordGuide, step)))).toEqual(['8 is noted', '9 is noted']);
    rpc(readGuide, null);
    // The failure is reported before `rpc` returns, so this needs no waiting.
    expect(callFail).toHaveBeenCalledExactlyOnceWith({ code: 0, message: '连接丢失', name: readGuide });
    // The server learns of step 9 only after the client has signed in again and sent the calls it
    // had kept.
    await vi.waitFor(() => expect(roles.of(account.uuid!).guideId).toBe(9), wait);
    expect(loginSuccess).toHaveBeenCalledTimes(2);
});
