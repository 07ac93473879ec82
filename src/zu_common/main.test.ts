import { mkdtempSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { readGuide, recordGuide } from 'app_a/cmd/server/record_guide.topic';
import { RoleGuideDb } from 'app_a/struct/sdb_role.struct';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { encodeKey } from 'zu_common/gateway/util';
import { LoginType, SsoClient } from 'zu_common/sso/sso_client';
import { Roles } from '../../server/game/roles';
import { Gateway } from '../../server/gateway/gateway';
import { LoginService } from '../../server/login/service';
import type { Token } from '../../server/login/tokens';
import { initBase, NetEnv } from './main';

const databases = initBase([{ name: 'memory' }, { name: 'logfile' }]).dbMgr;
const TABLE = { ware: 'logfile', tab: RoleGuideDb._$info.name };
const keptStep = (rid: number) =>
    databases.read_sync((tr) => tr.query_sync([{ ...TABLE, key: rid }]))[0].value?.guideId;

vi.mock('zu_common/scene/util/load_module', () => ({
    loadModule: async () => ({ recordGuide: (step: number) => `${step} is noted` }),
}));

const lines = new Set<Socket>();
let http: Server;
let gateway: Gateway;
let roles: Roles;
let account: SsoClient;

beforeAll(async () => {
    const folder = mkdtempSync(join(tmpdir(), 'older-'));
    const login = new LoginService(join(folder, 'accounts'));
    roles = new Roles(join(folder, 'roles'));
    gateway = await Gateway.open({ tokens: login.tokens, roles });
    http = createServer();
    http.on('upgrade', (request, socket, head) => gateway.upgrade(request, socket, head));
    http.on('connection', (line) => lines.add(line));
    await new Promise<void>((done) => {
        http.listen(0, '127.0.0.1', done);
    });
    account = new SsoClient('localhost', 1, false);
    const player = { login_type: LoginType.VISITORS, user: '123456', salt: 'saltsalt' };
    account.createSecret(player.salt, 10, 'secret1');
    const query = { ...player, hash_count: '10', pk: account.publicKey! };
    const { uuid, overtime, sign } = login.answer('/api/sso/register', query)!.token as Token;
    Object.assign(account, player, { uuid, overtime, serSign: sign });
});

afterAll(async () => {
    await gateway.close();
    http.closeAllConnections();
    http.close();
});

it('signs in by a challenge, answers at once, and sends what was done without a line when it is back', async () => {
    const wait = { timeout: 20000, interval: 5 };
    const loginSuccess = vi.fn();
    const callFail = vi.fn();
    const { port } = http.address() as AddressInfo;
    NetEnv.login({ ssoClient: account, host: '127.0.0.1', port, connectOptions: { useSSL: false }, loginSuccess });
    await vi.waitFor(() => expect(loginSuccess).toHaveBeenCalledTimes(1), wait);

    NetEnv.initGateway(databases, 'panda', { localWhiteRoster: new Set([recordGuide]), callFail });
    const rpc = NetEnv.rpc!;
    const { rid } = roles.change(account.uuid!, {});
    NetEnv.mqttClient!.subscribe(`logfile.${RoleGuideDb._$info.name}.${encodeKey(rid)}`);
    expect(await rpc(recordGuide, 7)).toBe('7 is noted');
    await vi.waitFor(() => expect(keptStep(rid)).toBe(7), wait);
    expect(await rpc(readGuide, null)).toBe(7);

    for (const line of lines) line.destroy();
    await vi.waitFor(() => expect(NetEnv.mqttClient!.connected).toBe(false), wait);
    expect(await Promise.all([8, 9].map((step) => rpc(recordGuide, step)))).toEqual(['8 is noted', '9 is noted']);
    rpc(readGuide, null);
    expect(callFail).toHaveBeenCalledExactlyOnceWith({ code: 0, message: '连接丢失', name: readGuide });
    await vi.waitFor(() => expect(roles.of(account.uuid!).guideId).toBe(9), wait);
    expect(loginSuccess).toHaveBeenCalledTimes(2);
});
