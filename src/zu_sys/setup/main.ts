import '../code_adapter/index_init';
import { BatchLoad } from '../load/batch_load';
import { setCfgHandler } from '../load/cfg_tools';
import { loadCodeFromBytes } from '../load/code_load';
import { setCodeObjSuffix } from '../load/fileload_base';
import { Load } from '../load/init';
import { ResCacheMap } from '../load/res_cache';
import { AppName, BenchLevel, getSystemInfo, type SystemInfo } from '../native/base/system_info';
import { HttpDownload } from '../net/http';
import { screenSize } from '../render/frame';
import { showNotice } from '../render/notice';
import { Depend, type DependEntry } from '../util/depend';
import { Env } from '../util/env';
import * as Log from '../util/log';
import { setImmSuffixs } from '../util/mod';
import { adaptive, type Size, selectCompressTexFormat } from '../util/screen_adapter';
import * as UTF8 from '../util/utf8';
import { runPhases } from './phases';
import { installReport, report } from './report';
import { restartOrRetry } from './restart';

type SizedSuffix = string | [suffix: string, cacheSize: number];

export interface Config {
    name: string;
    domains: string[];
    batch_path: string;
    log: Record<string, Log.LogLevel>;
    catch?: boolean;
    gpu_performance?: number | number[];
    version?: { depend: string; imageDepend?: Record<string, string> };
    benchLevelTest?: { cpu?: { count?: number; time?: number } };
    code_suffixs: string[];
    cfg_suffixs: string[];
    res_suffixs: SizedSuffix[];
    obj_suffixs: SizedSuffix[];
    res_cache_size: number;
    res_timeout: number;
    imm_load_suffixs?: string[];
    [key: string]: unknown;
}

const name = 'zu_sys/setup/main';
const scriptSuffix = 'js';
const LIST_TIMEOUT_MS = 10000;
const measuredLevels = [BenchLevel.Low, BenchLevel.Middle, BenchLevel.High];

/** Returns the device's speed from the number of benchmark loops. */
export const levelOfCount = (count: number, app: AppName) => {
    if (count < 0) return BenchLevel.Unkown;
    if (count < 2000) return BenchLevel.Low;
    return count < (app === AppName.Browser ? 3500 : 4200) ? BenchLevel.Middle : BenchLevel.High;
};

/** Returns the factor with which the resolution is multiplied on a device of this speed. */
export const gpuFactor = (setting: number | number[] | undefined, level: BenchLevel) => {
    const at = measuredLevels.indexOf(level);
    const factor = Array.isArray(setting) ? setting[at] : setting;
    return factor || 1;
};

/** Returns the zooms and texture formats in the names of the image lists, such as "img.60.astc". Always adds zoom 1. */
export const readImageOptions = (keys: string[]) => {
    const zooms = [1];
    const formats: string[] = [];
    for (const part of keys.flatMap((key) => key.split('.'))) {
        if (part === 'img' || part === 'thumb') continue;
        const percent = Number.parseInt(part, 10);
        if (Number.isNaN(percent)) formats.push(part);
        else if (percent > 0 && percent < 100) zooms.push(percent / 100);
    }
    return { zooms, formats };
};

const textureExtensions = () => {
    const canvas = document.querySelector('canvas');
    const options = { antialias: Env.get('antialias') ?? false, preserveDrawingBuffer: false };
    return (canvas?.getContext('webgl', options) as WebGLRenderingContext | null)?.getSupportedExtensions() ?? [];
};

/** Adds the images to the file list, in the size for this screen and the texture format for this device. */
const addImages = async (list: DependEntry[] = []): Promise<DependEntry[]> => {
    const lists = Env.get<Config['version']>('version')?.imageDepend;
    if (!lists) return list;
    const format = selectCompressTexFormat(textureExtensions(), Env.get('compressed_tex_formats'));
    Env.set('compressed_tex_format', format);
    const zoom = Env.get<number>('imgZoom');
    const path = lists[['img', zoom !== 1 && Math.round(zoom * 100), format].filter(Boolean).join('.')];
    if (!path) return list;
    if (Log.cc.info(name)) Log.log('use img version:', path);
    try {
        const bytes = await new HttpDownload(Env.get('domains'), Env.get('root_path') + path, LIST_TIMEOUT_MS).start();
        return [...list, ...JSON.parse(UTF8.utf8Decode(bytes))];
    } catch (error) {
        console.warn('zu_sys, the list of images could not be loaded', path, error);
        return list;
    }
};

