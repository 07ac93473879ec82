import { RestoreSingle } from 'zu_common/scene/component/cmd_save_c';
import { type CmdLog, CmdRecord, FrameTime, PauseSingle, RecordLoadCmd } from 'zu_common/scene/single/global';
import {
    findRecordedStores,
    type LogEntry,
    type Recorded,
    type RecordedStore,
    readLog,
    recordedIn,
    writeEntry,
} from 'zu_common/scene/util/command_log';
import { reportFault } from 'zu_common/scene/util/fault';
import { findDispatchers, runFramesTo } from 'zu_common/scene/util/run_frame';
import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { listenModify, type ModifyEvent, type Single, type World, write } from 'zu_utils/util/ecs';

const MODULE = 'zu_common/scene/system/cmd_record_sys';

function logInfo(...what: [unknown, ...unknown[]]) {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(...what);
}

/** Writes recorded changes into their stores again. */
export class RecordPlayer {
    readonly stores: RecordedStore[];
    private readonly frame: FrameTime;

    constructor(world: World, keys: string[]) {
        this.stores = findRecordedStores(world, keys);
        this.frame = world.single(FrameTime);
    }

    /** Replays a log that was recorded without frame numbers. */
    play(count: number, reader: BonBuffer) {
        logInfo('record size2', count);
        for (let i = 0; i < count; i++) {
            const store = this.stores[reader.readInt() - 1];
            this.apply(store, reader.readInt(), reader);
        }
    }

    /** Replays one change as if a frame had written it: by default, such changes aren't recorded. */
    apply(store: RecordedStore, entity: number, reader: BonBuffer) {
        const { frame } = this;
        const { running } = frame;
        const target = recordedIn(store, entity);
        if (!target) throw new Error(`the store has no entity ${entity}`);
        frame.running = true;
        try {
            target.bonDecode(reader);
        } finally {
            frame.running = running;
        }
    }
}

/**
 * Records the player's commands: the changes made between frames to the stores that `cmdArr` names. By default, what a
 * frame writes isn't recorded, since the replayed frame writes it again.
 */
export class CmdRecordSys {
    declare player: RecordPlayer;
    /** Whether the log has to be saved. */
    changed = false;

    constructor(
        readonly cmdArr: string[],
        readonly send: (frameCount: number, record: CmdRecord) => void,
        /**
         * Whether changes made by frames are recorded too. Such a log contains no frame numbers and can only be
         * replayed by `RecordPlayer.play`.
         */
        readonly frameRunningRecord = false,
    ) {}

    setup(world: World) {
        const frame = world.single(FrameTime);
        const pause = world.single(PauseSingle);
        const record = world.single(CmdRecord);
        const { frameRunningRecord } = this;
        this.player = new RecordPlayer(world, this.cmdArr);
        this.player.stores.forEach((store, index) => {
            store.addModifyListener(({ id = 0 }) => {
                if (frame.running && !frameRunningRecord) return;
                const given = frameRunningRecord ? undefined : frame.count;
                this.append(record, given, index + 1, id, recordedIn(store, id));
                // During a pause, no frame saves the log, but the player may leave the game: saves it immediately. Runs
                // as a microtask, so that the log includes whatever else the command writes.
                if (pause.isPause) queueMicrotask(() => this.saveLog(frame.count, record));
            });
        });
    }

    @write(FrameTime, CmdRecord, RestoreSingle)
    run(_world: World, [frame, record, restore]: [Single<FrameTime>, Single<CmdRecord>, Single<RestoreSingle>]) {
        if (!restore.data.runing) this.saveLog(frame.data.count, record.data);
    }

    private saveLog(frameCount: number, record: CmdRecord) {
        if (!this.changed) return;
        this.changed = false;
        this.send(frameCount, record);
    }

    private append(
        record: CmdRecord,
        frameCount: number | undefined,
        store: number,
        id: number,
        value: Recorded | undefined,
    ) {
        if (!value) return;
        try {
            writeEntry(record, frameCount, store, id, value);
            this.changed = true;
        } catch (error) {
            reportFault(`recording of ${this.cmdArr[store - 1]}`, error);
        }
    }
}

/** Replays a command log after its snapshot was loaded, up to the frame `saveFram`. */
export class RestoreSys {
    private replays = false;
    declare private world: World;

    constructor(private readonly moveToBackup?: (log: CmdLog) => void) {}

    setup(world: World) {
        this.world = world;
    }

    @write(FrameTime, CmdRecord, RestoreSingle)
    run(_world: World, [, , { data: restore }]: [unknown, unknown, Single<RestoreSingle>]) {
        if (restore.runing && !this.replays) restore.runing = false;
    }

    /** Marks a replayed log as changed, so that it is saved again in the first frame after the replay. */
    @listenModify(RestoreSingle)
    @write(CmdRecord)
    restor(_event: ModifyEvent, _world: World, [{ data: record }]: [Single<CmdRecord>]) {
        this.recorder.changed ||= record.count > 0;
    }

    @listenModify(RecordLoadCmd)
    @write(RestoreSingle, FrameTime, RecordLoadCmd, CmdRecord)
    loadCmd(
        _event: ModifyEvent,
        world: World,
        [{ data: restore }, { data: frame }, { data: load }, { data: record }]: [
            Single<RestoreSingle>,
            Single<FrameTime>,
            Single<RecordLoadCmd>,
            Single<CmdRecord>,
        ],
    ) {
        restore.runing = true;
        const log = load.data;
        if (!log || log.saveFram < 1) return;
        const entries = this.read(log, frame.count);
        if (!entries) return;
        const start = entries[0]?.start ?? log.bin.length;
        record.count = entries.length;
        record.bon = new BonBuffer(log.bin.slice(start));
        logInfo('cmdount', entries.length);
        if (entries.length > 0) logInfo('loadCmd', entries[0].frame);

        this.replays = true;
        const began = now();
        const dispatchers = findDispatchers(world);
        const reader = new BonBuffer(log.bin);
        for (const entry of entries) {
            runFramesTo(frame, dispatchers, entry.frame);
            this.apply(entry, reader);
        }
        runFramesTo(frame, dispatchers, log.saveFram);
        this.replays = false;
        const end = now();
        logInfo('runfram:', log.saveFram, ',time:', end - log.saveTime, ',useTime:', end - began);
    }

    private get recorder() {
        return this.world.fetchSys('CmdRecordSys') as CmdRecordSys;
    }

    /** Returns the entries that the snapshot doesn't include, or undefined if the log is damaged. */
    private read(log: CmdLog, frameCount: number): LogEntry[] | undefined {
        try {
            return readLog(log, this.recorder.player.stores, frameCount).filter(({ frame }) => frame >= frameCount);
        } catch (error) {
            reportFault('reading of the command log', error);
            this.moveToBackup?.(log);
            return undefined;
        }
    }

    private apply({ store, entity, value, frame }: LogEntry, reader: BonBuffer) {
        logInfo('loadCmd1', frame);
        reader.head = value;
        try {
            this.recorder.player.apply(store, entity, reader);
        } catch (error) {
            reportFault(`command of frame ${frame}`, error);
        }
    }
}
