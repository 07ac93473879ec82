import type { Page } from 'playwright-core';
import { encodeClassSheet } from 'zu_gui/engine/class_file';
import { makeEnv } from '../../src/game_env';
import type { Game, openGame, View } from '../../tests/game';
import { Pictures } from '../pictures/table';
import { makeWidgets } from './make';
import { describe } from './problems';
import { readSources } from './sources';

/** Complete fonts, so that new texts show before the build has renewed the game's fonts. */
const fonts = {
    'FZZZHONGJW--GB1-0': 'content/fonts/title.woff2',
    'SOURCEHANSANSK-MEDIUM': 'content/fonts/body.woff2',
    'regular-regular': 'content/fonts/body.woff2',
};

/** Runs in the page: opens the GUI with its fonts, but no school. */
async function openRoot(fonts: Record<string, string>) {
    document.getElementById('logo')?.remove();
    const faces = Object.entries(fonts).map(([family, file]) => new FontFace(family, `url(/${file})`));
    for (const face of await Promise.all(faces.map((one) => one.load()))) document.fonts.add(face);
    const need = _$zu.require;
    const gui = need('zu_gui/main');
    const { vdocument } = globalThis as unknown as { vdocument: unknown };
    need('app_a/util/default_style').setDefaultFont(vdocument);
    const { lookup } = need('zu_gui/widget/widget');
    gui.openRoot(lookup('app_a-root-root') ? 'app_a-root-root' : 'zu_gui-root-root');
}

const { next_load, last_load } = makeEnv(null);

/** Settings that load all packages together and open no school. */
const screensOnly = { new_school: false, next_load: [...next_load, ...last_load], next_exec: [['zu_gui/main', 'log']] };

/** Runs in the page: starts an invisible school in its second term, for screens that show its data. */
async function openSchool() {
    const need = _$zu.require;
    need('app_a/root/adaptation').AdaptationManage.setInfo();
    const { cellKeys, ...grid } = await (await fetch('/res_3d/griddata_new.json')).json();
    for (const cell of grid.cells) cell[3] = cellKeys[cell[3]];
    need('zu_common/hexmapruntime/hexutil').HexUtil.createGridFormatByJson(grid);
    await need('zu_common/store/store').initStore();
    await need('app_b/scene/start_school').startSchool();
}

export const addSchool = (page: Page) => page.evaluate(openSchool);

/** Opens a page with the game's packages and root widget, in which any screen can be shown. */
export async function openScreens(open: typeof openGame, view: View): Promise<Game> {
    const game = await open({
        ...view,
        before: async (page) => {
            await page.addInitScript((env) => Object.assign(window, { winit: { env } }), screensOnly);
            await page.route('**/content/fonts/*', (route) =>
                route.fulfill({ path: `.${new URL(route.request().url()).pathname}` }),
            );
            await view.before?.(page);
        },
    });
    const isReady = () => !document.querySelector('[zu]') && _$zu._modules.get('app_a/util/open')?.isDef;
    await game.page.waitForFunction(isReady);
    await game.page.evaluate(openRoot, fonts);
    return game;
}

export const showScreen = (page: Page, name: string, props?: unknown) =>
    page.evaluate(([screen, given]) => void _$zu.require('zu_gui/main').popNew(screen, given), [name, props] as const);

/** Adds screens from a folder outside the game to the page. Returns their problems. */
export async function addScreens(page: Page, folder: string): Promise<string[]> {
    const files = await page.evaluate(async () => (await fetch('/psd/combine_img.widcfg')).json());
    const pictures = new Pictures(files['psd/imgmap.cfg']);
    const { packages, problems } = makeWidgets([...readSources(), ...readSources(folder)], pictures);
    const name = folder.split('/')[0];
    const made = packages.get(name);
    if (made) {
        await page.addScriptTag({ content: made.templates.join('\n') });
        const texts = { widcfg: JSON.stringify(made.widgets), kcss: JSON.stringify(made.sheets) };
        await page.evaluate(
            async ([path, config, classes]) => {
                const { handleCfg } = _$zu.require('zu_sys/load/cfg_tools');
                const encoder = new TextEncoder();
                await handleCfg(`${path}/more.dcss`, new Uint8Array(classes), 'dcss');
                await handleCfg(`${path}/more.kcss`, encoder.encode(config.kcss), 'kcss');
                await handleCfg(`${path}/more.widcfg`, encoder.encode(config.widcfg), 'widcfg');
            },
            [name, texts, [...encodeClassSheet(made.classes)]] as const,
        );
    }
    return problems.list.map(describe).filter((problem) => problem.startsWith(folder));
}
