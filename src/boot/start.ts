import { readUserAgent } from 'zu_sys/native/base/system_info';
import { screenSize } from 'zu_sys/render/frame';
import { makeEnv } from '../game_env';
import { readDevice } from './device';
import { quieten } from './quiet';
import { followWindow, whenVisible } from './resize';
import { serverOf } from './server';
import { tryToStart } from './try_to_start';
import { findVersion } from './versions';
import { startGame } from './winit';

const barColors = { text_color: '#7B5A3D', bar_bgcolor: '#ECD9B4', bar_color: '#FFBD2B' };

/** Returns the settings for browsers, in addition to the common ones. */
const browserSettings = (domains = [location.origin]) => ({
    // Scripts are downloaded like all other files, and cached for the next start.
    cfg_suffixs: ['js'],
    ...serverOf(domains),
    platform_type: 'browser',
    device: { type: readUserAgent(navigator.userAgent).device, screen: screenSize() },
    load_bar: barColors,
    load_text: '校门马上就开……',
    next_load_text: '同学们正在赶来……',
});

const start = async () => {
    await whenVisible();
    const { env: given, benchmark } = window.winit;
    const common = makeEnv(document.querySelector('canvas'));
    const own = browserSettings(given?.domains as string[] | undefined);
    const cfg_suffixs = [...common.cfg_suffixs, ...own.cfg_suffixs];
    const env = { ...common, ...own, cfg_suffixs, ...given };
    if (!env.debug) quieten();
    // Measures the device only after the request for the version has been sent.
    const measured = Promise.resolve().then(async () => {
        const { benchLevelTest, antialias } = await readDevice(benchmark);
        return { benchLevelTest, antialias, ...given };
    });
    const isRunning = await startGame(env, findVersion, measured);
    if (isRunning) followWindow();
    return isRunning;
};

tryToStart(start);
