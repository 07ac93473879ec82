import { readFileSync, statSync } from 'node:fs';
import { readFile, realpath } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { hashOf } from '../../tools/build/maker';
import type { SiteFile } from '../../tools/build/site';
import { LivePages } from '../live/pages';
import { countInMinute } from '../minute';
import type { Service } from '../service';
import type { Web } from '../web';
import { hashOfSigns, headerOf, parseTree, rawParameter } from './batch';
import { gzip, Piece, totalLength } from './piece';
import { traceToSources } from './trace';

const contentTypes: Record<string, string> = {
    '.html': 'text/html; charset=utf-8',
    '.js': 'text/javascript; charset=utf-8',
    '.json': 'application/json',
    '.map': 'application/json',
    '.gltf': 'model/gltf+json',
    '.png': 'image/png',
    '.jpg': 'image/jpeg',
    '.svg': 'image/svg+xml',
    '.woff2': 'font/woff2',
    '.mp3': 'audio/mpeg',
};

const compressedFormats = /\.(png|jpe?g|webp|woff2?|mp3|ogg|mp4)$/;
const MAX_REPORT_LINES = 8;
const MAX_LINE_LENGTH = 500;
const MAX_REPORTS_PER_MINUTE = 100;
// biome-ignore lint/suspicious/noControlCharactersInRegex: a page must not steer the terminal.
const controlCharacters = /[\x00-\x09\x0b-\x1f\x7f-\x9f]/g;
const emptyGif = Buffer.from('R0lGODlhAQABAAAAACwAAAAAAQABAAACAkQBADs=', 'base64');
const cacheForever = 'public, max-age=31536000, immutable';

const outdatedPage = 'the game has changed since the page was opened';
const isSign = (query = '') => /^[0-9a-f]{24}$/.test(query);

/** Whether a path neither leaves the served folder nor names a hidden file. */
const isPublicPath = (path: string) => !/[\0\\]|(^|\/)\./.test(path);

const decode = (rawPath: string) => {
    try {
        return decodeURIComponent(rawPath).replace(/^\/+/, '');
    } catch {
        return null;
    }
};

/** Serves the built game: single files, and batches of many files in one response. */
export class FileService implements Service {
    readonly name = 'files';
    private readonly root: string;
    private readonly pages?: LivePages;
    private list = new Map<string, SiteFile>();
    private listModified = 0;
    /** Files of the current build. Cached as promises, so that thousands of simultaneous requests share one read. */
    private readonly cache = new Map<string, Promise<Piece | undefined>>();

    constructor(
        folder: string,
        /** Whether to notify open pages of changed files. */
        live = false,
    ) {
        this.root = resolve(folder);
        if (live) this.pages = new LivePages(this.root, this.files, this.version);
    }

    async start(web: Web) {
        web.onRequest('/', (request, response) => this.sendFile(request, response));
        web.onRequest('/batch', (request, response) => this.sendBatch(request, response));
        web.onRequest('/errlog', (request, response) => this.printReport(request, response));
        await this.pages?.start(web);
    }

    stop() {
        this.pages?.stop();
    }

    /** Notifies all open pages of changed files. */
    announce(changed: string[]) {
        this.pages?.announce(changed);
    }

    /** Logs errors of open pages, so that they appear in the terminal too. */
    private printReport(request: IncomingMessage, response: ServerResponse) {
        response.writeHead(200, { 'content-type': 'image/gif', 'cache-control': 'no-store' }).end(emptyGif);
        // Any client can send reports: they must not fill the log.
        const count = countInMinute('reports of pages');
        if (count > MAX_REPORTS_PER_MINUTE) return;
        const { searchParams } = new URL(request.url ?? '', 'http://localhost');
        const message = (searchParams.get('e') ?? '').replace(/\\n/g, '\n').replace(controlCharacters, '');
        const lines = traceToSources(message, this.root).split('\n').slice(0, MAX_REPORT_LINES);
        const text = lines.map((line) => line.slice(0, MAX_LINE_LENGTH)).join('\n');
        console.error(`In the page (${Number(searchParams.get('c')) || 1}x): ${text}`);
        if (count === MAX_REPORTS_PER_MINUTE) console.error('More errors of pages are left out for a minute.');
    }

