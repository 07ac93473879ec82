import { existsSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import { join, resolve, sep } from 'node:path';
import { checkOwner, fail, readOptions } from '../tools/command';
import { BuildService } from './build';
import { FileService } from './files/service';
import { PlayerService } from './players';
import { RecordingService } from './recordings';
import type { Service } from './service';
import { Web } from './web';

const values = readOptions({
    host: { type: 'string', default: process.env.HOST ?? '127.0.0.1' },
    port: { type: 'string', default: process.env.PORT ?? '8080' },
    site: { type: 'string', default: 'dist' },
    /** Folder of accounts, roles and GUI recordings. */
    data: { type: 'string', default: '.data' },
    /** The origin of a game page that another server serves, "https://school.example"; there can be several. */
    page: { type: 'string', multiple: true },
    /** Serves the last build and ignores edits. Builds only if there is none. */
    'no-build': { type: 'boolean', default: false },
});
if (!/^\d+$/.test(values.port) || Number(values.port) > 65535) {
    fail(`--port must be a number up to 65535, not "${values.port}".`);
}

const wrongPage = values.page?.find((page) => !URL.canParse(page));
if (wrongPage !== undefined) fail(`--page must be an address like https://school.example, not "${wrongPage}".`);

const builds = !values['no-build'] || !existsSync(join(values.site, '.files.json'));
if (builds) checkOwner(values.site);
const files = new FileService(values.site, !values['no-build']);

/** Returns the addresses under which browsers reach the server, also if it listens on all addresses of this machine. */
const reachableAddresses = (address: string) => {
    const url = new URL(address);
    if (!['0.0.0.0', '[::]'].includes(url.hostname)) return [url.origin];
    const own = Object.values(networkInterfaces()).flatMap((list) => list ?? []);
    return own
        .filter(({ family }) => family === 'IPv4')
        .map((entry) => {
            url.hostname = entry.address;
            return url.origin;
        });
};

/** Services in starting order. */
const services: Service[] = [
    // Started before the build, which takes a minute the first time, so that an unusable data folder is reported
    // immediately.
    new PlayerService(values.data),
    ...(builds ? [new BuildService(values.site, !values['no-build'], (changed) => files.announce(changed))] : []),
    files,
    ...(values['no-build'] ? [] : [new RecordingService(join(values.data, 'gui_cmd'))]),
];

const web = new Web(values.page);

const open = async () => {
    for (const service of services) await service.start(web);
    return web.listen(values.host, Number(values.port));
};

/** Returns what the user can do about an error at the start. */
const adviceFor = ({ code, syscall, path }: NodeJS.ErrnoException) => {
    if (syscall === 'listen' || syscall === 'getaddrinfo') {
        return '. Choose an address of this machine with --host (0.0.0.0 for all of them), or another --port.';
    }
    if (!path) return '';
    const option = `${resolve(path)}${sep}`.startsWith(`${resolve(values.data)}${sep}`) ? 'data' : 'site';
    const advice = `. Choose a folder that you can write with --${option}`;
    if (code !== 'EACCES') return `${advice}.`;
    return `${advice}, or if a start as root made this one, run: sudo chown -R "$(id -un)" ${values[option]}`;
};

const address = await open().catch((error) => fail(`The game can't be served: ${error.message}${adviceFor(error)}`));
if (Number(values.port) && !address.endsWith(`:${Number(values.port)}`)) {
    console.warn(
        `Port ${values.port} is in use, perhaps by another start of this game. Browsers save a school by address, so schools from port ${values.port} don't appear here.`,
    );
}
console.log(`\nThe school is open: ${reachableAddresses(address).join(' ')}\n`);
process.send?.(address);

const stop = async () => {
    for (const service of [...services].reverse()) await service.stop();
    await web.close();
    process.exit();
};
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, stop);
process.once('disconnect', stop);
