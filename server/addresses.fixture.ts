import { createServer } from 'node:net';

/** Whether tests can connect from other addresses than 127.0.0.1, such as 127.0.0.2. On macOS they can't. */
export const hasOtherAddresses = await new Promise<boolean>((done) => {
    const server = createServer().on('error', () => done(false));
    server.listen(0, '127.0.0.2', () => server.close(() => done(true)));
});
