import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

/** How many times a second a slow line lets something through. */
const STEPS = 20;

/** A phone's line between a page and the server, for requests and WebSockets alike. All of it can change at any time. */
export class NetworkProxy {
    /** Where the page finds the server behind the line. */
    address = '';
    /** Bytes a second from the server, for all requests together. */
    rate = Number.POSITIVE_INFINITY;
    /** Milliseconds before the server hears of a request. */
    latency = 0;
    /** 20 loses every twentieth request; 0 loses none. */
    loss = 0;
    /** Requests that are never answered, by their address. */
    ignored?: RegExp;
    /** What was asked for, and how many bytes have come. */
    readonly requests: string[] = [];
    bytes = 0;

    private state: 'open' | 'cut' | 'silent' = 'open';
    private free = 0;
    private readonly sockets = new Set<Socket>();
    private readonly server = createServer((page) => this.join(page));

    static async open(address = process.env.GAME_ADDRESS!) {
        const line = new NetworkProxy(new URL(address));
        await new Promise<void>((done) => {
            line.server.listen(0, '127.0.0.1', done);
        });
        line.address = `http://127.0.0.1:${(line.server.address() as AddressInfo).port}`;
        return line;
    }

    private constructor(private readonly target: URL) {}

    /** Whatever is under way breaks off, and nothing new gets through. */
    cut() {
        this.state = 'cut';
        for (const socket of this.sockets) socket.destroy();
    }

    /** Nothing moves any more, and nobody is told. What waits goes on when the line is back. */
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

    private join(page: Socket) {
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
                // What has come already is still on its way through a slow line.
                if (socket === page) other.destroy();
            });
        }
        this.forwardRequest(page, server).catch(() => page.destroy());
        this.answer(server, page).catch(() => page.destroy());
    }

    private async forwardRequest(page: Socket, server: Socket) {
        for await (const bytes of page) {
            const text = (bytes as Buffer).toString('latin1');
            const [, address] = /^[A-Z]+ (\S+) HTTP/.exec(text) ?? [];
            if (address) this.requests.push(address);
            if (address && this.loss && this.requests.length % this.loss === 0) return void page.destroy();
            if (address && this.ignored?.test(address)) continue;
            await pause(this.latency);
            await this.waitForConnection();
            // Browsers quietly repeat what is lost on a connection that has served before.
            server.write(address ? text.replace(/^connection: keep-alive/im, 'Connection: close') : bytes, 'latin1');
        }
    }

    private async answer(server: Socket, page: Socket) {
        for await (const bytes of server) {
            const step = Math.ceil(Math.min(this.rate / STEPS, bytes.length));
            for (let at = 0; at < bytes.length; at += step) {
                const part = bytes.subarray(at, at + step);
                this.free = Math.max(this.free, Date.now()) + (part.length / this.rate) * 1000;
                if (this.free > Date.now()) await pause(this.free - Date.now());
                await this.waitForConnection();
                this.bytes += part.length;
                page.write(part);
            }
        }
        page.end();
    }

    private async waitForConnection() {
        while (this.state === 'silent') await pause(1000 / STEPS);
    }
}
