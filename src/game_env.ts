/** Hash of the page's address: empty, "#debug", or "#debug-prepared" to begin a school in its second term. */
const mode = () => globalThis.location?.hash ?? '';
/**
 * Matches by prefix, so "#debug-prepared" counts as debug too: it gives `debug` true, `new_school`
 * false, the lower log levels and 'debug.depend'. With "#debug" alone, `new_school` stays true. An
 * empty hash, or a host without `location`, gives `debug` false, `new_school` true, level 4 for
 * both patterns and 'release.depend'. Case matters: "#Debug" is not debug. The hash is read again
 * at each call, but `makeEnv` stores the results, so a later change of the hash doesn't alter
 * settings that were already made. A new mode whose name begins with "#debug" would switch all of
 * this on as well.
 */
const isDebug = () => mode().startsWith('#debug');

/** Minimum log level by module pattern: 1 is debug, 2 info, 4 error. */
const logLevels = () => (isDebug() ? { 'zu_*/**': 2, 'app_*/**': 1 } : { 'zu_*/**': 4, 'app_*/**': 4 });

/** Settings for all hosts. Each host adds its own. */
export const makeEnv = (canvas: HTMLCanvasElement | null) => ({
    debug: isDebug(),
    new_school: mode() !== '#debug-prepared',
    log: logLevels(),
    exe: 'zuAssetsPath' in globalThis,
    platform: {},
    name: 'school-preview2',
    version_no: '1.0.5',
    catch: true,
    app_id: 'school',
    img_zoom: 1,
    design_size: { width: 1024, height: 1920 },
    max_extend: 100,
    gpu_performance: [0.7, 1.0, 1.0],
    rotate_fit: true,
    show_rect: { top: 0, left: 0, bottom: 0, right: 0 },
    root_path: '/',
    batch_path: '/batch?',
    start_time: Date.now(),
    code_suffixs: [] as string[],
    cfg_suffixs: ['widcfg', 'dcss', 'kcss', 'imgcfg', 'jcfg'],
    res_suffixs: [
        ...[
            'wasm',
            'rjson',
            'atlas',
            'webp',
            'gif',
            'svg',
            'gltf',
            'ani',
            'bin',
            'geo',
            'mgeo',
            'sklai',
            'json',
            'ktx',
        ],
    ],
    obj_suffixs: [
        ...['png', 'jpg', 'jpeg', 'wav', 'mp3', 'aac', 'webm', 'mp4', 'ogg', 'm3u8'],
        ...['ttf', 'TTF', 'otf', 'woff', 'woff2'],
    ],
    res_timeout: 20000,
    res_cache_size: 1024,
    res_cache_max_size: 5242880,
    res_cache_total_size: 62914560,
    imm_load_suffixs: ['struct'],
    version_path: 'game.version',
    user_agent: globalThis.navigator?.userAgent,
    mobile_asset_path: 'dst',
    asset_depend_path: isDebug() ? 'debug.depend' : 'release.depend',
    load: ['zu_gui/', 'zu_utils/', 'psd/'],
    exec: [
        ['zu_utils/main', 'init_zu_utils'],
        ['zu_gui/main', 'init', canvas, 64 * 1024 * 1024],
    ],
    next_load: ['zu_common/', 'zu_pt/', 'app_a/'],
    next_exec: [['app_a/util/setup', 'init']],
    last_load: ['zu_babylon/', 'app_b/', 'app_c/'],
});
