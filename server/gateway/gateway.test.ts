import * as adCalls from 'app_a/cmd/server/ad_db.topic';
import * as guideCalls from 'app_a/cmd/server/record_guide.topic';
import * as loginCalls from 'app_a/login/server/login.topic';
import type { RoleInfo } from 'app_a/struct/login.struct';
import { afterEach, expect, it, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import type { SsoClient } from 'zu_common/sso/sso_client';
import { getRandom } from 'zu_pt/base_rpc/rpc_base.topic';
import { ZUSYS } from 'zu_sys/index';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { provide } from 'zu_utils/util/reach.fixture';
import { openServer, type TestServer } from '../server.fixture';

let server: TestServer;

const start = async (options: Parameters<typeof openServer>[0] = {}) => {
    server = await openServer(options);
    ZUSYS.Env.set('remoteBase', '127.0.0.1');
    ZUSYS.Env.set('remotePort', server.port);
    ZUSYS.Env.set('name', 'school');
};

const WAIT = { timeout: 20000, interval: 5 };
const games: { disconnect(): void }[] = [];

/** Loads a new client, as opening the page does. */
const openGame = async (account?: SsoClient) => {
    vi.resetModules();
    const { ZUSYS: own } = await import('zu_sys/index');
    for (const key of ['remoteBase', 'remotePort', 'name']) own.Env.set(key, ZUSYS.Env.get(key));
    own.Env.set('sso', account);
    const { GateWay } = await import('zu_common/gateway/index');
    const { netEventBus } = await import('zu_common/gateway/net_status');
    const { LoginData } = await import('app_a/struct/login.struct');
    const { AdResult, RoleAdDb, RoleGuideDb } = await import('app_a/struct/sdb_role.struct');
    const received: string[] = [];
    for (const status of Object.values(NET_STATUS)) netEventBus.add(status, () => void received.push(status));
    games.push(GateWay);

    const until = (status: string) => vi.waitFor(() => expect(received).toContain(status), WAIT);
    const signIn = async (): Promise<number> => {
        GateWay.connect();
        await until(NET_STATUS.AUTH);
        const auth = JSON.stringify(await account!.getAuth('school'));
        return (await GateWay.request(loginCalls.login, new LoginData({ auth, firstLogin: true }))) as number;
    };
    return { GateWay, received, until, signIn, AdResult, RoleAdDb, RoleGuideDb };
};

afterEach(async () => {
    for (const game of games.splice(0)) game.disconnect();
    await server.close();
});

it('signs a player in, stores their role, and pushes each change once, also after a reconnect', async () => {
    await start();
    const { GateWay, received, signIn, until, AdResult, RoleAdDb, RoleGuideDb } = await openGame(server.newAccount());
    const rid = await signIn();
    expect(rid).toBeGreaterThan(0);
    expect(received).toEqual([NET_STATUS.GOOD, NET_STATUS.AUTH]);

    const info = (await GateWay.request(loginCalls.getRoleInfo, rid)) as RoleInfo;
    expect(info.role).toMatchObject({ rid, password: '' });

    GateWay.setDefaultPrimaryKey(rid);
    const rows: unknown[] = [];
    GateWay.sub({ subStruct: RoleGuideDb, subFn: (row) => rows.push(row) });
    GateWay.sub({ subStruct: RoleAdDb, subFn: (row) => rows.push(row) });
    const others = vi.fn();
    for (let times = 0; times < 2; times++) GateWay.sub({ subStruct: RoleGuideDb, subFn: others });
    await GateWay.request(guideCalls.recordGuide, 7);
    await vi.waitFor(() => expect(rows).toEqual([expect.objectContaining({ rid, guideId: 7 })]), WAIT);
    expect(others).toHaveBeenCalledOnce();

    received.length = 0;
    rows.length = 0;
    server.dropConnections();
    await until(NET_STATUS.AUTH);
    expect(received).toEqual([NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
    await GateWay.request(adCalls.recordWatchAdData, new AdResult({ adType: 'offline', state: true }));
    await vi.waitFor(() => expect(rows).toHaveLength(1), WAIT);
    expect(await GateWay.request(guideCalls.readGuide)).toBe(7);
    expect(rows).toHaveLength(1);
});

it('stores no password of the role on the device', async () => {
    await start();
    const account = server.newAccount();
    const { GateWay, until } = await openGame(account);
    const { RoleDb } = await import('app_a/struct/sdb_role.struct');
    const { enter } = await import('app_a/util/setup/session');
    const request = GateWay.request;
    GateWay.request = async (...call: Parameters<typeof request>) => {
        const answer = await request(...call);
        if (call[0] === loginCalls.getRoleInfo) Object.assign((answer as RoleInfo).role, { password: 'secret' });
        return answer as never;
    };
    GateWay.connect();
    await until(NET_STATUS.AUTH);
    await enter({ auth: await account.getAuth('school'), isNew: true });
    const stored = () => GateWay.getData(RoleDb)!;
    expect(stored()).toMatchObject({ account: account.uuid, password: '' });
    const { rid } = stored();
    await request(guideCalls.readGuide);
    server.gateway.push(account.uuid!, new RoleDb({ account: 'renamed', password: 'secret', rid }));
    await vi.waitFor(() => expect(stored()).toMatchObject({ account: 'renamed', password: '' }), WAIT);
});

/** Opens a signed-in client that has a local copy of one row of its role. */
const openMirror = async () => {
    await start();
    const account = server.newAccount();
    const game = await openGame(account);
    const { GateWay, signIn, RoleGuideDb } = game;
    const rid = await signIn();
    GateWay.setDefaultPrimaryKey(rid);
    const key = GateWay.getEncodePrimaryKey();
    const table = { ware: 'logfile', tab: RoleGuideDb._$info.name, key };
    const rowOf = (guideId: number) => new RoleGuideDb({ rid, guideId });
    const received: (number | undefined)[] = [];
    GateWay.sub({ subStruct: RoleGuideDb, subFn: (row: { guideId: number } | null) => received.push(row?.guideId) });
    GateWay.initProxy(rid, 1, [{ ...table, value: rowOf(1) }]);
    await GateWay.request(guideCalls.readGuide);
    return {
        ...game,
        received,
        change: (step: number) =>
            GateWay.env!.dbMgr.write_sync((tr) => tr.modify_sync([{ ...table, value: rowOf(step) }])),
        /** Pushes a row, and waits until the client has handled it. */
        push: async (step: number) => {
            server.gateway.push(account.uuid!, rowOf(step));
            await GateWay.request(guideCalls.readGuide);
        },
    };
};

it('skips the push that confirms a local change, and takes over what differs on the server', async () => {
    const { GateWay, received, change, push, RoleGuideDb } = await openMirror();
    const { find, register, unregister } = await import('zu_common/store/store');
    const followed: number[] = [];
    const follow = ({ guideId }: { guideId: number }) => void followed.push(guideId);
    register(RoleGuideDb, follow);
    change(2);
    change(3);
    await push(2);
    await push(3);
    expect([received, find(RoleGuideDb)]).toEqual([[2, 3], expect.objectContaining({ guideId: 3 })]);
    change(4);
    await push(9);
    unregister(RoleGuideDb, follow);
    await push(10);
    expect([received.slice(2), followed]).toEqual([
        [4, 9, 10],
        [2, 3, 4, 9],
    ]);
    expect(GateWay.getData(RoleGuideDb)).toMatchObject({ guideId: 10 });
});

it('replies to a call locally if it can, and sends it to the server afterwards', async () => {
    const { GateWay } = await openMirror();
    const { recordGuide } = guideCalls;
    const [module] = recordGuide.split('.');
    _$zu.define(`${module}.event`, ['require', 'exports', 'module'], (_require, exports) => {
        exports.recordGuide = (step: number) => `${step} is noted`;
    });
    expect([GateWay.checkRpcProxy(recordGuide), GateWay.doLocalRpc('a.b.c', 1)]).toEqual([false, undefined]);
    GateWay.setProxyList([recordGuide]);
    expect(await GateWay.request(recordGuide, 7)).toBe('7 is noted');
    await vi.waitFor(async () => expect(await GateWay.request(guideCalls.readGuide)).toBe(7), WAIT);
});

it('shows the text of an error code, and does not repeat a refused call', async () => {
    await start();
    const { GateWay, signIn } = await openGame(server.newAccount());
    const { setErrorMsg } = await import('zu_common/gateway/mqtt_mgr/client_result');
    const { initLocalStore, get, write } = await import('zu_common/store/local_store');
    const { ZUSYS: own } = await import('zu_sys/index');
    const stored = new Map<string, unknown>();
    own.Store.createStore = async () =>
        ({
            read: async (key: string) => stored.get(key),
            write: async (...entry: [string, unknown]) => stored.set(...entry),
        }) as never;
    await initLocalStore('localStore', 'game');
    const popNew = vi.fn();
    provide('zu_gui/main', { popNew });
    await signIn();
    // Treats the `value` of each reply as an error code.
    setErrorMsg({ get: () => '金币不足' } as unknown as Map<unknown, string>);
    await expect(GateWay.request(getRandom)).rejects.toMatchObject({ value: expect.any(String) });
    expect(popNew).toHaveBeenCalledWith('zu_common-ui-tips-tips', { text: '金币不足' });
    expect(await GateWay.request(guideCalls.recordGuide, 7)).toBe(7);

    const req = new BonBuffer().write(9).getBuffer();
    const calls = [getRandom, guideCalls.recordGuide].map((name) => ({ name, req, head: 0, tail: req.length }));
    await write('offline_rpc_list', calls);
    await GateWay.doOffLineRpc();
    expect([await get('offline_rpc_list'), await GateWay.request(guideCalls.readGuide)]).toEqual([[], 9]);
    await write('offline_rpc_list', calls);
    // Stored calls need the server's reply, even if a local handler could answer them.
    GateWay.initProxy(1, 1, []);
    GateWay.setProxyList([guideCalls.recordGuide]);
    GateWay.disconnect();
    await GateWay.doOffLineRpc();
    expect(await get('offline_rpc_list')).toHaveLength(2);
});

it('stays closed if it is closed while the sign-in is being signed', async () => {
    await start();
    const { GateWay, received } = await openGame(server.newAccount());
    const attempt = GateWay.connect();
    GateWay.disconnect();
    await attempt;
    expect([GateWay.mqtt!.getClient(), received]).toEqual([undefined, []]);
});

it('returns null to game calls without a valid sign-in', async () => {
    await start();
    const anonymous = await openGame();
    anonymous.GateWay.connect();
    await anonymous.until(NET_STATUS.GOOD);
    expect(await anonymous.GateWay.request(guideCalls.readGuide)).toBeNull();

    const forger = server.newAccount();
    forger.serSign = forger.serSign!.replace(/^./, (digit) => (digit === '0' ? '1' : '0'));
    const forged = await openGame(forger);
    forged.GateWay.connect();
    await forged.until(NET_STATUS.DO_RELOGIN);
    expect(await forged.GateWay.request(guideCalls.readGuide)).toBeNull();
    expect(forged.received).not.toContain(NET_STATUS.AUTH);
});

it('accepts a signed record once, so that a copy of it cannot sign in', async () => {
    await start();
    const account = server.newAccount();
    const record = await account.getAuth('school');
    account.getAuth = () => Promise.resolve(record);
    const owner = await openGame(account);
    owner.GateWay.connect();
    await owner.until(NET_STATUS.AUTH);
    const thief = await openGame(account);
    thief.GateWay.connect();
    await thief.until(NET_STATUS.GOOD);
    expect(await thief.GateWay.request(guideCalls.readGuide)).toBeNull();
});

it('queues a player until a place is free', async () => {
    await start({ capacity: 1 });
    const first = await openGame(server.newAccount());
    await first.signIn();
    const second = await openGame(server.newAccount());
    second.GateWay.connect();
    await second.until(NET_STATUS.LINE_QUEUE);
    first.GateWay.disconnect();
    await second.until(NET_STATUS.AUTH);
    const { GOOD, LINE_ING, LINE_QUEUE, LINE_OVER, AUTH } = NET_STATUS;
    expect(second.received).toEqual([GOOD, LINE_ING, LINE_QUEUE, LINE_OVER, AUTH]);
});

it('signs a device with a wrong clock in', async () => {
    await start({ now: () => Date.now() + 3_600_000 });
    const { GateWay, received, until } = await openGame(server.newAccount());
    GateWay.connect();
    await until(NET_STATUS.AUTH);
    expect(received).toEqual([NET_STATUS.GOOD, NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
});

it('reports an unknown account to a device with a wrong clock', async () => {
    await start({ now: () => Date.now() + 3_600_000 });
    const account = server.newAccount();
    account.serSign = 'of another server';
    const { GateWay, received, until } = await openGame(account);
    GateWay.connect();
    await until(NET_STATUS.DO_RELOGIN);
    expect(received).toEqual([NET_STATUS.GOOD, NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.DO_RELOGIN]);
});

it('retries if the first sign-in cannot be signed', async () => {
    await start();
    const account = server.newAccount();
    const { getAuth } = account;
    account.getAuth = () => {
        account.getAuth = getAuth;
        return Promise.reject(new Error('the login service is away'));
    };
    const { GateWay, received, until } = await openGame(account);
    GateWay.connect();
    await until(NET_STATUS.AUTH);
    expect(received).toEqual([NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
});

it('reconnects when a connection no longer answers', async () => {
    await start();
    const { GateWay, received, until } = await openGame(server.newAccount());
    GateWay.connect();
    GateWay.once('onSuccessObservable', () => server.stopReading());
    await until(NET_STATUS.AUTH);
    expect(received).toEqual([NET_STATUS.GOOD, NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
});

it('replies to a call only once its change is on disk', async () => {
    await start();
    const { GateWay, signIn } = await openGame(server.newAccount());
    await signIn();
    const written = vi.spyOn(server.roles, 'saved').mockReturnValue(new Promise(() => {}));
    await expect(GateWay.request(guideCalls.recordGuide, 7, 300)).rejects.toThrow();
    expect(written).toHaveBeenCalledOnce();
});
