/*
 * Tests that a world restored from a snapshot and a command log is in exactly the state in which
 * it was saved. A small school serves as the simulation: its state changes in every frame and
 * depends on when each command arrives. `start` opens a school from the content of a simulated
 * disk and lists what the disk holds after each write, so that a test can stop at one of these
 * moments and start again from there. The remaining tests check the format of the log, its
 * continuation after a replay, and damaged logs or failing commands.
 */
import fc from 'fast-check';
import { describe, expect, it, vi } from 'vitest';
import { RestoreSingle } from 'zu_common/scene/component/cmd_save_c';
import { type CmdLog, CmdRecord, FrameTime, RecordLoadCmd } from 'zu_common/scene/single/global';
import { CmdRecordSys } from 'zu_common/scene/system/cmd_record_sys';
import { appendSystems, calcRun, init, initCmdRecord } from 'zu_common/scene/util/init_util';
import { BonBuffer } from 'zu_utils/serialization/bon';
import {
    Component,
    Entity,
    listenModify,
    type ModifyEvent,
    type Single,
    type World,
    write,
    writeNotify,
} from 'zu_utils/util/ecs';

/** State of the small school in these tests. */
class SchoolC {
    money = 100;
    wages = 0;
    day = 0;
    dice = 1;

    /**
     * Builds a new array on each call, so a stored result keeps the old state. `bonEncode` and
     * `bonDecode` rely on this order of the fields.
     */
    get sum() {
        return [this.money, this.wages, this.day, this.dice];
    }

    bonEncode(buffer: BonBuffer) {
        for (const value of this.sum) buffer.writeInt(value);
    }

    bonDecode(buffer: BonBuffer) {
        [this.money, this.wages, this.day, this.dice] = [1, 2, 3, 4].map(() => buffer.readInt());
    }
}

class HireCmd {
    @writeNotify wage = 0;

    bonEncode(buffer: BonBuffer) {
        buffer.writeInt(this.wage);
    }

    bonDecode(buffer: BonBuffer) {
        // This write notifies the listeners, so decoding the command during a replay also carries
        // it out.
        this.wage = buffer.readInt();
    }
}

/** A command whose data is written first. Writing `given` then notifies the listeners. */
class GiftCmd {
    name = '';
    money = 0;
    @writeNotify given = false;

    give(name: string, money: number) {
        this.name = name;
        this.money = money;
        // Written last, because the listeners read `name` and `money` as soon as they are
        // notified. Toggling makes the value differ from the previous one with each gift.
        this.given = !this.given;
    }

    bonEncode(buffer: BonBuffer) {
        buffer.writeUtf8(this.name).writeInt(this.money).writeBool(this.given);
    }

    bonDecode(buffer: BonBuffer) {
        this.name = buffer.readUtf8();
        this.money = buffer.readInt();
        // Decoded last for the same reason as in `give`: the listener needs the new name and
        // money.
        this.given = buffer.readBool();
    }
}

class NoteC extends Component {
    @writeNotify text = '';

    override bonEncode(buffer: BonBuffer) {
        return buffer.writeUtf8(this.text);
    }

    override bonDecode(buffer: BonBuffer) {
        this.text = buffer.readUtf8();
        return this;
    }
}

/** Wages are paid in every frame, so a `HireCmd` that is lost, repeated or late changes the money permanently. */
class SchoolSys {
    @listenModify(HireCmd)
    @write(SchoolC, HireCmd)
    hire(_event: ModifyEvent, _world: World, [{ data: school }, { data: hire }]: [Single<SchoolC>, Single<HireCmd>]) {
        // Gives the tests a command that fails, before it has changed anything.
        if (hire.wage === 13) throw new Error('no row 13');
        school.wages += hire.wage;
        // Ties the result to the day on which the command arrives, so a replay in the wrong frame
        // can show up in the money.
        school.money -= school.day;
    }

    @listenModify(GiftCmd)
    @write(SchoolC, GiftCmd)
    receive(
        _event: ModifyEvent,
        _world: World,
        [{ data: school }, { data: gift }]: [Single<SchoolC>, Single<GiftCmd>],
    ) {
        school.money += gift.money * gift.name.length;
    }

    @write(SchoolC, FrameTime)
    run(_world: World, [{ data: school }, { data: frame }]: [Single<SchoolC>, Single<FrameTime>]) {
        // Pseudo-random but repeatable, as a replay requires. The product stays below 2 ** 53 and
        // is therefore exact. In the first frame, the dice go from 1 to 48271, and 48271 % 7 = 6
        // raises the money from 100 to 106 if there are no wages.
        school.dice = (school.dice * 48271) % 2147483647;
        school.money += (school.dice % 7) - school.wages;
        if (frame.count % 10 === 0) school.day++;
    }
}

/** Content of the disk after a write, and the state of the school at that moment. */
interface Moment {
    snap?: Uint8Array;
    log?: CmdLog;
    frame: number;
    sum: number[];
}
const NEW: Moment = { frame: 0, sum: new SchoolC().sum };
/**
 * With `saveFram` 0, `RestoreSys` marks the restoring as running but replays nothing.
 */
