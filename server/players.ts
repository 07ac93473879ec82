import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { Roles } from './game/roles';
import { Gateway } from './gateway/gateway';
import { LoginService } from './login/service';
import { countInMinute } from './minute';
import type { Service } from './service';
import { OpenLimit, type RequestHandler, type Web } from './web';

/**
 * Maximum number of new accounts, and of sign-ins without delay, per minute and address. A whole school may share one
 * address.
 */
const MAX_IN_MINUTE = 300;
/** Maximum number of delayed sign-ins per address at a time, so that its other requests still get through. */
const MAX_DELAYED = 64;

/** Handles accounts over HTTP, and remote calls and tables over a WebSocket. */
export class PlayerService implements Service {
    readonly name = 'players';
    private gateway?: Gateway;
    private readonly delayed = new OpenLimit(MAX_DELAYED);

    /** The accounts and roles are stored in `folder`. */
    constructor(private readonly folder: string) {}

    async start(web: Web): Promise<void> {
        const login = new LoginService(join(this.folder, 'accounts'));
        const roles = new Roles(join(this.folder, 'roles'));
        const gateway = await Gateway.open({ tokens: login.tokens, roles, folder: join(this.folder, 'used') });
        this.gateway = gateway;
        web.onUpgrade('/mqtt', (request, socket, head) => gateway.upgrade(request, socket, head));
        const answer: RequestHandler = async (request, response) => {
            const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
            const isOverLimit = (path: string) =>
                pathname === path && countInMinute(`${path} ${request.socket.remoteAddress}`) > MAX_IN_MINUTE;
            if (isOverLimit('/api/sso/register')) return void response.writeHead(429).end();
            // Checking a signature is slow. The delay limits the load; the game retries refused sign-ins.
            if (isOverLimit('/api/sso/login')) {
                const isAdmitted = this.delayed.admits(request.socket.remoteAddress, request, response);
                if (!isAdmitted) return void response.writeHead(429).end();
                await wait(1000);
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
