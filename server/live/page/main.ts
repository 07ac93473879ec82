import type * as Fonts from 'app_a/util/setup/fonts';
import type * as Gui from 'zu_gui/main';
import type * as System from 'zu_sys/index';
import type * as Loads from 'zu_sys/load/cfg_tools';
import type { DependEntry } from 'zu_sys/util/depend';
import { RES_FILE } from 'zu_utils/res/kinds';
import type * as Config from 'zu_utils/util/cfg';
import type { Edits } from '../edits';
import { isModelData, isPicture, isPoses, isSlow } from '../file_kinds';
import { takeCode } from './code';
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
import { Unused } from './unused';

/** What has changed since the last news; without it the page has to begin anew. */
export interface LiveUpdate {
    /** All that has changed, for whoever hasn't asked for it yet: the servers give out nothing under the old signs. */
    signs: DependEntry[];
    files: DependEntry[];
    edits: Edits;
    /** Folders of packages whose screens have other templates or styles. */
    screens: string[];
    /** Those whose parts have other shapes, places or clips. */
    models: string[];
}

/** The game has some work for each picture, and some for each second of its clock. */
const FRAME_WAIT_MS = 100;
const USE_TIMEOUT_MS = 1200;
/** While a picture takes longer than this, or the page is hidden, the game has no chance to use anything. */
const MAX_FRAME_MS = 120;
/** One that takes longer has failed without a word, and an edit may mend it. */
const START_TIMEOUT_MS = 60_000;

/** Of all changes since the page was opened. */
const unused = new Unused();
let lastUpdate = 0;

const pause = (time: number) => new Promise((done) => setTimeout(done, time));

/** Whoever took an edit in the middle of it would have to begin once more. */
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
    if (!response.ok) throw new Error(`${path} cannot be had`);
    return [path, new Uint8Array(await response.arrayBuffer())];
};

/** The game leaves modules and files to its idle time. Here somebody waits for them. */
const atOnce = async (work: () => Promise<unknown>) => {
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
    // From here on the wait for the last edit is over: it would take this one for unused.
    const turn = ++lastUpdate;
    const { ZUSYS } = game<typeof System>('zu_sys/index');
    ZUSYS.Depend.Extend(signs);
    await waitForStart();
    const root = game<typeof Gui>('zu_gui/main').getRoot();
    const { cfgMap, handleBinMap } = game<typeof Loads>('zu_sys/load/cfg_tools');
    if (!root || !screensOf(root).length) throw new Error('no screen is open');
    const changeCode = takeCode(edits, unused);
    ZUSYS.Depend.Extend(files);
    const bytes = new Map(await Promise.all(files.map(fetchFile)));
    for (const path of bytes.keys()) cfgMap.delete(path);
    const pick = (isWanted: (path: string) => boolean) => new Map([...bytes].filter(([path]) => isWanted(path)));
    const [pictures, tablesAndScreens] = [pick(isPicture), pick((path) => !isSlow(path))];
    // What takes its time comes first: all else has to change between two frames.
    await handleBinMap(pick(isSlow));
    const [showPictures] = await Promise.all([
        readPictures([...pictures.keys()], root.vdocument),
        applyModels(pick(isModelData), models),
        loadFonts(ZUSYS, files),
    ]);
    screens.forEach(forgetScreens);
    const takeIn = () => atOnce(() => handleBinMap(tablesAndScreens));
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

/** What the game doesn't use now did its work at the start. */
const checkUse = async (turn: number) => {
    if (!unused.isEmpty) await playFor(USE_TIMEOUT_MS);
    if (!unused.isEmpty && turn === lastUpdate) restart('nothing on the screen uses what has changed');
};

const restart = (reason: unknown) => {
    console.info('The page begins anew:', reason);
    location.reload();
};

/** At once, also while an earlier edit waits for the start to end: that fetches files, too. */
const updateSigns = ({ signs }: LiveUpdate) => {
    const system = 'zu_sys/index';
    if (_$zu._modules.get(system)?.isDef) game<typeof System>(system).ZUSYS.Depend.Extend(signs);
};

let work: Promise<unknown> = Promise.resolve();

new EventSource(`/changes?${document.currentScript!.dataset.version}`).onmessage = ({ data }) => {
    const news = JSON.parse(data) as LiveUpdate | null;
    if (news) {
        updateSigns(news);
        work = work.then(() => applyUpdate(news)).catch(restart);
    } else restart('too much has changed');
};