const EMPTY: CmdLog = { saveTime: 0, saveFram: 0, count: 0, bin: new Uint8Array() };

/** Starts a school from the content of the disk. `moments` lists this content and the one after each later write. */
function start(disk: Moment = NEW, moveToBackup?: (log: CmdLog) => void) {
    const world = init();
    const frame = world.single(FrameTime);
    const school = new SchoolC();
    world.registerSingle(school, 'school');
    if (disk.snap) {
        const reader = new BonBuffer(disk.snap);
        // The frame number must be restored before the log is loaded: entries of earlier frames
        // are skipped, since the snapshot includes their effect.
        frame.count = reader.readInt();
        school.bonDecode(reader);
    }
    world.registerSingle(new HireCmd(), 'hire');
    world.registerSingle(new GiftCmd(), 'gift');
    world.registerComponent(Entity, NoteC, 'note');
    world.registerSystem('SchoolSys', new SchoolSys());
    appendSystems(world, '', 'SchoolSys');

    const moments = [disk];
    // Each write replaces only the snapshot or only the log and takes the other over from the
    // previous moment, like two separate files.
    const keep = (change: Partial<Moment>) =>
        moments.push({ ...moments[moments.length - 1], ...change, frame: frame.count, sum: school.sum });
    // The bytes are copied, because the recorder goes on writing to its buffer.
    const keepLog = (saveFram: number, { count, bon }: CmdRecord) =>
        keep({ log: { saveTime: 0, saveFram, count, bin: bon.getBuffer().slice() } });
    initCmdRecord(world, ['hire', 'gift', 'note'], keepLog, '', moveToBackup);
    const record = world.single(CmdRecord);
    world.single(RecordLoadCmd).load(disk.log ?? EMPTY);
    return {
        world,
        frame,
        school,
        record,
        moments,
        hire: world.single(HireCmd),
        gift: world.single(GiftCmd),
        run(frames: number) {
            frame.maxCount = frame.count + frames;
            calcRun(world);
        },
        takeSnapshot() {
            // If no frame is running, nothing happens until the end of the next one.
            frame.atEnd(() => {
                const snap = new BonBuffer();
                snap.writeInt(frame.count);
                school.bonEncode(snap);
                // The snapshot is written before the log is emptied. A stop between the two leaves
                // the old log beside the new snapshot, which does no harm: its entries are from
                // earlier frames and are skipped. In the reverse order, those commands would be
                // lost.
                keep({ snap: snap.getBuffer().slice() });
                record.clear();
                keepLog(frame.count, record);
            });
        },
        /** The player leaves: the log is saved between two frames. */
        leave: () => keepLog(frame.count, record),
    };
}
type School = ReturnType<typeof start>;

describe('a school that is stopped at any moment', () => {
    const actions = {
        run: (school: School, value: number) => school.run(value),
        hire: (school: School, value: number) => {
            // Wages from 0 to 9, so the failing 13 doesn't occur here.
            school.hire.wage = value % 10;
        },
        gift: (school: School, value: number) => school.gift.give('x'.repeat(value % 3), value),
        snapshot: (school: School) => school.takeSnapshot(),
        leave: (school: School) => school.leave(),
    };
    // Repeated names act as weights: three of nine choices run frames.
    const kinds = fc.constantFrom('run', 'run', 'run', 'hire', 'hire', 'gift', 'gift', 'snapshot', 'leave');
    const day = fc.record({
        steps: fc.array(fc.tuple(kinds as fc.Arbitrary<keyof typeof actions>, fc.integer({ min: 1, max: 25 })), {
            maxLength: 20,
        }),
        stop: fc.nat(),
    });

    it('is restored frame by frame, any number of times', () => {
        fc.assert(
            fc.property(fc.array(day, { minLength: 1, maxLength: 4 }), (days) => {
                let disk = NEW;
                for (const { steps, stop } of days) {
                    const school = start(disk);
                    expect([school.frame.count, school.school.sum]).toEqual([disk.frame, disk.sum]);
                    // A log with `saveFram` below 1 isn't replayed, so a new school runs one frame
                    // before any command is given.
                    if (disk === NEW) school.run(1);
                    for (const [kind, value] of steps) actions[kind](school, value);
                    // Whatever came after the chosen moment is lost. With 3 moments, a `stop` of 7
                    // selects index 1.
                    disk = school.moments[stop % school.moments.length];
                }
                expect(start(disk).school.sum).toEqual(disk.sum);
            }),
            { numRuns: 5000 },
        );
    }, 60_000);
});

