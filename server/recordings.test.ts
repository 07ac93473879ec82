import { mkdtempSync, readdirSync } from 'node:fs';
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

function upload(file: string, headers: Record<string, string> = {}) {
    const form = new FormData();
    form.append('content', new Blob(['[[]]']), file);
    return fetch(`${address}/upload`, { method: 'POST', body: form, headers });
}

it('keeps a recording and gives it back', async () => {
    const answer = await upload('gui_cmd/cmd_3.gui_cmd.json', { origin: 'http://127.0.0.1:9000' });
    expect([answer.status, await answer.text()]).toEqual([200, 'gui_cmd/cmd_3.gui_cmd.json']);
    expect(answer.headers.get('access-control-allow-origin')).toBe('http://127.0.0.1:9000');
    expect(await (await fetch(`${address}/gui_cmd/cmd_3.gui_cmd.json`)).json()).toEqual([[]]);
    expect((await fetch(`${address}/gui_cmd/cmd_4.gui_cmd.json`)).status).toBe(404);
});

it('writes nowhere else, and for nobody else', async () => {
    const outside = ['gui_cmd/../../cmd_1.gui_cmd.json', '../cmd_1.gui_cmd.json', 'gui_cmd/a.js', 'gui_cmd/cmd_.json'];
    for (const file of outside) expect((await upload(file)).status).toBe(400);
    const stranger = { origin: 'https://example.com' };
    expect((await upload('gui_cmd/cmd_1.gui_cmd.json', stranger)).status).toBe(403);
    expect((await fetch(`${address}/gui_cmd/..%2f..%2fpackage.json`)).status).toBe(404);
    expect(readdirSync(root, { recursive: true })).toEqual(['kept', join('kept', 'cmd_3.gui_cmd.json')]);
});
