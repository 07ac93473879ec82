import { SavedCards } from 'app_a/struct/save.struct';
import { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { showNotice } from 'zu_sys/render/notice';
import { restart } from 'zu_sys/setup/restart';
import { now } from 'zu_utils/lang/time';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { arr } from 'zu_utils/serialization/record';
import { Single, type World } from 'zu_utils/util/ecs';
import { reportFailure } from 'zu_utils/util/failure';
import { reach } from 'zu_utils/util/reach';
import { SaveStore, UnreadableError } from './save_store';

const MODULE = 'app_a/cmd/data_con';

/** Keys of the stores in a snapshot. Existing saves depend on the order, so new keys go to the end. */
const NEED_SAVE_LIST = [
    'newBieStepStorC',
    'npcStoreC',
    'decorationStoreC',
    'currencyStoreC',
    'actionStoreC',
    'taskStoreC',
    'starStoreC',
    'stageStoreC',
    'rewardBuffC',
    'doubleProfitBuffC',
    'knowledgeC',
    'graduationC',
    'flyersC',
    'recruitListStoreC',
    'classroomBindC',
    'schoolLevelC',
    'schoolSkillC',
    'luckDrawInfoSingle',
    'marketMoneyC',
    'npcStoreBehaviorDataC',
    'npcStoreFreeDataC',
    'npcStoreSpecialStateC',
    'npcStorePositionC',
    'npcStoreMoodC',
    'stopClassC',
    'classStateC',
    'libraryBooksStorC',
    'globalSchoolState',
    'stuEnrollStoreC',
    'npcStoreAttrC',
    'npcStoreAchievementC',
    'acheveBindClassC',
    'rewardDueC',
];

/** Keys of the logged commands and stores. The log refers to them by their position in this list, counted from 1. */
const NEED_SAVE_CMD = [
    'newBieStepStorC',
    'saveCmd',
    'areaRoomUnlockCmd',
    'taskReceiveCmd',
    'facilitiesUnlockCmd',
    'recruitNpcCmd',
    'luckDrawCmdSingle',
    'rewardGetCmd',
    'skillCmd',
    'marketGetCmd',
    'doubleProfitCmd',
    'advertNpcCmd',
    'graduationCmd',
    'flyersEventCmdC',
    'appointNpcCmd',
    'refreshRecruitCmdC',
    'appointMasterCmdC',
    'refreshLuckDrawCmd',
    'unlockBookCmd',
    'specialUnlockBookCmd',
    'internetPrizeCmd',
    'purseCmd',
    'learnedCmd',
    'flyersGiftCmd',
    'rewardDueC',
    'recruitListStoreC',
];

/** Keys of the stores that are saved under `CARDS`, since they aren't registered yet when the snapshot is read. */
const NEED_SAVE_CARDS = ['cardInfoSingle', 'specialNpcC', 'graduationShowC', 'examReportC'];

const SNAPSHOT = 'snap';
const COMMANDS = 'cmdsave';
const OFFLINE = 'offline';
const CARDS = 'cards';
const SEED = 'seed';
/** Keys in the order in which they are written. Later ones build on earlier ones. */
const KEYS = [SEED, CARDS, SNAPSHOT, COMMANDS, OFFLINE];

/** Messages for the player about damaged values, by key. Damage to other values isn't reported to the player. */
const LOSSES: Record<string, string> = {
    [SNAPSHOT]: '旧的记录已经另外保存好，现在从新的学校开始。',
    [COMMANDS]: '最近的记录已经另外保存好，学校回到了早一些的时候。',
    [CARDS]: '卡册的记录已经另外保存好，现在从空的卡册开始。',
};
const UNSAVED = '存不下了！请清理一下手机空间，学校的进度才能继续保存';
const PENDING = '进度还没有存好，请先不要关掉游戏';
/** Shortest time between two notices about unsaved progress. */
const REMINDER_INTERVAL_MS = 30_000;
const FULL = ['手机没有空间了', '请清理一下手机空间，学校才能开门。', '再试一次'] as const;
/** Shown when writes hang, or fail for another reason than a lack of space. */
const WAITING = ['学校还没有存好', '进度还没有存到手机里。请先不要关掉游戏，不然会丢掉进度。', '知道了'] as const;
const NO_SPACE = ['学校记不住今天', '手机存不下了。请清理一下空间，不然关掉页面，进度就没有了。', '知道了'] as const;
const OPEN_ELSEWHERE = ['学校在别的窗口开门了', '为了不弄丢进度，这里先放假啦', '回到这里继续'] as const;

interface SavedSingle {
    bonEncode(buffer: BonBuffer): unknown;
    bonDecode(buffer: BonBuffer): unknown;
}

const store = new SaveStore('loc2', 'save2', KEYS, {
    unsaved: (hasNoRoom) => save_con.notifyUnsaved(hasNoRoom),
    full: () => save_con.notifyStorageFull(),
    openElsewhere: () => save_con.notifyOpenElsewhere(),
});

const albumList = arr(SavedCards);
/** Empty album of frame 0, used if none is stored. */
const NO_CARDS = new SavedCards({ saveFram: 0, data: new Uint8Array() });
/** Albums of the last snapshots. The older ones are needed if the newest snapshot can't be stored. */
let albums = [NO_CARDS];

function singlesOf(world: World, keys: readonly string[]): SavedSingle[] {
    return keys.flatMap((key) => {
        const single = world.fetchByKey(key);
        if (single instanceof Single) return [single.data as SavedSingle];
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`world not exist v: ${key}`);
        return [];
    });
}

