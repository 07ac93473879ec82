import 'zu_sys/code_adapter/index_init.windows';
import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';
import { main } from 'zu_sys/setup/main';
import { testBenchLevel } from './benchmark';
import { quieten } from './quiet';
import { canvasSettings } from './settings.canvas';
import { tryToStart } from './try_to_start';
import { findVersion } from './versions';

const settings = (domains: string[]) => {
    const common = canvasSettings(domains);
    return { ...common, cfg_suffixs: [...common.cfg_suffixs, 'js'], platform_type: 'windows' };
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
    return main({ ...env, version, benchLevelTest }, list);
};

tryToStart(start);
