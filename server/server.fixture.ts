import { mkdtempSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { LoginType, SsoClient } from 'zu_common/sso/sso_client';
import { Roles } from './game/roles';
import { Gateway } from './gateway/gateway';
import { LoginService } from './login/service';
import type { Token } from './login/tokens';

let users = 100000;

/** The game's server as far as players meet it, on a port of its own. */
export const openServer = async (options: { folder?: string; capacity?: number; now?: () => number } = {}) => {
    const { folder = mkdtempSync(join(tmpdir(), 'players-')) } = options;
    const login = new LoginService(join(folder, 'accounts'), options.now);
    const roles = new Roles(join(folder, 'roles'));
    const gateway = await Gateway.open({ tokens: login.tokens, roles, ...options, folder: join(folder, 'used') });
    const http = createServer();
    const connections = new Set<Socket>();
    http.on('upgrade', (request, socket, head) => gateway.upgrade(request, socket, head));
    http.on('connection', (line) => connections.add(line));
    await new Promise<void>((done) => {
        http.listen(0, '127.0.0.1', done);
    });
    return {
        folder,
        login,
        roles,
        gateway,
        port: (http.address() as AddressInfo).port,

        /** An account as the first start of a player leaves it. */
        newAccount(): SsoClient {
            const client = new SsoClient('localhost', 1, false);
            const player = { login_type: LoginType.VISITORS, user: String(users++), salt: 'saltsalt' };
            client.createSecret(player.salt, 10, 'secret1');
            const query = { ...player, hash_count: '10', pk: client.publicKey! };
            const { uuid, overtime, sign } = login.answer('/api/sso/register', query)!.token as Token;
            return Object.assign(client, player, { hash_count: 10, uuid, overtime, serSign: sign });
        },

        /** From now on nothing that is said on the open lines is read at their other ends. */
        stopReading() {
            for (const line of connections) line.cork();
        },

        dropConnections() {
            for (const line of connections) line.destroy();
            connections.clear();
        },

        async close() {
            await gateway.close();
            http.closeAllConnections();
            http.close();
        },
    };
};

export type TestServer = Awaited<ReturnType<typeof openServer>>;