const registerSuffixes = (config: Config) => {
    setCodeObjSuffix(config.code_suffixs, config.obj_suffixs);
    for (const suffix of config.cfg_suffixs) {
        setCfgHandler(suffix, suffix === scriptSuffix ? loadCodeFromBytes : null);
    }
    for (const entry of [...config.res_suffixs, ...config.obj_suffixs]) {
        const [suffix, size] = Array.isArray(entry) ? entry : [entry, config.res_cache_size];
        ResCacheMap.setResCache(suffix, config.res_timeout, size);
    }
};

const load = async ({ name, domains, batch_path }: Config) => {
    await Load.init(name, domains, batch_path);
    await runPhases();
};

/** Resolves when the game has started. Rejects if a step of the start fails; failed downloads are repeated instead. */
export const mainNext = async (config: Config, list: DependEntry[]): Promise<void> => {
    Depend.Init(list);
    Log.init(config.log);
    const loading = load(config);
    registerSuffixes(config);
    if (config.catch) installReport();
    await loading;
};

const showFailure = (config: Config) => (error: unknown) => {
    console.error('zu_sys, the game cannot start, reason = ', error);
    report(error);
    const reload = () => load(config).catch(showFailure(config));
    showNotice('学校还没准备好', '网络好像开小差了，请再试一次', '再试一次', () => restartOrRetry(reload));
};

/** Starts the game. Resolves with false on a device that can't run it. */
export const main = async (config: Config, list: DependEntry[]): Promise<boolean> => {
    Env.Init(config);
    const info = await getSystemInfo();
    if (info.benchLevel === BenchLevel.CantRun) {
        console.error("zu_sys/setp/main, Can't Run App, Miiss WebGL or WebAssembly");
        return false;
    }
    const cpu = config.benchLevelTest?.cpu;
    if (info.benchLevel === BenchLevel.Unkown && cpu) info.benchLevel = levelOfCount(cpu.count ?? 0, info.app);
    Env.set('gpu_performance_impl', gpuFactor(config.gpu_performance, info.benchLevel));
    Env.set('system_info', info);
    Env.set('timezone_offset', new Date().getTimezoneOffset());
    if (Log.cc.info(name)) Log.log('system_info', info);
    const { zooms, formats } = readImageOptions(Object.keys(config.version?.imageDepend ?? {}));
    Env.set('img_zoom_options', zooms);
    Env.set('compressed_tex_formats', formats);
    adaptive();
    setImmSuffixs(config.imm_load_suffixs ?? []);
    mainNext(config, await addImages(list)).catch(showFailure(config));
    return true;
};

const styleFile = /\.(dcss|widcfg)$/;

/**
 * Fits the game to a changed window. Resolves with null on hosts without a page, and with undefined if nothing has
 * changed. With `reload`, loads the styles for a new image size, and resolves with true if there are any. Otherwise
 * resolves with false.
 */
export const resetSize = async (reload = false): Promise<boolean | null | undefined> => {
    const info: SystemInfo = await getSystemInfo();
    const device = Env.get<{ screen: Size } | undefined>('device');
    if (!device) return null;
    const before = device.screen;
    device.screen = screenSize();
    Env.set('system_info', {
        ...Env.get<SystemInfo>('system_info'),
        ...info,
        benchLevel: Env.get('system_info').benchLevel,
    });
    const zoom = Env.get('imgZoom');
    adaptive();
    if (Env.get('imgZoom') === zoom) {
        const { width, height } = device.screen;
        return width === before.width && height === before.height ? undefined : false;
    }
    const images = await addImages();
    Depend.Extend(images);
    const styles = images.map(([path]) => path).filter((path) => styleFile.test(path));
    if (!reload || !styles.length) return false;
    await new BatchLoad(styles).start();
    return true;
};
