import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';

const fail = (message) => {
    console.error(message);
    process.exit(1);
};

/** Installs the packages that package-lock.json names, unless they are there already. */
export const installPackages = () => {
    const [major, minor] = process.versions.node.split('.').map(Number);
    if (major < 20 || (major === 20 && minor < 19))
        fail(`The game needs Node.js 20.19 or later; this is ${process.version}.`);
    const marker = 'node_modules/.package-lock.json';
    if (existsSync(marker) && hasAll(marker)) return;
    console.log('Installing packages ...');
    const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund'], {
        stdio: 'inherit',
        shell: process.platform === 'win32',
    });
    if (status) fail('The packages could not be installed; npm says why above.');
};

const hasAll = (marker) => {
    if (statSync(marker).mtimeMs >= statSync('package-lock.json').mtimeMs) return true;
    const installed = JSON.parse(readFileSync(marker, 'utf8')).packages;
    const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
    return Object.entries(wanted).every(
        ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
    );
};
