import { randomBytes } from 'node:crypto';
import { mkdirSync, mkdtempSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { assemble, type SiteFile } from '../../tools/build/site';
import { Web } from '../web';
import { hashOfSigns } from './batch';
import { pack } from './pack.fixture';
import { FileService } from './service';

const web = new Web();
let address: string;
let site: string;
let service: FileService;

beforeAll(async () => {
    const root = mkdtempSync(join(tmpdir(), 'files-'));
    mkdirSync(join(root, 'made'));
    writeFileSync(join(root, 'made', 'a.json'), '{}');
    writeFileSync(join(root, 'secret.json'), 'secret');
    writeFileSync(join(root, 'made', 'index.html'), '<body>');
    site = join(root, 'site');
    await assemble([join(root, 'made')], site);
    // Windows lets every user create a junction, but not a symbolic link.
    symlinkSync(root, join(site, 'link'), 'junction');
    service = new FileService(site, true);
    await service.start(web);
    address = await web.listen('127.0.0.1', 0);
});

afterAll(() => web.close());

/** Sends the path unchanged: browsers and `fetch` would normalize it first. */
const fetchUnchanged = (path: string) =>
    new Promise<{ status?: number; text: string }>((resolve, reject) => {
        const { hostname, port } = new URL(address);
        request({ hostname, port, path }, (response) => {
            let text = '';
            response.on('data', (chunk) => {
                text += chunk;
            });
            response.on('end', () => resolve({ status: response.statusCode, text }));
        })
            .on('error', reject)
            .end();
    });

it.each([
    ['/a.json', 200],
    ['/../secret.json', 403],
    ['/%2e%2e/secret.json', 403],
    ['/x/..%2f..%2fsecret.json', 403],
    ['/..%5csecret.json', 403],
    ['/.files.json', 403],
    ['/a.json%00.png', 403],
    ['/%ff', 403],
    ['/link/secret.json', 404],
    ['/batch?f=json(..%2Fsecret)', 403],
    ['/batch?f=json(a', 400],
    [`/batch?f=json(${'a:'.repeat(4000)}a)`, 400],
    [`/batch?f=${':a('.repeat(4000)}`, 400],
    ['/batch?f=json(a)&h=1', 409],
    ['/batch?f=json(a:nothing)&h=1', 409],
])('answers %s with %i', async (path, status) => {
    const answer = await fetchUnchanged(path);
    expect(answer.status).toBe(status);
    expect(answer.text).not.toContain('secret');
});

it('joins files that were compressed one by one into one gzip response', async () => {
    const made = mkdtempSync(join(tmpdir(), 'files-'));
    const contents = ['short', 'long '.repeat(5000), randomBytes(90_000).toString('hex')];
    for (const [i, content] of contents.entries()) writeFileSync(join(made, `${i}.json`), content);
    const packed = join(made, 'site');
    await assemble([made], packed);
    const own = new Web();
    new FileService(packed).start(own);
    const url = await own.listen('127.0.0.1', 0);
    const signs: SiteFile[] = JSON.parse(readFileSync(join(packed, '.files.json'), 'utf8'));
    const batch = `${url}/batch?f=json(0:1:2)&h=${hashOfSigns(signs.map(({ sign }) => sign))}`;
    const expected = pack(contents.map((content, i) => ({ path: `${i}.json`, content: Buffer.from(content) })));
    for (const encoding of ['gzip', 'identity', 'gzip']) {
        const answer = await fetch(batch, { headers: { 'accept-encoding': encoding } });
        expect(answer.headers.get('content-encoding')).toBe(encoding === 'gzip' ? 'gzip' : null);
        expect(Buffer.from(await answer.arrayBuffer()).equals(expected)).toBe(true);
    }
    const renewed = mkdtempSync(join(tmpdir(), 'files-'));
    writeFileSync(join(renewed, '1.json'), 'new');
    await assemble([renewed], packed);
    expect(await (await fetch(`${url}/1.json`)).text()).toBe('new');
    await own.close();
});

it('keeps one copy of a file for all clients that request it and never read', async () => {
    const size = 2 ** 22;
    writeFileSync(join(site, 'large.bin'), Buffer.alloc(size));
    const before = process.memoryUsage().arrayBuffers;
    const { hostname, port } = new URL(address);
    const sockets = Array.from({ length: 100 }, () => connect(Number(port), hostname).pause());
    // Any number of slashes leads to the same file.
    for (const [i, socket] of sockets.entries())
        socket.write(`GET ${'/'.repeat(i + 1)}large.bin HTTP/1.1\r\nhost: a\r\n\r\n`);
    await fetch(`${address}/large.bin`, { method: 'HEAD' });
    await fetch(`${address}/large.bin`, { method: 'HEAD' });
    expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(10 * size);
    for (const socket of sockets) socket.destroy();
});

it('logs the errors that pages report, but limits their length and number', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    const report = (text: string) => fetch(`${address}/errlog?e=${text}&c=2`);
    await report('first%1b[2J%0asecond');
    expect(logged.mock.calls).toEqual([['In the page (2x): first[2J\nsecond']]);
    for (let i = 0; i < 300; i++) expect((await report('long'.repeat(2000))).status).toBe(200);
    expect(logged.mock.calls.join().length).toBeLessThan(100_000);
    logged.mockClear();
    vi.advanceTimersByTime(60_000);
    await report('next');
    expect(logged).toHaveBeenCalledOnce();
    vi.useRealTimers();
    logged.mockRestore();
});

