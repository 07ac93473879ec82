import { mkdir, readFile, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import type { Service } from './service';
import { hostNameOf, type Web } from './web';

const name = /^\/?gui_cmd\/(cmd_\d{1,5}\.gui_cmd\.json)$/;
const MAX_RECORDING_BYTES = 64 * 1024 * 1024;

/**
 * Whether the request comes from this machine under one of its local names. The name of a foreign website can lead here
 * too (DNS rebinding): the browser then gives its pages the same origin as the server.
 */
const isLocalRequest = ({ socket, headers }: IncomingMessage) =>
    /^(::ffff:)?127\.|^::1$/.test(socket.remoteAddress ?? '') &&
    /^(localhost|127\.[\d.]+|\[::1\])$/.test(hostNameOf(`http://${headers.host}`) ?? '');

async function read(request: IncomingMessage): Promise<Uint8Array<ArrayBuffer> | undefined> {
    const pieces: Buffer[] = [];
    let size = 0;
    for await (const piece of request) {
        size += piece.length;
        if (size > MAX_RECORDING_BYTES) return undefined;
        pieces.push(piece);
    }
    return Buffer.concat(pieces);
}

/** Stores the GUI recordings of developers, and serves them for replay. */
export class RecordingService implements Service {
    readonly name = 'recordings';

    constructor(private readonly folder: string) {}

    start(web: Web) {
        web.onRequest('/upload', (request, response) => {
            if (isLocalRequest(request) && web.isFromOwnPage(request)) return this.receive(request, response);
            response.writeHead(403).end();
        });
        web.onRequest('/gui_cmd/', (request, response) => this.send(request, response));
    }

    stop() {}

    private async receive(request: IncomingMessage, response: ServerResponse) {
        const { 'content-type': type = '' } = request.headers;
        if (request.method !== 'POST') return void response.writeHead(405).end();
        const body = await read(request);
        if (!body) return void response.writeHead(413, { connection: 'close' }).end();
        const form = await new Response(body, { headers: { 'content-type': type } }).formData().catch(() => undefined);
        const file = form?.get('content');
        const [, plainName] = (file instanceof File && name.exec(file.name)) || [];
        if (!plainName) return void response.writeHead(400).end();
        await mkdir(this.folder, { recursive: true });
        await writeFile(join(this.folder, plainName), Buffer.from(await (file as File).arrayBuffer()));
        response.writeHead(200, { 'content-type': 'text/plain' }).end(`gui_cmd/${plainName}`);
    }

    private async send(request: IncomingMessage, response: ServerResponse) {
        const [, plainName] = name.exec((request.url ?? '').split('?')[0]) ?? [];
        const content = plainName && (await readFile(join(this.folder, plainName)).catch(() => undefined));
        if (!content) return void response.writeHead(404).end();
        response.writeHead(200, { 'content-type': 'application/json', 'cache-control': 'no-store' }).end(content);
    }
}
