import { mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { assemble } from '../../tools/build/site';
import { Web } from '../web';
import { FileService } from './service';

const web = new Web();
let address: string;
let site: string;

beforeAll(async () => {
    const root = mkdtempSync(join(tmpdir(), 'files-'));
    mkdirSync(join(root, 'made'));
    writeFileSync(join(root, 'made', 'a.json'), '{}');
    writeFileSync(join(root, 'secret.json'), 'secret');
    writeFileSync(join(root, 'made', 'index.html'), '<body>');
    site = join(root, 'site');
    await assemble([join(root, 'made')], site);
    symlinkSync(join(root, 'secret.json'), join(site, 'link.json'));
    new FileService(site, true).start(web);
    address = await web.listen('127.0.0.1', 0);
});

afterAll(() => web.close());

/** Sends the path as it stands: browsers and `fetch` would tidy it first. */
const ask = (path: string) =>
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
    ['/link.json', 404],
    ['/batch?f=json(..%2Fsecret)', 403],
    ['/batch?f=json(a', 400],
    [`/batch?f=json(${'a:'.repeat(4000)}a)`, 400],
    [`/batch?f=${':a('.repeat(4000)}`, 400],
    ['/batch?f=json(a)&h=1', 409],
    ['/batch?f=json(a:nothing)&h=1', 409],
])('answers %s with %i', async (path, status) => {
    const answer = await ask(path);
    expect(answer.status).toBe(status);
    expect(answer.text).not.toContain('secret');
});

it('tells a page of a change that came while the page was on its way', async () => {
    const firstNews = async (query: string) => {
        const { body } = await fetch(`${address}/changes?${query}`);
        const reader = body!.getReader();
        const { value } = await reader.read();
        await reader.cancel();
        return new TextDecoder().decode(value).trim();
    };
    const version = /data-version="(\w+)"/.exec((await ask('/')).text)![1];
    expect(await firstNews(version)).toBe('');
    const fresh = mkdtempSync(join(tmpdir(), 'files-'));
    writeFileSync(join(fresh, 'b.json'), '{}');
    await assemble([fresh], site);
    expect(await firstNews(version)).toBe('data: null');
});