describe('the command log', () => {
    it('contains what was written between frames, and is saved in the next one', () => {
        const school = start();
        school.run(700);
        school.hire.wage = 5;
        school.gift.give('Li', 8);
        expect(school.moments).toHaveLength(1);
        school.run(2);
        const { log } = school.moments[1];
        // Frame 701 saves the log. Frame 702 finds nothing new and writes nothing.
        expect(school.moments).toHaveLength(2);
        expect([log?.saveFram, log?.count]).toEqual([701, 2]);
        const reader = new BonBuffer(log?.bin);
        // Frame, number of the store counted from 1, entity (0 for a single), then the data of the
        // command.
        expect([1, 2, 3, 4].map(() => reader.readInt())).toEqual([700, 1, 0, 5]);
        expect([1, 2, 3].map(() => reader.readInt())).toEqual([700, 2, 0]);
        expect(reader.readUtf8()).toBe('Li');
    });

    it('is continued after a replay', () => {
        const first = start();
        first.run(10);
        first.hire.wage = 5;
        first.run(1);
        const second = start(first.moments.at(-1));
        // The replay is already over, but the flag is only cleared by the first ordinary frame.
        expect(second.world.single(RestoreSingle).runing).toBe(true);
        second.hire.wage = 6;
        second.run(1);
        expect(second.world.single(RestoreSingle).runing).toBe(false);
        expect(second.moments.at(-1)?.log?.count).toBe(2);
        const third = start(second.moments.at(-1));
        expect(third.school.wages).toBe(11);
        third.run(2);
        // The replayed log counts as changed, so frame 13 saves it once more without a new
        // command, and frame 14 doesn't.
        expect(third.moments.slice(1).map(({ log }) => [log?.saveFram, log?.count])).toEqual([[13, 2]]);
    });

    it('can also contain the changes that frames write, for a replay without frames', () => {
        const makeSchool = () => {
            const world = init();
            const hire = new HireCmd();
            const notes = new NoteC();
            world.registerSingle(hire, 'hire');
            world.registerSingle(new CmdRecord());
            world.registerSingle(new RestoreSingle());
            world.registerComponent(Entity, NoteC, 'note');
            world.fetchData(Entity, NoteC).insert(3, notes);
            const system = new CmdRecordSys(['hire', 'note'], () => {}, true);
            world.registerSystem('CmdRecordSys', system);
            return { world, hire, notes, system, record: world.single(CmdRecord) };
        };
        const first = makeSchool();
        // Makes the writes below look like those of a frame, which a recorder skips by default.
        first.world.single(FrameTime).running = true;
        first.hire.wage = 5;
        first.notes.text = 'late';
        first.hire.wage = 7;
        const { count, bon } = first.record;
        const second = makeSchool();
        const wages: number[] = [];
        second.world.fetchData(HireCmd).addModifyListener(() => wages.push(second.hire.wage));
        second.system.player.play(count, new BonBuffer(bon.getBuffer()));
        // Both wages arrive in their order, not just the last one.
        expect([wages, second.notes.text]).toEqual([[5, 7], 'late']);
    });

    it('finds components by their entity', () => {
        const notes = (school: School) => {
            const store = school.world.fetchData(Entity, NoteC);
            store.insert(3, new NoteC());
            return store;
        };
        const first = start();
        notes(first).get(3)!.text = 'late';
        first.run(1);
        const second = start({ ...NEW, log: { ...EMPTY } });
        const store = notes(second);
        // Loaded only now, because the entity must have its note before the replay looks for it.
        second.world.single(RecordLoadCmd).load(first.moments[1].log!);
        expect(store.get(3)?.text).toBe('late');
    });

    it('is backed up if it is damaged, and the school opens from its snapshot', () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const first = start();
        first.run(5);
        first.takeSnapshot();
        first.run(5);
        first.hire.wage = 5;
        first.gift.give('Li', 8);
        first.run(5);
        const disk = first.moments.at(-1)!;
        const log = disk.log!;
        // The log holds two entries. It is cut short, garbled, given a count that is too low or
        // too high, or made to end in an absurdly distant frame.
        const damages: Partial<CmdLog>[] = [
            { bin: log.bin.slice(0, log.bin.length - 3) },
            { bin: log.bin.map((byte, i) => (i === 2 ? 255 : byte)) },
            { count: 1 },
            { count: 3 },
            { saveFram: 1e12 },
        ];
        for (const damage of damages) {
            const damaged = { ...log, ...damage };
            const backups: CmdLog[] = [];
            const school = start({ ...disk, log: damaged }, (given) => backups.push(given));
            // The snapshot was requested after frame 5 and taken at the end of frame 6, before
            // anyone was hired.
            expect([school.frame.count, school.school.wages]).toEqual([6, 0]);
            expect(backups).toEqual([damaged]);
            school.hire.wage = 1;
            school.run(1);
            // Only the new command is counted: nothing of the damaged log has entered the record.
            expect(school.moments.at(-1)?.log?.count).toBe(1);
        }
        errors.mockRestore();
    });

    it('skips a command that throws', () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const first = start();
        first.run(5);
        expect(() => (first.hire.wage = 13)).toThrow();
        first.hire.wage = 4;
        first.leave();
        const { record } = first;
        const bad = new BonBuffer();
        // Puts a hand-made entry, the failing wage 13 in frame 5, before the recorded one with
        // wage 4. The replay must report the first and still apply the second.
        bad.writeBigInt(5).writeInt(1).writeInt(0).writeInt(13).writeBon(record.bon.getBuffer());
        const log = { saveTime: 0, saveFram: 9, count: 2, bin: bad.getBuffer() };
        expect(start({ ...NEW, log }).school.wages).toBe(4);
        errors.mockRestore();
    });
});
