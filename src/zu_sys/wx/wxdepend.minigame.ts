import { getLoadSuffixInfo, SuffixType } from '../load/fileload_base';
import type { FileDependInfo } from '../util/depend';
import { FileSys } from './filesys.minigame';

/** State of a file in one of two places: the game's folder, or the host's temporary files. Flags can be combined. */
export enum EFileStatus {
    /** Another version of the file is stored. */
    HAS_CHANGE = 1,
    /** The file must be downloaded. */
    NEED_WRITE = 2,
    /** The current version of the file is stored. */
    CAN_USE = 4,
}

interface MainEntry {
    size: number;
    sign: string;
}

/** `path` is the host's path of the file, once `changeTempPath` has set it. */
interface TempEntry extends MainEntry {
    path: string;
}

type Ledger<T> = Record<string, T | undefined>;

const MiB = 1024 * 1024;
const WRITE_DELAY_MS = 200;

/** Files in the game's own folder. They count towards the quotas. */
let main: Ledger<MainEntry> = {};
/** Temporary files of the host, which it can delete at any time. */
let temp: Ledger<TempEntry> = {};
let isChanged = false;
let timer: ReturnType<typeof setTimeout> | undefined;

const quota = { all: 50 * MiB, resources: 20 * MiB };
const used = { all: 0, resources: 0 };
/** Space reserved for files that are being downloaded or written. */
const reserved = { all: 0, resources: 0 };
type Kind = keyof typeof used;

/**
 * Whether a file counts towards the quota of resources, such as images, models and sounds. This quota is smaller than
 * the total one, to leave space for the configuration.
 */
export const isResource = (path: string) => {
    const [, type] = getLoadSuffixInfo(path);
    return type === SuffixType.RES || type === SuffixType.OBJ;
};

const keyOf = (kind: Kind) => `${FileSys.projectName}${kind === 'all' ? '_dbSize' : '_dbResSize'}`;

const setUsed = (kind: Kind, size: number) => {
    used[kind] = Math.max(size, 0);
    try {
        localStorage.setItem(keyOf(kind), String(used[kind]));
    } catch (error) {
        // A phone can be too full for even this number. The game doesn't need it: the next start calculates it from the
        // ledger.
        console.warn('zu_sys, the size of the cached files cannot be stored', error);
    }
};

const isFree = (kind: Kind, size: number) => reserved[kind] + size + used[kind] < quota[kind];

const write = () => {
    if (!isChanged) return;
    FileSys.writeFileSync(WX_DEPEND_MGR.mainDependFilePath, JSON.stringify(main));
    isChanged = false;
};

const writeSafely = () => {
    timer = undefined;
    try {
        write();
    } catch (error) {
        // The next change retries this. If the game restarts first, it downloads the unlisted files again.
        console.warn('zu_sys, the list of cached files cannot be written', error);
    }
};

const isEntry = (entry?: Partial<MainEntry>) => Number.isFinite(entry?.size) && typeof entry?.sign === 'string';

/** Reads the ledger. Files whose entry is damaged count as missing. */
const readLedger = async (): Promise<Ledger<MainEntry>> => {
    const path = WX_DEPEND_MGR.mainDependFilePath;
    if (!FileSys.isFileExist(path)) return {};
    try {
        const found: Ledger<MainEntry> = JSON.parse(await FileSys.readFile<string>(path, 'utf8')) ?? {};
        return Object.fromEntries(Object.entries(found).filter(([, entry]) => isEntry(entry)));
    } catch {
        return {};
    }
};

/** Ledger of the cached files: where they are, and how much space they take. */
export const WX_DEPEND_MGR = {
    mainDependFilePath: '',

    async readDependFile() {
        main = await readLedger();
        temp = {};
        isChanged = false;
        WX_DEPEND_MGR.initMainSize();
    },

    initMain(map: Ledger<MainEntry>) {
        main = map;
    },

    initTemp(map: Ledger<TempEntry>) {
        temp = map;
    },

    get mainInfo() {
        return main;
    },

    get tempInfo() {
        return temp;
    },

    readMain: (path: string) => main[path],
    readTemp: (path: string) => temp[path],

    addMain({ path, size, sign }: FileDependInfo) {
        main[path] = { size, sign };
        isChanged = true;
    },

    addTemp({ path, size, sign }: FileDependInfo) {
        temp[path] = { path, size, sign };
    },

    changeTempPath({ path, size, sign }: FileDependInfo, hostPath: string) {
        temp[path] = { path: hostPath, size, sign };
    },

    deleteMain(path: string) {
        if (!main[path]) return;
        delete main[path];
        isChanged = true;
    },

    deleteTemp(path: string) {
        delete temp[path];
    },

    clearMain() {
        main = {};
        isChanged = true;
        write();
    },

    /** Writes the ledger after a delay, so that many changes are written together. */
    writeDepend(delay = WRITE_DELAY_MS) {
        if (timer === undefined) timer = setTimeout(writeSafely, delay);
    },

    /** Returns the `EFileStatus` flags of this file for the game's folder and for the host's temporary files. */
    check({ path, size, sign }: FileDependInfo, isResource: boolean): [main: number, temp: number] {
        const { HAS_CHANGE, NEED_WRITE, CAN_USE } = EFileStatus;
        const fits = (kind: Kind) => used[kind] + size <= quota[kind];
        const hasRoom = fits('all') && (!isResource || fits('resources'));
        const stored = main[path];
        if (stored?.sign === sign) return [CAN_USE, 0];
        if (stored) return hasRoom ? [HAS_CHANGE + NEED_WRITE, 0] : [HAS_CHANGE, NEED_WRITE];
        const temporary = temp[path];
        if (!temporary) return hasRoom ? [NEED_WRITE, 0] : [0, NEED_WRITE];
        if (temporary.sign !== sign) return [0, HAS_CHANGE];
        return [0, FileSys.isFileExist(temporary.path) ? CAN_USE : NEED_WRITE];
    },

    checkRequireMainSize: (size: number) => isFree('all', size),
    checkRequireMainResSize: (size: number) => isFree('all', size) && isFree('resources', size),

    requireMainSize(size: number) {
        if (!isFree('all', size)) return false;
        reserved.all += size;
        return true;
    },

    requireMainResSize(size: number) {
        if (!WX_DEPEND_MGR.checkRequireMainResSize(size)) return false;
        reserved.all += size;
        reserved.resources += size;
        return true;
    },

    returnMainSize(size: number) {
        reserved.all -= size;
    },

    returnMainResSize(size: number) {
        reserved.all -= size;
        reserved.resources -= size;
    },

    setMaxMainAllSize(size: number) {
        quota.all = size;
    },

    setMaxMainResSize(size: number) {
        quota.resources = size;
    },

    getMaxMainAllSize: () => quota.all,
    getMaxMainResSize: () => quota.resources,
    getUsedMainAllSize: () => used.all,
    readMainSize: () => used.all,
    getUsedMainResSize: () => used.resources,

    updateMainSize(delta: number, isResource: boolean) {
        setUsed('all', used.all + delta);
        if (isResource) setUsed('resources', used.resources + delta);
    },

    clearMainSize() {
        setUsed('all', 0);
        setUsed('resources', 0);
    },

    /** Calculates the used space from the ledger: a number that is stored separately could differ from it. */
    initMainSize() {
        const sizeOf = (paths: string[]) => paths.reduce((sum, path) => sum + main[path]!.size, 0);
        const paths = Object.keys(main);
        setUsed('all', sizeOf(paths));
        setUsed('resources', sizeOf(paths.filter(isResource)));
    },
};
