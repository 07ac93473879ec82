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

/** Opens a gateway on a free port, with accounts and roles. */
export const openServer = async (options: { folder?: string; capacity?: number; now?: () => number } = {}) => {
    const { folder = mkdtempSync(join(tmpdir(), 'players-')) } = options;
    const login = new LoginService(join(folder, 'accounts'), options.now);
    const roles = new Roles(join(folder, 'roles'));
    const gateway = await Gateway.open({ tokens: login.tokens, roles, ...options, folder: join(folder, 'used') });
    const http = createServer();
    const connections = new Set<Socket>();
    http.on('upgrade', (request, socket, head) => gateway.upgrade(request, socket, head));
    http.on('connection', (socket) => connections.add(socket));
    await new Promise<void>((done) => {
        http.listen(0, '127.0.0.1', done);
    });
    return {
        folder,
        login,
        roles,
        gateway,
        port: (http.address() as AddressInfo).port,

        /** Registers a new visitor account. */
        newAccount(): SsoClient {
            const client = new SsoClient('localhost', 1, false);
            const player = { login_type: LoginType.VISITORS, user: String(users++), salt: 'saltsalt' };
            client.createSecret(player.salt, 10, 'secret1');
            const query = { ...player, hash_count: '10', pk: client.publicKey! };
            const { uuid, overtime, sign } = login.answer('/api/sso/register', query)!.token as Token;
            return Object.assign(client, player, { hash_count: 10, uuid, overtime, serSign: sign });
        },

        /** Sends nothing more over the open connections, as if their clients had stopped reading. */
        stopReading() {
            for (const socket of connections) socket.cork();
        },

        dropConnections() {
            for (const socket of connections) socket.destroy();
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
