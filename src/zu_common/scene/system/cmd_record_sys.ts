import { RestoreSingle } from 'zu_common/scene/component/cmd_save_c';
import { type CmdLog, CmdRecord, FrameTime, PauseSingle, RecordLoadCmd } from 'zu_common/scene/single/global';
import {
    findRecordedStores,
    type LogEntry,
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

/**
 * Records what is written between frames: that is what the player has commanded. What a frame writes isn't recorded,
 * since the same frame will write it again when the log is replayed.
 */
export class CmdRecordSys {
    stores: RecordedStore[] = [];
    private changed = false;

    constructor(
        readonly cmdArr: string[],
        readonly send: (frameCount: number, record: CmdRecord) => void,
    ) {}

    setup(world: World) {
        const frame = world.fetchData(FrameTime).data;
        const pause = world.fetchData(PauseSingle).data;
        const record = world.fetchData(CmdRecord).data;
        this.stores = findRecordedStores(world, this.cmdArr);
        this.stores.forEach((store, index) => {
            store.addModifyListener(({ id = 0 }) => {
                if (frame.running) return;
                this.append(record, frame.count, index + 1, id, recordedIn(store, id));
                // The player may leave before the next frame. All that the command sets off comes first.
                if (pause.isPause) queueMicrotask(() => this.handOver(frame.count, record));
            });
        });
    }

    @write(FrameTime, CmdRecord, RestoreSingle)
    run(_world: World, [frame, record, restore]: [Single<FrameTime>, Single<CmdRecord>, Single<RestoreSingle>]) {
        if (!restore.data.runing) this.handOver(frame.data.count, record.data);
    }

    private handOver(frameCount: number, record: CmdRecord) {
        if (!this.changed) return;
        this.changed = false;
        this.send(frameCount, record);
    }

    private append(record: CmdRecord, frameCount: number, store: number, id: number, value: RecordedValue) {
        if (!value) return;
        try {
            writeEntry(record, frameCount, store, id, value);
            this.changed = true;
        } catch (error) {
            reportFault(`recording of ${this.cmdArr[store - 1]}`, error);
        }
    }
}
type RecordedValue = ReturnType<typeof recordedIn>;

/** Brings a world from its snapshot to the frame in which its command log was kept. */
export class RestoreSys {
    private replays = false;

    constructor(private readonly setAside?: (log: CmdLog) => void) {}

    @write(FrameTime, CmdRecord, RestoreSingle)
    run(_world: World, [, , { data: restore }]: [unknown, unknown, Single<RestoreSingle>]) {
        if (restore.runing && !this.replays) restore.runing = false;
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
        const entries = this.read(world, log, frame.count);
        if (!entries) return;
        const start = entries[0]?.start ?? log.bin.length;
        record.count = entries.length;
        record.bon = new BonBuffer(log.bin.slice(start));

        this.replays = true;
        const began = now();
        const dispatchers = findDispatchers(world);
        const reader = new BonBuffer(log.bin);
        for (const entry of entries) {
            runFramesTo(frame, dispatchers, entry.frame);
            apply(entry, reader, frame);
        }
        runFramesTo(frame, dispatchers, log.saveFram);
        this.replays = false;
        if (ZUSYS.Log.cc.info(MODULE)) {
            const times = [',time:', began - log.saveTime, ',useTime:', now() - began];
            ZUSYS.Log.log('runfram:', log.saveFram, ...times, 'cmdount', entries.length);
        }
    }

    /** The entries that the snapshot doesn't hold yet, or nothing when the log is damaged. */
    private read(world: World, log: CmdLog, frameCount: number): LogEntry[] | undefined {
        const { stores } = world.fetchSys('CmdRecordSys') as CmdRecordSys;
        try {
            return readLog(log, stores, frameCount).filter((entry) => entry.frame >= frameCount);
        } catch (error) {
            reportFault('reading of the command log', error);
            this.setAside?.(log);
            return undefined;
        }
    }
}

/** Gives a command again, as the frame's own doing, so that it isn't recorded twice. */
function apply({ store, entity, value, frame: given }: LogEntry, reader: BonBuffer, frame: FrameTime) {
    const target = recordedIn(store, entity);
    reader.head = value;
    frame.running = true;
    try {
        if (!target) throw new Error(`nobody is entity ${entity}`);
        target.bonDecode(reader);
    } catch (error) {
        reportFault(`command of frame ${given}`, error);
    }
    frame.running = false;
}
