import * as adCalls from 'app_a/cmd/server/ad_db.topic';
import * as guideCalls from 'app_a/cmd/server/record_guide.topic';
import * as loginCalls from 'app_a/login/server/login.topic';
import type { RoleInfo } from 'app_a/struct/login.struct';
import { afterEach, expect, it, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import type { SsoClient } from 'zu_common/sso/sso_client';
import { ZUSYS } from 'zu_sys/index';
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

/** The game's side, fresh as after a start of the page. */
const openGame = async (account?: SsoClient) => {
    vi.resetModules();
    const { ZUSYS: own } = await import('zu_sys/index');
    for (const key of ['remoteBase', 'remotePort', 'name']) own.Env.set(key, ZUSYS.Env.get(key));
    own.Env.set('sso', account);
    const { GateWay } = await import('zu_common/gateway/index');
    const { netEventBus } = await import('zu_common/gateway/net_status');
    const { LoginData } = await import('app_a/struct/login.struct');
    const { AdResult, RoleAdDb, RoleGuideDb } = await import('app_a/struct/sdb_role.struct');
    const heard: string[] = [];
    for (const status of Object.values(NET_STATUS)) netEventBus.add(status, () => void heard.push(status));
    games.push(GateWay);

    const until = (status: string) => vi.waitFor(() => expect(heard).toContain(status), WAIT);
    const signIn = async (): Promise<number> => {
        GateWay.connect();
        await until(NET_STATUS.AUTH);
        const auth = JSON.stringify(await account!.getAuth('school'));
        return (await GateWay.request(loginCalls.login, new LoginData({ auth, firstLogin: true }))) as number;
    };
    return { GateWay, heard, until, signIn, AdResult, RoleAdDb, RoleGuideDb };
};

afterEach(async () => {
    for (const game of games.splice(0)) game.disconnect();
    await server.close();
});

it('lets a player in, keeps their role, and tells them of each change once, also after the line was cut', async () => {
    await start();
    const { GateWay, heard, signIn, until, AdResult, RoleAdDb, RoleGuideDb } = await openGame(server.newAccount());
    const rid = await signIn();
    expect(rid).toBeGreaterThan(0);
    expect(heard).toEqual([NET_STATUS.GOOD, NET_STATUS.AUTH]);

    const info = (await GateWay.request(loginCalls.getRoleInfo, rid)) as RoleInfo;
    expect(info.role).toMatchObject({ rid, password: '' });

    GateWay.setDefaultPrimaryKey(rid);
    const rows: unknown[] = [];
    GateWay.sub({ subStruct: RoleGuideDb, subFn: (row) => rows.push(row) });
    GateWay.sub({ subStruct: RoleAdDb, subFn: (row) => rows.push(row) });
    await GateWay.request(guideCalls.recordGuide, 7);
    await vi.waitFor(() => expect(rows).toEqual([expect.objectContaining({ rid, guideId: 7 })]), WAIT);

    heard.length = 0;
    rows.length = 0;
    server.cutAllLines();
    await until(NET_STATUS.AUTH);
    expect(heard).toEqual([NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
    await GateWay.request(adCalls.recordWatchAdData, new AdResult({ adType: 'offline', state: true }));
    await vi.waitFor(() => expect(rows).toHaveLength(1), WAIT);
    expect(await GateWay.request(guideCalls.readGuide)).toBe(7);
    expect(rows).toHaveLength(1);
});

it('leaves no password of the role on the device', async () => {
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
    const kept = () => GateWay.getData(RoleDb)!;
    expect(kept()).toMatchObject({ account: account.uuid, password: '' });
    const { rid } = kept();
    await request(guideCalls.readGuide);
    server.gateway.push(account.uuid!, new RoleDb({ account: 'renamed', password: 'secret', rid }));
    await vi.waitFor(() => expect(kept()).toMatchObject({ account: 'renamed', password: '' }), WAIT);
});

it('gives nothing to who proves nothing', async () => {
    await start();
    const stranger = await openGame();
    stranger.GateWay.connect();
    await stranger.until(NET_STATUS.GOOD);
    expect(await stranger.GateWay.request(guideCalls.readGuide)).toBeNull();

    const forger = server.newAccount();
    forger.serSign = forger.serSign!.replace(/^./, (digit) => (digit === '0' ? '1' : '0'));
    const forged = await openGame(forger);
    forged.GateWay.connect();
    await forged.until(NET_STATUS.DO_RELOGIN);
    expect(await forged.GateWay.request(guideCalls.readGuide)).toBeNull();
    expect(forged.heard).not.toContain(NET_STATUS.AUTH);
});

it('takes a signed record once, so that a copy of it opens nothing', async () => {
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

it('keeps a player in line until there is room', async () => {
    await start({ capacity: 1 });
    const first = await openGame(server.newAccount());
    await first.signIn();
    const second = await openGame(server.newAccount());
    second.GateWay.connect();
    await second.until(NET_STATUS.LINE_ING);
    first.GateWay.disconnect();
    await second.until(NET_STATUS.AUTH);
    expect(second.heard).toEqual([NET_STATUS.GOOD, NET_STATUS.LINE_ING, NET_STATUS.LINE_OVER, NET_STATUS.AUTH]);
});

it('lets a device in whose clock is wrong', async () => {
    await start({ now: () => Date.now() + 3_600_000 });
    const { GateWay, heard, until } = await openGame(server.newAccount());
    GateWay.connect();
    await until(NET_STATUS.AUTH);
    expect(heard).toEqual([NET_STATUS.GOOD, NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
});

it('tells a device whose clock is wrong that its account is gone', async () => {
    await start({ now: () => Date.now() + 3_600_000 });
    const account = server.newAccount();
    account.serSign = 'of another server';
    const { GateWay, heard, until } = await openGame(account);
    GateWay.connect();
    await until(NET_STATUS.DO_RELOGIN);
    expect(heard).toEqual([NET_STATUS.GOOD, NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.DO_RELOGIN]);
});

it('goes on trying when the first connection cannot even be signed', async () => {
    await start();
    const account = server.newAccount();
    const { getAuth } = account;
    account.getAuth = () => {
        account.getAuth = getAuth;
        return Promise.reject(new Error('the login service is away'));
    };
    const { GateWay, heard, until } = await openGame(account);
    GateWay.connect();
    await until(NET_STATUS.AUTH);
    expect(heard).toEqual([NET_STATUS.DISCONNECT, NET_STATUS.GOOD, NET_STATUS.AUTH]);
});