describe('pages with live updates', () => {
    const versionNow = async () => /data-version="(\w+)"/.exec((await fetchUnchanged('/')).text)![1];

    /**
     * Returns what a page receives when it connects. It was opened with `version`, or has lost its connection after
     * `lastMessage`.
     */
    const firstMessage = async (version: string, lastMessage?: string) => {
        const headers = lastMessage ? { 'last-event-id': lastMessage } : undefined;
        const { body } = await fetch(`${address}/changes?${version}`, { headers });
        const reader = body!.getReader();
        const { value } = await reader.read();
        await reader.cancel();
        return new TextDecoder().decode(value).trim();
    };

    const publish = async (path: string, content: string) => {
        const made = mkdtempSync(join(tmpdir(), 'files-'));
        writeFileSync(join(made, 'index.html'), '<body>');
        writeFileSync(join(made, path), content);
        await assemble([made], site);
        service.announce([path]);
    };

    it('receive what was built while they were loading or disconnected', async () => {
        const opened = await versionNow();
        expect(await firstMessage(opened)).toBe('');
        await publish('prices.jcfg', '1');
        const first = await versionNow();
        await publish('prices.jcfg', '22');
        const [, ...missed] = (await firstMessage(opened)).split(/^id: /m);
        expect(missed.map((message) => JSON.parse(message.split('data: ')[1]).signs[0][1])).toEqual([1, 2]);
        expect(await firstMessage(opened, first)).toBe(`id: ${missed[1]}`);
        expect(await firstMessage(opened, await versionNow())).toBe('');
    });

    it('reload after a change that they cannot apply', async () => {
        const opened = await versionNow();
        await publish('unknown.json', '{}');
        expect(await firstMessage(opened)).toBe('data: null');
        await publish('prices.jcfg', '1');
        expect(await firstMessage(opened)).toBe('data: null');
        expect(await firstMessage(await versionNow())).toBe('');
    });
});

it('does not serve a new file under the sign of the old one', async () => {
    const made = mkdtempSync(join(tmpdir(), 'files-'));
    for (const name of ['c.json', 'd.json', 'index.html']) writeFileSync(join(made, name), '{}');
    await assemble([made], site);
    writeFileSync(join(site, 'd.json'), '[]');
    const files: SiteFile[] = JSON.parse(readFileSync(join(site, '.files.json'), 'utf8'));
    const signOf = (name: string) => files.find(({ path }) => path === `${name}.json`)!.sign;
    const requestBatch = (name: string) => fetchUnchanged(`/batch?f=json(${name})&h=${hashOfSigns([signOf(name)])}`);
    expect([(await requestBatch('c')).status, (await requestBatch('d')).status]).toEqual([200, 409]);
    const isCachedForever = async (name: string) =>
        (await fetch(`${address}/${name}.json?${signOf(name)}`)).headers.get('cache-control')!.includes('immutable');
    expect([await isCachedForever('c'), await isCachedForever('d')]).toEqual([true, false]);
    expect((await fetch(address)).headers.get('vary')).toBe('*');

    const shop = new Web();
    new FileService(site).start(shop);
    const place = await shop.listen('127.0.0.1', 0);
    const old = '0'.repeat(24);
    const answers = [signOf('c'), old, '0.123'].map(async (query) => (await fetch(`${place}/c.json?${query}`)).status);
    expect(await Promise.all(answers)).toEqual([200, 409, 200]);
    await shop.close();
});