    private async sendFile(request: IncomingMessage, response: ServerResponse) {
        if (request.method !== 'GET' && request.method !== 'HEAD') return void response.writeHead(405).end();
        const [rawPath, query] = (request.url ?? '/').split('?');
        const path = decode(rawPath);
        if (path === null || !isPublicPath(path)) return void response.writeHead(403).end();
        this.files();
        const copy = await this.read(path || 'index.html');
        if (!copy) return void response.writeHead(404).end();
        const isPage = path === '' || path.endsWith('.html');
        // Compares with the sign of the content: while a build is being written, the list still has the old signs.
        const signed = isSign(query) && query === copy.sign;
        // An outdated page must not load new files. Pages with live updates may: they are notified of the change.
        if (!signed && isSign(query) && !this.pages) return void response.writeHead(409).end(outdatedPage);
        const pieces = isPage && this.pages ? [copy, new Piece(Buffer.from(this.pages.tag))] : [copy];
        const headers = {
            'content-type': contentTypes[extname(path || 'index.html')] ?? 'application/octet-stream',
            'cache-control': signed ? cacheForever : 'no-cache',
            // Browsers that restore a tab show a cached page without revalidation, even if it is outdated, unless it
            // varies. `no-store` would also keep the running game out of their back/forward cache.
            ...(isPage && !signed && { vary: '*' }),
        };
        await this.send(request, response, pieces, headers, compressedFormats.test(path));
    }

    private async sendBatch(request: IncomingMessage, response: ServerResponse) {
        const query = request.url?.split('?')[1] ?? '';
        let paths: string[];
        try {
            paths = parseTree(rawParameter(query, 'f') ?? '');
        } catch (error) {
            return void response.writeHead(400).end((error as Error).message);
        }
        if (!paths.every(isPublicPath)) return void response.writeHead(403).end();
        // A short request could name one large file a thousand times, and cause a huge response.
        if (new Set(paths).size < paths.length) return void response.writeHead(400).end('a file is named twice');
        const list = this.files();
        const files = paths.map((path) => list.get(path));
        const hash = hashOfSigns(files.map((file) => file?.sign ?? ''));
        // A page that was opened before the last build must not keep new files under their old signs.
        const refuse = () => void response.writeHead(409).end(outdatedPage);
        if (files.includes(undefined) || String(hash) !== rawParameter(query, 'h')) return refuse();
        // Doesn't resolve real paths: the files belong to the build, and many requests would keep the disk busy.
        const copies = await Promise.all(paths.map((path) => this.readCached(join(this.root, path))));
        // A running build may have replaced a file whose sign in the list is still the old one.
        if (copies.some((copy, i) => copy && copy.sign !== files[i]?.sign)) return refuse();
        const pieces = copies.flatMap((copy, i) => {
            if (!copy) return [];
            copy.head ??= new Piece(headerOf(paths[i], copy.plain.length));
            return [copy.head, copy];
        });
        const headers = { 'content-type': 'application/octet-stream', 'cache-control': 'no-store' };
        await this.send(request, response, pieces, headers, false);
    }

    /** Returns a served file. Call `files` first, once per request: it clears the cache after each build. */
    private async read(path: string): Promise<Piece | undefined> {
        const known = this.cache.get(join(this.root, path));
        if (known) return known;
        try {
            const file = await realpath(join(this.root, path));
            return file.startsWith((await realpath(this.root)) + sep) ? await this.readCached(file) : undefined;
        } catch {
            return undefined;
        }
    }

    private readCached(file: string): Promise<Piece | undefined> {
        const known = this.cache.get(file);
        if (known) return known;
        const copy = readFile(file).then(
            (content) => new Piece(content),
            () => void this.cache.delete(file),
        );
        this.cache.set(file, copy);
        return copy;
    }

    private version = () => hashOf(...[...this.files().values()].map(({ sign }) => sign));

    private files = () => {
        const index = join(this.root, '.files.json');
        const time = statSync(index, { throwIfNoEntry: false })?.mtimeMs ?? 0;
        if (time !== this.listModified) {
            const files: SiteFile[] = time ? JSON.parse(readFileSync(index, 'utf8')) : [];
            this.list = new Map(files.map((file) => [file.path, file]));
            this.listModified = time;
            this.cache.clear();
        }
        return this.list;
    };

    private async send(
        request: IncomingMessage,
        response: ServerResponse,
        pieces: Piece[],
        headers: Record<string, string>,
        isPacked: boolean,
    ) {
        const accepts = String(request.headers['accept-encoding'] ?? '').includes('gzip');
        const plain = pieces.map((piece) => piece.plain);
        const size = totalLength(plain);
        const packs = accepts && !isPacked && size > 1024;
        const { length, parts } = packs ? await gzip(pieces) : { length: size, parts: plain };
        if (packs) headers['content-encoding'] = 'gzip';
        response.writeHead(200, {
            ...headers,
            'content-length': length,
            'x-content-type-options': 'nosniff',
            // The files are public, and the game's page may come from another server.
            'access-control-allow-origin': '*',
        });
        if (request.method === 'HEAD') return void response.end();
        // Ignores clients that disconnect early.
        await pipeline(parts, response).catch(() => {});
    }
}
