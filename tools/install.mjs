import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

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
    // On Windows, npm is a script, which only a shell can run.
    const { status, error } = spawnSync('npm ci --no-audit --no-fund', { stdio: 'inherit', shell: true });
    if (error) fail(`npm couldn't be started to install the packages: ${error.message}`);
    if (status !== 0) fail('The packages could not be installed; the reason is above.');
};

const hasAll = (marker) => {
    if (statSync(marker).mtimeMs >= statSync('package-lock.json').mtimeMs) return true;
    const installed = JSON.parse(readFileSync(marker, 'utf8')).packages;
    const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
    return Object.entries(wanted).every(
        ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
    );
};

const chromiumNames = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const isProgram = (file) => {
    try {
        accessSync(file, constants.X_OK);
        return true;
    } catch {
        return false;
    }
};

const findProgram = (names) =>
    (process.env.PATH ?? '')
        .split(delimiter)
        .flatMap((folder) => names.map((name) => join(folder, name)))
        .find(isProgram);

/** Returns the usual paths of browsers on macOS and Windows, where PATH doesn't contain them. */
const chromiumPlaces = () => {
    const { HOME, ProgramFiles, LOCALAPPDATA } = process.env;
    const parents = { darwin: ['/', HOME], win32: [ProgramFiles, process.env['ProgramFiles(x86)'], LOCALAPPDATA] };
    const programs = {
        darwin: ['Google Chrome', 'Chromium'].map((name) => `Applications/${name}.app/Contents/MacOS/${name}`),
        win32: ['Google/Chrome', 'Chromium'].map((name) => `${name}/Application/chrome.exe`),
    };
    const folders = (parents[process.platform] ?? []).filter(Boolean);
    return folders.flatMap((folder) => programs[process.platform].map((program) => join(folder, program)));
};

/** Returns the path in the variable CHROMIUM if it is set, or else that of an installed Chromium or Chrome. */
export const findChromium = () =>
    process.env.CHROMIUM || findProgram(chromiumNames) || chromiumPlaces().find(isProgram);

/** Installs Chromium if it is missing and apt-get can be used. Returns whether Chromium is available. */
export const installChromium = () => {
    if (findChromium()) return true;
    if (process.getuid?.() === 0 && findProgram(['apt-get'])) {
        console.log('Installing Chromium ...');
        const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
        spawnSync('apt-get', ['update', '-qq'], options);
        spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], options);
        if (findChromium()) return true;
    }
    console.error(
        'This command needs Chromium. Install it (Debian, Ubuntu: "sudo apt-get install chromium"; ' +
            'others: https://www.chromium.org/getting-involved/download-chromium/), or name the program in CHROMIUM.',
    );
    return false;
};
