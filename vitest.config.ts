import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';

// The game's modules import each other by their run-time names; tsconfig.json says where each package lies.
const paths: Record<string, string[]> = JSON.parse(readFileSync('tsconfig.json', 'utf8')).compilerOptions.paths;
const alias = Object.entries(paths).map(([name, [folder]]) => ({
    find: new RegExp(`^${name.replace('/*', '/')}`),
    replacement: `${resolve(folder.replace('/*', ''))}/`,
}));

export default defineConfig({
    resolve: { alias },
    test: {
        // The 3D engine greets whoever opens it.
        onConsoleLog: (text) => !text.startsWith('BJS - '),
        // On a busy machine what takes a moment can take seconds.
        expect: { poll: { timeout: 15000 } },
        projects: [
            {
                extends: true,
                test: {
                    name: 'units',
                    include: ['{src,content,server,tools}/**/*.test.ts'],
                    environment: 'node',
                    // Whole school days fit into a second; a busy machine may take many.
                    testTimeout: 30000,
                    hookTimeout: 30000,
                },
            },
            {
                extends: true,
                test: {
                    name: 'browser',
                    include: ['tests/**/*.test.ts'],
                    globalSetup: 'tests/setup.ts',
                    environment: 'node',
                    // Each file has a browser of its own: more than three at once only wait for each other.
                    maxWorkers: 3,
                    sequence: { groupOrder: 1 },
                    testTimeout: 120000,
                    hookTimeout: 120000,
                },
            },
        ],
    },
});
