import { connect } from 'node:net';
import { expect, it } from 'vitest';
import { Web } from './web';

const open = async () => {
    const web = new Web();
    const asked: string[] = [];
    web.onRequest('/', ({ url }, response) => {
        asked.push(url!);
        response.end(url);
    });
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const line = connect({ port: Number(port), host: hostname, allowHalfOpen: true });
    const ask = (path: string, headers = '') => `GET ${path} HTTP/1.1\r\nhost: a\r\n${headers}\r\n`;
    const heard = () => new Promise<string>((done) => line.once('data', (data) => done(String(data))));
    return { web, line, asked, ask, heard };
};

it('answers a line that asks for a few things at once, and ends one that asks for thousands', async () => {
    const { web, line, asked, ask } = await open();
    let heard = '';
    line.on('data', (data) => {
        heard += data;
    });
    for (let round = 1; round <= 5; round++) {
        line.write(ask('/few').repeat(10));
        await expect.poll(() => heard.split('/few').length - 1).toBe(round * 10);
    }
    const closed = new Promise((done) =>
        line
            .on('error', () => {})
            .on('end', done)
            .on('close', done),
    );
    line.write(ask(`/many${'y'.repeat(10_000)}`).repeat(1000));
    await closed;
    expect(asked.length).toBeLessThan(100);
    await web.close();
});

it('keeps no line that it has refused, though the other end stays open', async () => {
    const { web, line, ask, heard } = await open();
    line.write(ask('/nothing', 'connection: upgrade\r\nupgrade: websocket\r\n'));
    expect(await heard()).toContain('403');
    await web.close();
    line.destroy();
});
