import type * as Fonts from 'app_a/util/setup/fonts';
import type * as Gui from 'zu_gui/main';
import type * as System from 'zu_sys/index';
import type * as Loads from 'zu_sys/load/cfg_tools';
import type { DependEntry } from 'zu_sys/util/depend';
import { RES_FILE } from 'zu_utils/res/kinds';
import type * as Config from 'zu_utils/util/cfg';
import type { Edits } from '../edits';
import { isModelData, isPicture, isPoses, isSlow } from '../file_kinds';
import { prepareEdits } from './code';
import { game, replaceCached } from './game';
import { renewModels, renewPoses } from './models';
import { readPictures } from './pictures';
import {
    concernsScreens,
    forgetScreens,
    isRefreshedByRepaint,
    isStarting,
    paintLabels,
    paintScreens,
    screensOf,
} from './screens';
import { renewTables } from './tables';
import { UnusedChanges } from './unused';

/** Changes that a page must apply. The server sends null instead if the page must reload. */
export interface LiveUpdate {
    /** Signs of the changed files. The server refuses batch requests with the old ones. */
    signs: DependEntry[];
    files: DependEntry[];
    edits: Edits;
    /** Folders of packages with changed templates, styles or widget configuration. */
    screens: string[];
    /** Models whose geometry, transforms or animations may have changed. */
    models: string[];
}

/** Time within which a running game draws a few frames. */
const FRAME_WAIT_MS = 100;
/**
 * Playing time after which an unused change requires a reload. Some functions run only once per game second, which
 * takes longer on a busy machine.
 */
const USE_TIMEOUT_MS = 3000;
/**
 * Maximum time that one frame adds to the playing time: the game doesn't run during a slow frame or in a hidden page.
 */
const MAX_FRAME_MS = 120;
/** A start that takes longer counts as failed, and an edit may fix it. */
const START_TIMEOUT_MS = 60_000;

/** Unused changes since the page was opened. */
const unused = new UnusedChanges();
let lastUpdate = 0;

const pause = (time: number) => new Promise((done) => setTimeout(done, time));

/** Waits until the game has started or failed to start: an edit during the start would force a reload. */
const waitForStart = async () => {
    const rootNow = () =>
        _$zu._modules.get('zu_gui/main')?.isDef ? game<typeof Gui>('zu_gui/main').getRoot() : undefined;
    while (isStarting(rootNow()) && performance.now() < START_TIMEOUT_MS) await pause(FRAME_WAIT_MS);
};

const playFor = async (time: number) => {
    for (let played = 0, last = performance.now(); played < time; ) {
        await new Promise(requestAnimationFrame);
        played += Math.min(MAX_FRAME_MS, performance.now() - last);
        last = performance.now();
    }
};

const fetchFile = async ([path, , sign]: DependEntry): Promise<[string, Uint8Array]> => {
    const response = await fetch(`/${path}?${sign}`);
    if (!response.ok) throw new Error(`${path} could not be loaded`);
    return [path, new Uint8Array(await response.arrayBuffer())];
};

/** Runs `work` without waiting for idle time, to which the game defers module requests and the decoding of tables. */
const withoutIdleDelay = async (work: () => Promise<unknown>) => {
    const { exec } = _$zu;
    _$zu.exec = (func) => func();
    try {
        await work();
    } finally {
        _$zu.exec = exec;
    }
};

const loadFonts = (system: typeof System.ZUSYS, files: DependEntry[]) => {
    const { fonts } = game<typeof Fonts>('app_a/util/setup/fonts');
    const renewed = Object.entries(fonts).filter(([, font]) => files.some(([path]) => path === font));
    return Promise.all(renewed.map(([family, path]) => system.ResLoadTool.loadFont(path, { family })));
};

const applyModels = async (bytes: Map<string, Uint8Array>, models: string[]) => {
    for (const [path, file] of bytes) {
        await replaceCached(RES_FILE, path, () => file);
        if (isPoses(path)) renewPoses(file);
    }
    if (models.length) await renewModels(models);
};

const applyUpdate = async ({ signs, files, edits, screens, models }: LiveUpdate) => {
    // Cancels the check of the previous update, which would reload the page before this update is used.
    const turn = ++lastUpdate;
    const { ZUSYS } = game<typeof System>('zu_sys/index');
    ZUSYS.Depend.Extend(signs);
    await waitForStart();
    const root = game<typeof Gui>('zu_gui/main').getRoot();
    const { cfgMap, handleBinMap } = game<typeof Loads>('zu_sys/load/cfg_tools');
    if (!root || !screensOf(root).length) throw new Error('no screen is open');
    const changeCode = prepareEdits(edits, unused);
    ZUSYS.Depend.Extend(files);
    const bytes = new Map(await Promise.all(files.map(fetchFile)));
    for (const path of bytes.keys()) cfgMap.delete(path);
    const pick = (isWanted: (path: string) => boolean) => new Map([...bytes].filter(([path]) => isWanted(path)));
    const [pictures, tablesAndScreens] = [pick(isPicture), pick((path) => !isSlow(path))];
    // Loads slow files first, since the remaining ones must be replaced between two frames.
    await handleBinMap(pick(isSlow));
    const [showPictures] = await Promise.all([
        readPictures([...pictures.keys()], root.vdocument),
        applyModels(pick(isModelData), models),
        loadFonts(ZUSYS, files),
    ]);
    screens.forEach(forgetScreens);
    const takeIn = () => withoutIdleDelay(() => handleBinMap(tablesAndScreens));
    await renewTables(game<typeof Config>('zu_utils/util/cfg').cfgMgr, takeIn, unused);
    await showPictures();
    changeCode();
    const isForScreens = files.some(([path]) => !isModelData(path));
    if (!isForScreens) await pause(FRAME_WAIT_MS);
    if (isForScreens || unused.owners.some(concernsScreens)) {
        paintScreens(root);
        paintLabels();
        unused.useOwned(isRefreshedByRepaint(root));
    }
    checkUse(turn);
};

/** Reloads the page if a change is still unused after `USE_TIMEOUT_MS`: it may be needed only at the start. */
const checkUse = async (turn: number) => {
    if (!unused.isEmpty) await playFor(USE_TIMEOUT_MS);
    if (!unused.isEmpty && turn === lastUpdate) restart('nothing uses the changed code or data');
};

const restart = (reason: unknown) => {
    console.info('The page reloads:', reason);
    location.reload();
};

/** Runs immediately, even while an earlier update waits for the game to start: the start needs the new signs too. */
const updateSigns = ({ signs }: LiveUpdate) => {
    const system = 'zu_sys/index';
    if (_$zu._modules.get(system)?.isDef) game<typeof System>(system).ZUSYS.Depend.Extend(signs);
};

let work: Promise<unknown> = Promise.resolve();

new EventSource(`/changes?${document.currentScript!.dataset.version}`).onmessage = ({ data }) => {
    const update = JSON.parse(data) as LiveUpdate | null;
    if (update) {
        updateSigns(update);
        work = work.then(() => applyUpdate(update)).catch(restart);
    } else restart('too much has changed');
};
