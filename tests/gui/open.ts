/*
 * Bundles a test script in memory and opens it in the browser, answering the page's requests
 * itself with the HTML, the script or a file found from the working directory. `openGame` sets up
 * these routes before it opens the address, so the host need not exist.
 */
import { existsSync } from 'node:fs';
import { build } from 'esbuild';
import { openGame, type View } from '../game';

const html = (script: string) => `<!doctype html>
<meta charset="utf-8"><link rel="icon" href="data:,">
<style>body { margin: 0 } canvas { display: block }</style>
<canvas></canvas><script type="module" src="${script}"></script>`;

/** Opens a page with one canvas and the given script, without any server: files come from the repository. */
export async function openPage(script: string, view: View = {}) {
    // The page scripts use top-level `await`, which esbuild accepts only for the format "esm" and
    // a target of es2022 or later.
    const { outputFiles } = await build({
        entryPoints: [script],
        bundle: true,
        format: 'esm',
        target: 'es2022',
        write: false,
        logLevel: 'warning',
    });
    const game = await openGame({
        address: 'http://gui.test',
        ...view,
        before: (page) =>
            page.route('**/*', (route) => {
                const { pathname } = new URL(route.request().url());
                if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: html('/page.js') });
                if (pathname === '/page.js') {
                    return route.fulfill({ contentType: 'text/javascript', body: outputFiles[0].text });
                }
                const path = pathname.slice(1);
                return existsSync(path) ? route.fulfill({ path }) : route.fulfill({ status: 404, body: '' });
            }),
    });
    // The script must set `window.ready` as its last step, since the page may count as loaded
    // while fonts are still awaited.
    await game.page.waitForFunction('window.ready');
    return game;
}
