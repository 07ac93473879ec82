import { parseArgs } from 'node:util';
import { makers } from '../build/makers';
import { startMakers } from '../build/run';
import { packMinigame } from './pack';

const { values } = parseArgs({
    options: {
        host: { type: 'string', default: 'minigame' },
        site: { type: 'string', default: 'dist-minigame' },
        /** Where the game finds its files and players. */
        server: { type: 'string', default: 'http://127.0.0.1:8080' },
    },
});

const own = { name: 'minigame', module: 'tools/hosts/minigame.ts', reads: ['src', 'content', 'package-lock.json'] };
const shared = makers.filter(({ name }) => ['pictures', 'widgets'].includes(name));
const results = await Promise.all(startMakers([...shared, own]).map(({ made }) => made));
for (const { name, error, warnings } of results) {
    if (error) console.error(`✗ ${name}: ${error}`);
    for (const warning of warnings) console.error(`! ${warning}`);
}
if (results.some(({ error }) => error)) process.exit(1);
await packMinigame(
    results.flatMap(({ folder }) => folder ?? []),
    values.site,
    values.server,
);
