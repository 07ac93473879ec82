import { join } from 'node:path';
import { Roles } from './game/roles';
import { Gateway } from './gateway/gateway';
import { LoginService } from './login/service';
import { countInMinute } from './minute';
import type { Service } from './service';
import type { RequestHandler, Web } from './web';

/** Per minute and address: enough for a whole school that opens the game at once. */
const MAX_NEW_ACCOUNTS = 300;

/** All that the game needs for its players: accounts over HTTP, calls and tables over a WebSocket. */
export class PlayerService implements Service {
    readonly name = 'players';
    private gateway?: Gateway;

    /** `folder` keeps the accounts and roles over restarts. */
    constructor(private readonly folder: string) {}

    async start(web: Web): Promise<void> {
        const login = new LoginService(join(this.folder, 'accounts'));
        const roles = new Roles(join(this.folder, 'roles'));
        const gateway = await Gateway.open({ tokens: login.tokens, roles, folder: join(this.folder, 'used') });
        this.gateway = gateway;
        web.onUpgrade('/mqtt', (request, socket, head) => gateway.upgrade(request, socket, head));
        const answer: RequestHandler = async (request, response) => {
            const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
            const isNew = pathname === '/api/sso/register';
            if (isNew && countInMinute(`new accounts from ${request.socket.remoteAddress}`) > MAX_NEW_ACCOUNTS) {
                return void response.writeHead(429).end();
            }
            const found = login.answer(pathname, Object.fromEntries(searchParams));
            await login.saved();
            response.writeHead(found ? 200 : 404, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' });
            response.end(JSON.stringify(found));
        };
        web.onRequest('/api/sso/', answer);
        web.onRequest('/oauth/', answer);
    }

    async stop(): Promise<void> {
        await this.gateway?.close();
    }
}
