import 'zu_sys/code_adapter/index_init.windows';
import { showNotice } from 'zu_sys/render/notice';
import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';
import { main } from 'zu_sys/setup/main';
import { makeEnv } from '../game_env';
import { testBenchLevel } from './benchmark';
import { quieten } from './quiet';
import { serverSettings } from './server.canvas';
import { findVersion } from './versions';

const settings = (domains: string[]) => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    const common = makeEnv(canvas);
    const load_bar = { canvas, bgurl: 'zu_sys/ui_1.jpg' };
    return {
        ...common,
        ...serverSettings(domains),
        cfg_suffixs: [...common.cfg_suffixs, 'js'],
        platform_type: 'windows',
        load_bar,
        next_load_bar: load_bar,
        load_text: '',
        next_load_text: '',
    };
};

const start = async () => {
    const { env: given, benchmark } = window.winit;
    const env = { ...settings(given!.domains as string[]), ...given };
    window.__isNew = true;
    if (!env.debug) quieten();
    if (!RenderLauncher.webgldemo) RenderLauncher.active(env.load_bar.canvas, 'progress', env.load_bar);
    const [{ version, list }, benchLevelTest] = await Promise.all([
        findVersion(env.name, env.domains, env.root_path, env.version_path),
        testBenchLevel(benchmark).catch((failed) => failed),
    ]);
    const isRunning = await main({ ...env, version, benchLevelTest }, list);
    if (!isRunning) showNotice('无法运行游戏', '缺少WebAssembly 的 支持，游戏无法运行');
};

const tryToStart = () =>
    start().catch((error) => {
        console.error('the game cannot start', error);
        showNotice('连不上学校', '请检查网络，再试一次', '再试一次', tryToStart);
    });

tryToStart();
