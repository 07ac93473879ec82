/*
 * Opens one screen of the game in a browser page and saves a picture of it. It serves the game
 * unless an address is given, adds screens from another folder if asked, starts a school for their
 * data and then shows the screen. Loading, images, a fixed time and three frames are awaited in
 * turn before the picture, and everything is closed afterwards.
 */
import { parseArgs } from 'node:util';
import { closeBrowser, openGame, serveGame } from '../../tests/game';
import { addSchool, addScreens, openScreens, showScreen } from './screens_page';

const usage = `Shows a screen as the game does, and saves a picture of it:
  npx tsx tools/widgets/show.ts app_a-widget-tips-tips '{"text": "你好"}' /tmp/tips.png
  --wait 500    milliseconds until the picture is taken
  --from tests/screens    a folder with screens that are no part of the game
  --address     of a game that is being served already (npm start); otherwise one is built`;

const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: { wait: { type: 'string', default: '500' }, address: { type: 'string' }, from: { type: 'string' } },
});
const [name, props = '{}', file = `.cache/seen/${name}.png`] = positionals;
if (!name) {
    console.log(usage);
    process.exit(1);
}

/** Waits for three frames. On a busy machine, the page may still show an old one. */
const drawAgain = async () => {
    for (let frames = 0; frames < 3; frames++) await new Promise(requestAnimationFrame);
};

const server = values.address ? undefined : await serveGame();
const address = values.address ?? server?.address;
const game = await openScreens(openGame, { address, width: 1024, height: 1920 });
for (const problem of values.from ? await addScreens(game.page, values.from) : []) console.error(problem);
await addSchool(game.page);
// A screen that fails is recorded with the errors of the page, so the picture is still taken.
await showScreen(game.page, name, JSON.parse(props)).catch((error) => game.errors.push(String(error)));
await game.page.waitForLoadState('networkidle');
await game.page.evaluate(() =>
    _$zu
        .require('zu_gui/res/res_mgr')
        .waitForImages()
        .then(() => {}),
);
await game.page.waitForTimeout(Number(values.wait));
await game.page.evaluate(drawAgain);
console.log(await game.picture(file));
for (const error of game.errors) console.error(error);
// Setting the code instead of calling `process.exit` lets the lines below close the game, browser
// and server.
if (game.errors.length) process.exitCode = 1;
await game.close();
await closeBrowser();
await server?.stop();
