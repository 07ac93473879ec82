import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { RecordingService } from './recordings';
import { Web } from './web';

const web = new Web();
const root = mkdtempSync(join(tmpdir(), 'recordings-'));
let address: string;

beforeAll(async () => {
    new RecordingService(join(root, 'kept')).start(web);
    address = await web.listen('127.0.0.1', 0);
});

afterAll(() => web.close());

function formOf(file: string) {
    const form = new FormData();
    form.append('content', new Blob(['[[]]']), file);
    return form;
}

const upload = (file: string, headers: Record<string, string> = {}) =>
    fetch(`${address}/upload`, { method: 'POST', body: formOf(file), headers });

/** Uploads like a page whose host name leads to this machine. */
async function uploadAs(host: string) {
    const form = new Response(formOf('gui_cmd/cmd_1.gui_cmd.json'));
    const headers = { host, origin: `http://${host}`, 'content-type': form.headers.get('content-type')! };
    const body = Buffer.from(await form.arrayBuffer());
    return new Promise<number | undefined>((answer, fail) => {
        request(`${address}/upload`, { method: 'POST', headers }, (response) => answer(response.resume().statusCode))
            .on('error', fail)
            .end(body);
    });
}

it('stores a recording and serves it', async () => {
    const answer = await upload('gui_cmd/cmd_3.gui_cmd.json', { origin: 'http://127.0.0.1:9000' });
    expect([answer.status, await answer.text()]).toEqual([200, 'gui_cmd/cmd_3.gui_cmd.json']);
    expect(answer.headers.get('access-control-allow-origin')).toBe('http://127.0.0.1:9000');
    expect(await (await fetch(`${address}/gui_cmd/cmd_3.gui_cmd.json`)).json()).toEqual([[]]);
    expect((await fetch(`${address}/gui_cmd/cmd_4.gui_cmd.json`)).status).toBe(404);
});

it('accepts uploads under all local names of this machine', async () => {
    expect(await Promise.all(['localhost:8080', '127.0.0.1', '[::1]:80'].map(uploadAs))).toEqual([200, 200, 200]);
    rmSync(join(root, 'kept', 'cmd_1.gui_cmd.json'));
});

it('rejects other file names, and uploads from other hosts', async () => {
    const outside = ['gui_cmd/../../cmd_1.gui_cmd.json', '../cmd_1.gui_cmd.json', 'gui_cmd/a.js', 'gui_cmd/cmd_.json'];
    for (const file of outside) expect((await upload(file)).status).toBe(400);
    const foreignPage = { origin: 'https://example.com' };
    expect((await upload('gui_cmd/cmd_1.gui_cmd.json', foreignPage)).status).toBe(403);
    expect(await Promise.all(['example.com:8080', 'localhost.example.com', ''].map(uploadAs))).toEqual([403, 403, 403]);
    expect((await fetch(`${address}/gui_cmd/..%2f..%2fpackage.json`)).status).toBe(404);
    expect(readdirSync(root, { recursive: true })).toEqual(['kept', join('kept', 'cmd_3.gui_cmd.json')]);
});
