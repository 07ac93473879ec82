import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { expect, it } from 'vitest';
import { hasOtherAddresses } from './addresses.fixture';
import { Web } from './web';

const open = async () => {
    const web = new Web();
    const requested: string[] = [];
    web.onRequest('/', ({ url }, response) => {
        requested.push(url!);
        response.end(url);
    });
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const socket = connect({ port: Number(port), host: hostname, allowHalfOpen: true });
    const requestFor = (path: string, headers = '') => `GET ${path} HTTP/1.1\r\nhost: a\r\n${headers}\r\n`;
    const received = () => new Promise<string>((done) => socket.once('data', (data) => done(String(data))));
    return { web, socket, requested, requestFor, received };
};

it('accepts a few requests at once on one connection, and closes one that sends thousands', async () => {
    const { web, socket, requested, requestFor } = await open();
    let received = '';
    socket.on('data', (data) => {
        received += data;
    });
    for (let round = 1; round <= 5; round++) {
        socket.write(requestFor('/few').repeat(10));
        await expect.poll(() => received.split('/few').length - 1).toBe(round * 10);
    }
    const closed = new Promise((done) =>
        socket
            .on('error', () => {})
            .on('end', done)
            .on('close', done),
    );
    socket.write(requestFor(`/many${'y'.repeat(10_000)}`).repeat(1000));
    await closed;
    expect(requested.length).toBeLessThan(500);
    await web.close();
});

it('closes a refused connection even if the client keeps its end open', async () => {
    const { web, socket, requestFor, received } = await open();
    socket.write(requestFor('/nothing', 'connection: upgrade\r\nupgrade: websocket\r\n'));
    expect(await received()).toContain('403');
    await web.close();
    socket.destroy();
});

it('handles at most 256 unfinished requests of one address, and those of others meanwhile', async ({ skip }) => {
    skip(!hasOtherAddresses);
    const web = new Web();
    let unfinished = 0;
    web.onRequest('/', (_request, response) => void response.end());
    web.onRequest('/unread', () => void unfinished++);
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const open = (localAddress: string) => connect({ port: Number(port), host: hostname, localAddress });
    const requestFor = (path: string) => `GET ${path} HTTP/1.1\r\nhost: a\r\n\r\n`;
    const statusFor = async (localAddress: string) => {
        const socket = open(localAddress);
        socket.write(requestFor('/'));
        const [answer] = await once(socket, 'data');
        socket.destroy();
        return Number(String(answer).split(' ')[1]);
    };
    const greedy = Array.from({ length: 40 }, () => open('127.0.0.2'));
    for (const socket of greedy) socket.write(requestFor('/unread').repeat(15));
    await expect.poll(() => unfinished).toBe(256);
    expect([await statusFor('127.0.0.2'), await statusFor('127.0.0.3')]).toEqual([503, 200]);
    for (const socket of greedy) socket.destroy();
    await expect.poll(() => statusFor('127.0.0.2')).toBe(200);
    expect(unfinished).toBe(256);
    await web.close();
});

it('forgets requests whose body breaks off', async () => {
    const web = new Web();
    web.onRequest('/', (_request, response) => void response.end());
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const statuses: number[] = [];
    for (let i = 0; i < 257; i++) {
        const socket = connect({ port: Number(port), host: hostname });
        socket.write('POST / HTTP/1.1\r\nhost: a\r\ncontent-length: 9\r\n\r\nabc');
        const [answer] = await once(socket, 'data');
        socket.destroy();
        statuses.push(Number(String(answer).split(' ')[1]));
    }
    expect(new Set(statuses)).toEqual(new Set([200]));
    await web.close();
});

it('answers quick requests of one address, however many arrive at the same time', async () => {
    const web = new Web();
    web.onRequest('/', (_request, response) => void response.end());
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const sockets = Array.from({ length: 300 }, () => connect({ port: Number(port), host: hostname }));
    // The server accepts new connections one by one, so only the second round arrives at the same time.
    for (let round = 0; round < 2; round++) {
        const answers = Promise.all(sockets.map((socket) => once(socket, 'data')));
        for (const socket of sockets) socket.write('GET / HTTP/1.1\r\nhost: a\r\n\r\n');
        expect(new Set((await answers).map(([answer]) => String(answer).split(' ')[1]))).toEqual(new Set(['200']));
    }
    for (const socket of sockets) socket.destroy();
    await web.close();
});

it('refuses more than 2000 connections of one address, until some are closed', async ({ skip }) => {
    skip(!hasOtherAddresses);
    const web = new Web();
    web.onRequest('/', (_request, response) => void response.end());
    const { hostname, port } = new URL(await web.listen('127.0.0.1', 0));
    const open = (localAddress = '127.0.0.2') =>
        connect({ port: Number(port), host: hostname, localAddress }).on('error', () => {});
    const isServed = async (socket: Socket) => {
        socket.write('GET / HTTP/1.1\r\nhost: a\r\n\r\n');
        return new Promise<boolean>((done) => socket.once('data', () => done(true)).once('close', () => done(false)));
    };
    const sockets: Socket[] = [];
    // Opens the connections in groups that fit into the system's queue of new connections.
    while (sockets.length < 2010) {
        const group = Array.from({ length: 30 }, () => open());
        await Promise.all(group.map((socket) => once(socket.resume(), 'connect')));
        sockets.push(...group);
    }
    await expect.poll(() => sockets.filter(({ destroyed }) => destroyed).length, { timeout: 20_000 }).toBe(10);
    expect(await isServed(open('127.0.0.3'))).toBe(true);
    for (const socket of sockets) socket.destroy();
    await expect.poll(() => isServed(open())).toBe(true);
    await web.close();
});
