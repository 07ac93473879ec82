import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { closeBrowser, openGame, serveGame } from '../../tests/game';
import { type Figures, measurements } from './measure';

const [wanted = ''] = process.argv.slice(2);

const files = readdirSync('bench').filter((name) => name.endsWith('.ts'));
const chosen = files.filter((name) => name.includes(wanted));
if (!chosen.length) {
    console.error(
        `There is no bench "${wanted}", but ${files.map((name) => name.slice(0, -'.ts'.length)).join(', ')}.`,
    );
    process.exit(1);
}
for (const file of chosen) {
    await import(pathToFileURL(resolve('bench', file)).href);
}

const server = measurements.some(({ play }) => play) ? await serveGame() : undefined;
for (const { name, run, play } of measurements) {
    let figures: Figures;
    if (play) {
        const game = await openGame();
        figures = await play(game);
        await game.close();
    } else figures = await run();
    const text = Object.entries(figures).map(([unit, value]) => `${value} ${unit}`);
    console.log(`${name}: ${text.join(', ')}`);
}
await closeBrowser();
await server?.stop();
