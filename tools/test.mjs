import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { installChromium, installPackages } from './install.mjs';

const colors = process.stdout.isTTY ? 'force' : 'off';
const report = '.cache/tests.json';
const vitest = 'node_modules/vitest/vitest.mjs';
const filters = process.argv.slice(2);

/**
 * Matches the temp folders that Chromium can use. It creates a socket there, whose path is limited to 108 bytes. It
 * also loses the data of pages if the path isn't ASCII and the system's locale isn't UTF-8, except on Windows.
 */
const USABLE_TEMP_FOLDER = process.platform === 'win32' ? /^.{1,55}$/ : /^[ -~]{1,55}$/;

const run = (tool, ...args) => spawnSync(process.execPath, [tool, ...args], { stdio: 'inherit' }).status === 0;

const check = (title, ...command) => {
    const start = Date.now();
    const isGood = run(...command);
    console.log(`${isGood ? '✓' : '✗'} ${title} (${((Date.now() - start) / 1000).toFixed(1)} s)`);
    return isGood;
};

/** Returns the numbers of passed and failed tests. A test file that can't be loaded counts as one failure. */
const readReport = () => {
    try {
        const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'));
        const broken = testResults.filter(
            ({ status, assertionResults }) => status === 'failed' && !assertionResults.length,
        );
        return { passed: numPassedTests, failed: numFailedTests + broken.length };
    } catch {
        return { passed: 0, failed: 1 };
    }
};

/** Ends the run if the arguments select no test file, before the other checks take their time. */
const checkFilters = () => {
    if (!filters.length) return;
    const options = { encoding: 'utf8', stdio: ['ignore', 'pipe', 'inherit'] };
    const { status, stdout } = spawnSync(process.execPath, [vitest, 'list', '--filesOnly', ...filters], options);
    if (status === 0 && stdout.trim()) return;
    if (status === 0) console.error(`No test file matches "${filters.join(' ')}".`);
    process.exit(1);
};

/** Gives the tests an empty temp folder, unless Chromium can't use it. The next run removes what they leave behind. */
const useOwnTempFolder = () => {
    const folder = resolve('.cache/tmp');
    rmSync(folder, { recursive: true, force: true });
    if (!USABLE_TEMP_FOLDER.test(folder)) return;
    mkdirSync(folder, { recursive: true });
    for (const name of ['TMPDIR', 'TEMP', 'TMP']) process.env[name] = folder;
};

installPackages();
checkFilters();
useOwnTempFolder();
const checks = [
    installChromium(),
    check('types', 'node_modules/typescript/bin/tsc', '--noEmit'),
    check('lint', 'node_modules/@biomejs/biome/bin/biome', 'ci', '--diagnostic-level=error', `--colors=${colors}`),
    check('build', 'node_modules/tsx/dist/cli.mjs', 'tools/build/main.ts'),
];

mkdirSync('.cache', { recursive: true });
rmSync(report, { force: true });
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
const isGood = run(vitest, 'run', ...reporters, ...filters);

const tests = readReport();
const badChecks = checks.filter((isFine) => !isFine).length;
const passed = tests.passed + checks.length - badChecks;
const failed = Math.max(tests.failed, isGood ? 0 : 1) + badChecks;
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);
