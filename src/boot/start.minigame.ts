import 'zu_sys/code_adapter/index.minigame';
import { RenderLauncher } from 'zu_sys/render/render_launcher.canvas';
import { FileSys } from 'zu_sys/wx/filesys.minigame';
import { quieten } from './quiet';
import { canvasSettings } from './settings.canvas';
import { tryToStart } from './try_to_start';
import { offerUpdate } from './update.minigame';
import { findVersion } from './versions.minigame';
import { startGame } from './winit';

/** Interval at which the game requests a garbage collection from the host. */
const GC_INTERVAL_MS = 1500;

const MiB = 1024 * 1024;

/** Settings from the package's entry script. */
interface Entry {
    domains: string[];
    /** Packages that the host loads one by one; empty if the entry script has loaded all of them. */
    subpackages: { name: string; root: string }[];
}

const settings = ({ domains, subpackages }: Entry) => ({
    ...canvasSettings(domains),
    platform: { minigame: { MaxMainAllSize: 40 * MiB, MaxMainCfgSize: 10 * MiB, subpackages } },
    platform_type: 'minigame',
});

const start = async () => {
    const given = window.winit.env as Entry & Record<string, unknown>;
    const env = { ...settings(given), ...given, bar_info: { systemInfo: wx.getSystemInfoSync() } };
    if (!RenderLauncher.webgldemo) RenderLauncher.active(env.load_bar.canvas, 'progress', env.load_bar);
    FileSys.init();
    if (!env.debug) quieten();
    return startGame(env, findVersion, undefined, offerUpdate);
};

setInterval(() => wx.triggerGC(), GC_INTERVAL_MS);
tryToStart(start);
