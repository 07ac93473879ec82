import type { EventEmitter } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { logError } from './minute';

export type RequestHandler = (request: IncomingMessage, response: ServerResponse) => void | Promise<void>;
export type UpgradeHandler = (request: IncomingMessage, socket: Duplex, head: Buffer) => void;

export const hostNameOf = (url: string) => (URL.canParse(url) ? new URL(url).hostname : undefined);

const pathOf = (request: IncomingMessage) => (request.url ?? '/').split('?')[0];

/** Returns the handler of the longest matching prefix. */
const findHandler = <T>(handlers: Map<string, T>, path: string) => {
    let best: string | undefined;
    for (const prefix of handlers.keys()) {
        if (path.startsWith(prefix) && prefix.length >= (best?.length ?? 0)) best = prefix;
    }
    return best === undefined ? undefined : handlers.get(best);
};

/** Limits how many requests or connections each owner has open. */
export class OpenLimit {
    private readonly counts = new Map<unknown, number>();

    constructor(
        private readonly max: number,
        /** Runs the function that frees a place; by default at once. */
        private readonly schedule: (release: () => void) => void = (release) => release(),
    ) {}

    /**
     * Takes a place until the first of `opened` closes, or returns false if the owner already has `max`. For a request,
     * pass its response too: a request whose body breaks off after the response never closes.
     */
    admits(owner: unknown, ...opened: EventEmitter[]): boolean {
        const count = this.counts.get(owner) ?? 0;
        if (count >= this.max) return false;
        this.counts.set(owner, count + 1);
        let isOpen = true;
        const close = () => {
            if (isOpen) this.schedule(() => this.release(owner));
            isOpen = false;
        };
        for (const emitter of opened) emitter.once('close', close);
        return true;
    }

    private release(owner: unknown) {
        const rest = this.counts.get(owner)! - 1;
        if (rest) this.counts.set(owner, rest);
        else this.counts.delete(owner);
    }
}

/** HTTP server of the game. Each service handles the requests below its own paths. */
export class Web {
    private readonly requests = new Map<string, RequestHandler>();
    private readonly upgrades = new Map<string, UpgradeHandler>();
    private readonly server: Server;
    /**
     * Limit of parallel requests per connection. Old browsers send a few. A place becomes free only after the event
     * loop has handled other connections. Otherwise, a client whose requests are answered quickly would never reach the
     * limit.
     */
    private readonly requestsOfConnection = new OpenLimit(16, setImmediate);
    /**
     * Limit per address, since responses that are never read take memory. Behind a reverse proxy, all players share one
     * address.
     */
    private readonly requestsOfAddress = new OpenLimit(256);
    private readonly connectionsOfAddress = new OpenLimit(2000);
    private readonly pages: string[];

    /** `pages`: origins of game pages that this server doesn't serve itself. */
    constructor(pages: string[] = []) {
        this.pages = pages.map((page) => (/^https?:/i.test(page) ? new URL(page).origin : page.replace(/\/$/, '')));
        this.server = createServer((request, response) => this.answer(request, response));
        this.server.on('connection', (socket) => {
            if (!this.connectionsOfAddress.admits(socket.remoteAddress, socket)) socket.destroy();
        });
        this.server.on('upgrade', (request, socket, head) => {
            // Without a listener, an error on a refused connection would end the server.
            socket.on('error', () => socket.destroy());
            const handler = findHandler(this.upgrades, pathOf(request));
            if (handler && this.isFromOwnPage(request)) handler(request, socket, head);
            // Nothing reads the socket after an upgrade request, so its end would go unnoticed.
            else socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n', () => socket.destroy());
        });
    }

    /**
     * Whether a request has no `origin`, or that of a game page. Browsers let any website send requests to this
     * machine. A game page may come from another port of the same host, or from one of the origins in `pages`.
     */
    isFromOwnPage({ headers: { origin, host } }: IncomingMessage): boolean {
        return !origin || this.pages.includes(origin) || hostNameOf(origin) === hostNameOf(`http://${host}`);
    }

    /** Passes requests whose path begins with `prefix` to `handler`, unless a longer prefix matches. */
    onRequest(prefix: string, handler: RequestHandler) {
        this.requests.set(prefix, handler);
    }

    /**
     * Passes WebSocket requests whose path begins with `prefix` to `handler`, unless a longer prefix matches. Refuses
     * those from foreign pages.
     */
    onUpgrade(prefix: string, handler: UpgradeHandler) {
        this.upgrades.set(prefix, handler);
    }

    /** Takes the first free port from `port` to `port + 100`, so that a second game can run beside the first. */
    async listen(host: string, port: number): Promise<string> {
        for (let next = port; ; next++) {
            try {
                await new Promise<void>((done, fail) => {
                    this.server.once('error', fail);
                    this.server.listen(next, host, () => {
                        this.server.off('error', fail);
                        done();
                    });
                });
                const { port: taken } = this.server.address() as AddressInfo;
                return `http://${host.includes(':') ? `[${host}]` : host}:${taken}`;
            } catch (error) {
                if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || next >= port + 100) throw error;
            }
        }
    }

    async close() {
        this.server.closeAllConnections();
        await new Promise((done) => this.server.close(done));
    }

    private async answer(request: IncomingMessage, response: ServerResponse) {
        const { socket } = request;
        if (!this.requestsOfConnection.admits(socket, request, response)) return void socket.destroy();
        const isAdmitted = this.requestsOfAddress.admits(socket.remoteAddress, request, response);
        if (!isAdmitted) return void response.writeHead(503).end();
        try {
            const { origin } = request.headers;
            if (origin && this.isFromOwnPage(request)) response.setHeader('access-control-allow-origin', origin);
            const handler = findHandler(this.requests, pathOf(request));
            if (handler) await handler(request, response);
            else response.writeHead(404).end();
        } catch (error) {
            logError(`${request.method} ${pathOf(request)}`, error);
            if (!response.headersSent) response.writeHead(500);
            response.end();
        }
    }
}