/** Reused for all snapshots, since a new buffer would have to grow first. */
const snapshotBuffer = new BonBuffer();

/** Encodes the stores (`Single`) with these keys, after the frame number if there is one. */
function encode(world: World, keys: readonly string[], frame?: number): Uint8Array {
    snapshotBuffer.clear();
    if (frame !== undefined) snapshotBuffer.writeInt(frame);
    for (const single of singlesOf(world, keys)) single.bonEncode(snapshotBuffer);
    return snapshotBuffer.getBuffer().slice();
}

/**
 * Decodes the stores (`Single`) with these keys. Stores that are newer than the save come last, and keep their values.
 */
function decode(world: World, keys: readonly string[], reader: BonBuffer) {
    for (const single of singlesOf(world, keys)) if (reader.head < reader.tail) single.bonDecode(reader);
}

function writeAlbums() {
    const cards = new BonBuffer();
    albumList.write(cards, albums);
    store.write(CARDS, cards.getBuffer());
}

/** Whether the snapshot has lost its end: it has no checksum, although its album, written just before, has one. */
const isTruncated = (frame: number) =>
    store.checksummed.has(CARDS) && !store.checksummed.has(SNAPSHOT) && albums.at(-1)?.saveFram === frame;

/** Restores all stores, or none if one of them fails. */
function restore(world: World, snapshot: Uint8Array) {
    const reader = new BonBuffer(snapshot);
    const frame = reader.readInt();
    if (!(frame >= 0)) throw new Error(`the snapshot has the invalid frame ${frame}`);
    if (isTruncated(frame)) throw new Error(`the snapshot of frame ${frame} is truncated`);
    const initial = encode(world, NEED_SAVE_LIST);
    try {
        decode(world, NEED_SAVE_LIST, reader);
    } catch (error) {
        decode(world, NEED_SAVE_LIST, new BonBuffer(initial));
        throw error;
    }
    world.single(FrameTime).count = frame;
}

async function readBytes(key: string): Promise<Uint8Array> {
    const value = await store.read(key);
    return value instanceof Uint8Array ? value : new Uint8Array();
}

/** Returns the value of a key; undefined if it is missing or damaged. Moves a damaged value to a backup key. */
async function readValue<T>(key: string, read: (reader: BonBuffer) => T): Promise<T | undefined> {
    try {
        const bytes = await readBytes(key);
        return bytes.length > 0 ? read(new BonBuffer(bytes)) : undefined;
    } catch (error) {
        await discardDamaged(error, key);
        return undefined;
    }
}

/** Reports damaged values and moves them to backup keys. Rethrows an `UnreadableError`: the value may be intact. */
async function discardDamaged(error: unknown, ...keys: string[]) {
    if (error instanceof UnreadableError) throw error;
    reportFailure(`${MODULE}, ${keys}`, error);
    await moveToBackup(...keys);
}

/** Moves values to backup keys, and shows the player the message in `LOSSES` for the first key, if there is one. */
async function moveToBackup(...keys: string[]) {
    await store.moveToBackup(keys);
    const loss = LOSSES[keys[0]];
    if (loss) await save_con.notifyDamaged(loss);
}

const isOpen = () => {
    const opening = save_con.world?.fetchByKey('loginMainEndCmd');
    return opening instanceof Single && (opening.data as { state: boolean }).state;
};

let nextReminder = 0;

const toast = (text: string) => {
    reach('app_a/util/open')?.popTip('app_a-widget-tips-tips', { text });
};

