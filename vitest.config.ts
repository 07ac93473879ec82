import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

// The game's modules import each other by their run-time names, which tsconfig.json maps to folders.
const paths: Record<string, string[]> = JSON.parse(readFileSync('tsconfig.json', 'utf8')).compilerOptions.paths;
const alias = Object.entries(paths).map(([name, [folder]]) => ({
    find: new RegExp(`^${name.replace('/*', '/')}`),
    replacement: `${resolve(folder.replace('/*', ''))}/`,
}));

export default defineConfig({
    resolve: { alias },
    test: {
        // Hides the messages of the 3D engine, such as its greeting.
        onConsoleLog: (text) => !text.startsWith('BJS - '),
        // On a busy machine, an expected change can take several seconds.
        expect: { poll: { timeout: 15000 } },
        projects: [
            {
                extends: true,
                test: {
                    name: 'units',
                    include: ['{src,content,server,tools}/**/*.test.ts'],
                    environment: 'node',
                    // Some tests simulate whole school days, which takes long on a busy machine.
                    testTimeout: 120000,
                    hookTimeout: 120000,
                },
            },
            {
                extends: true,
                test: {
                    name: 'browser',
                    include: ['tests/**/*.test.ts'],
                    globalSetup: 'tests/setup.ts',
                    environment: 'node',
                    // Limits the load: each file opens its own browser, which draws 3D graphics on the CPU.
                    maxWorkers: 3,
                    sequence: { groupOrder: 1 },
                    testTimeout: 120000,
                    hookTimeout: 120000,
                },
            },
        ],
    },
});
