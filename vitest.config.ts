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
    test: { include: ['{src,content,server,tools}/**/*.test.ts'], environment: 'node' },
});
