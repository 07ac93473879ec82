import 'zu_sys/code_adapter/index_init.windows';
import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';
import { testBenchLevel } from './benchmark';
import { quieten } from './quiet';
import { canvasSettings } from './settings.canvas';
import { tryToStart } from './try_to_start';
import { findVersion } from './versions';
import { startGame } from './winit';

const settings = (domains: string[]) => {
    const common = canvasSettings(domains);
    return { ...common, cfg_suffixs: [...common.cfg_suffixs, 'js'], platform_type: 'windows' };
};

const start = async () => {
    const { env: given, benchmark } = window.winit;
    const env = { ...settings(given!.domains as string[]), ...given };
    if (!env.debug) quieten();
    if (!RenderLauncher.webgldemo) RenderLauncher.active(env.load_bar.canvas, 'progress', env.load_bar);
    const measured = testBenchLevel(benchmark).catch((failed) => failed);
    return startGame(
        env,
        findVersion,
        measured.then((benchLevelTest) => ({ benchLevelTest })),
    );
};

tryToStart(start);