/** Reads and writes the save of the school, and holds the world of the running school. */
export const save_con = {
    /** The world of the running school. */
    world: undefined as unknown as World,

    /** Whether the command log is saved on the device. */
    SINGLEALONG: true,
    NEED_SAVE_LIST,
    NEED_SAVE_CMD,

    initStore: () => store.open(),

    /**
     * Restores the last snapshot. If it is damaged, moves it to a backup key, notifies the player and restores
     * nothing, so that a new school begins. Rejects if the snapshot or its album can't be read but may be intact.
     */
    async readSnapShotFromFile(world: World): Promise<void> {
        await store.open();
        albums = (await readValue(CARDS, albumList.read)) ?? [NO_CARDS];
        try {
            const snapshot = await readBytes(SNAPSHOT);
            if (snapshot.length >= 4) restore(world, snapshot);
            // The album of frame 0 is removed only after a snapshot was stored. If it is missing, a snapshot is lost.
            else if (albums.every((album) => album.saveFram > 0)) throw new Error('the snapshot is missing');
        } catch (error) {
            albums = [NO_CARDS];
            await discardDamaged(error, SNAPSHOT, COMMANDS, OFFLINE, CARDS);
        }
    },

    /** Notifies the player of a damaged save. Resolves when the notice is closed, so that the start waits for it. */
    notifyDamaged: (loss: string) =>
        new Promise<void>((done) => {
            showNotice('学校的记录损坏了', loss, '进入学校', done);
        }),

    /**
     * Notifies the player that progress isn't saved. `hasNoRoom`: because the device is full. Does nothing before the
     * school is open.
     */
    notifyUnsaved(hasNoRoom: boolean) {
        if (!isOpen() || now() < nextReminder) return;
        const [title, text, label] = hasNoRoom ? NO_SPACE : WAITING;
        if (nextReminder) toast(hasNoRoom ? UNSAVED : PENDING);
        else showNotice(title, text, label);
        nextReminder = now() + REMINDER_INTERVAL_MS;
    },

    /** Notifies the player that the device is too full to open the save. No new school begins: a save may exist. */
    notifyStorageFull() {
        const [title, text, label] = FULL;
        showNotice(title, text, label, () => location.reload());
    },

    /** Stops the school because another window has opened it: progress here could no longer be saved. */
    notifyOpenElsewhere() {
        const frame = save_con.world?.single(FrameTime);
        if (frame) frame.maxCount = frame.count;
        const [title, text, label] = OPEN_ELSEWHERE;
        showNotice(title, text, label, () => restart(save_con.notifyOpenElsewhere));
    },

    bytesReadToCompents(world: World, reader: BonBuffer) {
        decode(world, NEED_SAVE_LIST, reader);
    },

    /** Restores the stores in `NEED_SAVE_CARDS`. They must be registered, and the log must not be replayed yet. */
    async restoreCards(world: World): Promise<void> {
        const frame = world.single(FrameTime).count;
        const album = albums.filter(({ saveFram }) => saveFram === frame).pop();
        if (!album?.data.length) return;
        try {
            decode(world, NEED_SAVE_CARDS, new BonBuffer(album.data));
        } catch (error) {
            await discardDamaged(error, CARDS);
        }
    },

    saveSnapShotToFile(world: World) {
        const frame = world.single(FrameTime).count;
        const snapshot = encode(world, NEED_SAVE_LIST, frame);
        albums = [...albums, new SavedCards({ saveFram: frame, data: encode(world, NEED_SAVE_CARDS) })];
        writeAlbums();
        store.write(SNAPSHOT, snapshot, () => {
            const isFirst = albums.some((album) => album.saveFram === 0);
            albums = albums.filter((album) => album.saveFram >= frame);
            // While the album of frame 0 is stored, a missing snapshot doesn't count as lost.
            if (isFirst) writeAlbums();
        });
    },

    /** Returns the command log, empty if there is none. */
    async readCmdListFromFile(): Promise<BonBuffer> {
        await store.open();
        return (await readValue(COMMANDS, (reader) => reader)) ?? new BonBuffer();
    },

    async saveCmdListToFile(writer: BonBuffer): Promise<void> {
        store.write(COMMANDS, writer.getBuffer().slice());
    },

    /** Moves a log that can't be replayed to a backup key. */
    setCmdListAside: () => moveToBackup(COMMANDS),

    /**
     * Returns when the school's money was last recorded, and the amount; `flag` is true if that was before `frame`.
     * Returns undefined if there is no readable record: the school then opens without a report of the time away.
     */
    readOffTimeAndMoney(frame: number) {
        return readValue(OFFLINE, (reader) => {
            const [time, fram, money] = [reader.readInt(), reader.readInt(), reader.readInt()];
            return { time, fram, money, flag: fram < frame };
        }).catch((error) => {
            reportFailure(`${MODULE}, ${OFFLINE}`, error);
            return undefined;
        });
    },

    saveOffTimeAndMoney(time: number, frame: number, money: number) {
        store.write(OFFLINE, new BonBuffer().writeInt(time).writeInt(frame).writeInt(money).getBuffer());
    },

    /** Returns the seed of the school's random generators: the time of the first start. */
    async getRandomSeed(): Promise<number> {
        const stored = await store.read(SEED);
        if (typeof stored === 'number' && stored !== 0) return stored;
        // The seed is written first. A log without seed and album is left over from a save that was cleared during the
        // game.
        if (albums.includes(NO_CARDS)) await store.moveToBackup([COMMANDS, OFFLINE]);
        const seed = now();
        store.write(SEED, seed);
        return seed;
    },
};
