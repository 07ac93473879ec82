import { spawnSync } from 'node:child_process';
import { installPackages } from './install.mjs';

// Installs missing packages, then runs a TypeScript file with its arguments: node tools/run.mjs tools/bench/main.ts sim
installPackages();
const args = ['--import', 'tsx', ...process.argv.slice(2)];
process.exit(spawnSync(process.execPath, args, { stdio: 'inherit' }).status ?? 1);
