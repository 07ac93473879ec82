import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { installChromium, installPackages } from './install.mjs';

const report = '.cache/tests.json';

const run = (tool, ...args) => spawnSync(process.execPath, [tool, ...args], { stdio: 'inherit' }).status === 0;

const check = (title, ...command) => {
    const start = Date.now();
    const isGood = run(...command);
    console.log(`${isGood ? '✓' : '✗'} ${title} (${((Date.now() - start) / 1000).toFixed(1)} s)`);
    return isGood;
};

/** How the tests went; a run that broke off counts as a failure. */
const readReport = () => {
    try {
        const { numPassedTests, numFailedTests, numFailedTestSuites } = JSON.parse(readFileSync(report, 'utf8'));
        return { passed: numPassedTests, failed: numFailedTests || numFailedTestSuites };
    } catch {
        return { passed: 0, failed: 1 };
    }
};

installPackages();
const checks = [
    installChromium(),
    check('types', 'node_modules/typescript/bin/tsc', '--noEmit'),
    check('lint', 'node_modules/@biomejs/biome/bin/biome', 'ci', '--diagnostic-level=error'),
];

mkdirSync('.cache', { recursive: true });
rmSync(report, { force: true });
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
const isGood = run('node_modules/vitest/vitest.mjs', 'run', ...reporters, ...process.argv.slice(2));

const tests = readReport();
const badChecks = checks.filter((isFine) => !isFine).length;
const passed = tests.passed + checks.length - badChecks;
const failed = Math.max(tests.failed, isGood ? 0 : 1) + badChecks;
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);
