import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

/** Minimum number of pieces per second in which a slow connection delivers data. */
const PIECES_PER_SECOND = 20;

/** Imitates a phone's connection to the server, for requests and WebSockets. Its properties can change at any time. */
export class NetworkProxy {
    /** Address of the proxy for the page. */
    address = '';
    /** Bytes per second from the server, for all connections together. */
    rate = Number.POSITIVE_INFINITY;
    /** Delay in milliseconds of everything that the page sends. */
    latency = 0;
    /** Matches the paths of requests that never get a response. */
    ignored?: RegExp;
    /** Paths of all requests so far, with their query strings. */
    readonly requests: string[] = [];
    bytes = 0;

    private state: 'open' | 'cut' | 'silent' = 'open';
    private freeAt = 0;
    private readonly sockets = new Set<Socket>();
    private readonly server = createServer((page) => this.accept(page));

    static async open() {
        const proxy = new NetworkProxy(new URL(process.env.GAME_ADDRESS!));
        await new Promise<void>((done) => {
            proxy.server.listen(0, '127.0.0.1', done);
        });
        proxy.address = `http://127.0.0.1:${(proxy.server.address() as AddressInfo).port}`;
        return proxy;
    }

    private constructor(private readonly target: URL) {}

    /** Closes all connections and refuses new ones. */
    cut() {
        this.state = 'cut';
        for (const socket of this.sockets) socket.destroy();
    }

    /** Stops delivering data without closing the connections, until `restore()` is called. */
    hang() {
        this.state = 'silent';
    }

    restore() {
        this.state = 'open';
    }

    async close() {
        this.cut();
        await new Promise((done) => this.server.close(done));
    }

    private accept(page: Socket) {
        if (this.state === 'cut') return void page.destroy();
        const server = connect(Number(this.target.port), this.target.hostname);
        for (const [socket, other] of [
            [page, server],
            [server, page],
        ]) {
            this.sockets.add(socket);
            socket.on('error', () => {});
            socket.on('close', () => {
                this.sockets.delete(socket);
                // If the server closes first, its data may still be on the way to the page.
                if (socket === page) other.destroy();
            });
        }
        this.forwardRequest(page, server).catch(() => page.destroy());
        this.forwardResponse(server, page).catch(() => page.destroy());
    }

    private async forwardRequest(page: Socket, server: Socket) {
        for await (const bytes of page) {
            const text = (bytes as Buffer).toString('latin1');
            const [, address] = /^[A-Z]+ (\S+) HTTP/.exec(text) ?? [];
            if (address) this.requests.push(address);
            if (address && this.ignored?.test(address)) continue;
            await pause(this.latency);
            await this.waitForConnection();
            // Browsers silently repeat requests that are lost on a reused connection.
            server.write(address ? text.replace(/^connection: keep-alive/im, 'Connection: close') : bytes, 'latin1');
        }
    }

    private async forwardResponse(server: Socket, page: Socket) {
        for await (const bytes of server) {
            const step = Math.ceil(Math.min(this.rate / PIECES_PER_SECOND, bytes.length));
            for (let at = 0; at < bytes.length; at += step) {
                const part = bytes.subarray(at, at + step);
                this.freeAt = Math.max(this.freeAt, Date.now()) + (part.length / this.rate) * 1000;
                if (this.freeAt > Date.now()) await pause(this.freeAt - Date.now());
                await this.waitForConnection();
                this.bytes += part.length;
                page.write(part);
            }
        }
        page.end();
    }

    private async waitForConnection() {
        while (this.state === 'silent') await pause(1000 / PIECES_PER_SECOND);
    }
}
