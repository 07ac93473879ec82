import 'zu_sys/code_adapter/index.minigame';
import { showNotice } from 'zu_sys/render/notice';
import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';
import { main } from 'zu_sys/setup/main';
import { FileSys } from 'zu_sys/wx/filesys.minigame';
import { makeEnv } from '../game_env';
import { quieten } from './quiet';
import { serverSettings } from './server.canvas';
import { findVersion } from './versions.minigame';

/** The host forgets to tidy up by itself while the game is busy. */
const tidyTime = 1500;

const MiB = 1024 * 1024;

/** What the package's entry says of itself. */
interface Entry {
    domains: string[];
    /** Those that the host brings in one by one; none when the entry has run all of them. */
    subpackages: { name: string; root: string }[];
}

const settings = ({ domains, subpackages }: Entry) => {
    const canvas = (globalThis as unknown as { canvas: HTMLCanvasElement }).canvas;
    const load_bar = { canvas, bgurl: 'zu_sys/ui_1.jpg' };
    return {
        ...makeEnv(canvas),
        ...serverSettings(domains),
        platform: { minigame: { MaxMainAllSize: 40 * MiB, MaxMainCfgSize: 20 * MiB, subpackages } },
        platform_type: 'minigame',
        load_bar,
        next_load_bar: load_bar,
        load_text: '',
        next_load_text: '',
    };
};

const start = async () => {
    const { winit } = window as unknown as { winit: { env: Entry & Record<string, unknown> } };
    const env = { ...settings(winit.env), ...winit.env };
    window.__isNew = true;
    if (!RenderLauncher.webgldemo) RenderLauncher.active(env.load_bar.canvas, 'progress', env.load_bar);
    FileSys.init();
    if (!env.debug) quieten();
    const { version, list } = await findVersion(env.name, env.domains, env.root_path, env.version_path);
    const isRunning = await main({ ...env, version }, list);
    if (!isRunning) showNotice('无法运行游戏', '缺少WebAssembly 的 支持，游戏无法运行');
};

const tryToStart = () =>
    start().catch((error) => {
        console.error('the game cannot start', error);
        showNotice('连不上学校', '请检查网络，再试一次', '再试一次', tryToStart);
    });

setInterval(() => wx.triggerGC(), tidyTime);
tryToStart();
