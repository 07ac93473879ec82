import { spawnSync } from 'node:child_process';
import { installPackages } from './install.mjs';

installPackages();
const args = ['--import', 'tsx', 'tools/bench/main.ts', ...process.argv.slice(2)];
process.exit(spawnSync(process.execPath, args, { stdio: 'inherit' }).status ?? 1);
