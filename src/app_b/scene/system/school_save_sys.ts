import { save_con } from 'app_a/cmd/data_con';
import { recordGuide } from 'app_a/cmd/server/record_guide.topic';
import { CmdsList } from 'app_a/struct/db_role.struct';
import { ClientDate } from 'app_a/util/client_date';
import { GlobalSchoolState, LoginMainEndCmdC, UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { GateWay } from 'zu_common/gateway/index';
import { CmdRecord, FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';
import { logMoney } from './school_purse_sys';

const MODULE = 'app_b/scene/system/school_save_sys';

/** Saves the log of commands since the last snapshot, with the school's current money and knowledge. */
export function saveLog(frameCount: number, record: CmdRecord) {
    logMoney(save_con.world, frameCount, record);
    writeLog(frameCount, record);
}

function writeLog(frameCount: number, { count, bon }: CmdRecord) {
    const log = new CmdsList({
        saveTime: ClientDate.now(),
        saveFram: frameCount,
        count,
        data: bon.getBuffer().slice(),
    });
    if (save_con.SINGLEALONG) save_con.saveCmdListToFile(log.bonEncode(new BonBuffer()) as BonBuffer);
}

/**
 * Whether the first guide, the exam guide (after step 0) or the library guide is running. No snapshots are taken during
 * these guides: a restart replays them from the log.
 */
const isGuided = ({ isNewbie, libraryStep, middleEaxmStep }: NewBieStepStorC) =>
    isNewbie || isUnderWay(libraryStep) || isUnderWay(middleEaxmStep);

/**
 * States that begin during a lesson or a meal. After a restart from a snapshot taken then, students would miss the rest
 * of the lesson, or eat and pay again.
 */
const WITHOUT_SNAPSHOT = ['cook_meal', 'afternoon'];

/** Saves a snapshot of the school when its state changes, and the log of commands whenever the clock stops. */
export class SchoolSaveSys {
    private isDue = false;

    @listenModify(GlobalSchoolState)
    @read(FrameTime, LoginMainEndCmdC, GlobalSchoolState, NewBieStepStorC)
    saveClearCmd(
        _event: ModifyEvent,
        [{ data: frame }, { data: login }, { data: school }, { data: guide }]: [
            Single<FrameTime>,
            Single<LoginMainEndCmdC>,
            Single<GlobalSchoolState>,
            Single<NewBieStepStorC>,
        ],
        world: World,
    ) {
        if (this.isDue || !login.state || isGuided(guide) || WITHOUT_SNAPSHOT.includes(school.get() ?? '')) return;
        this.isDue = true;
        // Waits for the end of the next frame: at a bell many characters set off, so this one already takes long.
        frame.atEnd(() => frame.atEnd(() => this.saveSchool(world)));
    }

    private saveSchool(world: World) {
        const frame = world.single(FrameTime);
        // Waits until a room that is paid for has been built: a snapshot in between would lose it.
        if (world.single(UnlockAreaRoomControlCmdC).building.size > 0) {
            frame.atEnd(() => this.saveSchool(world));
            return;
        }
        this.isDue = false;
        if (isGuided(world.single(NewBieStepStorC))) return;
        const record = world.single(CmdRecord);
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('clear cmd list');
        save_con.saveSnapShotToFile(world);
        record.clear();
        writeLog(frame.count, record);
    }

    @listenModify(PauseSingle)
    @read(PauseSingle, FrameTime)
    @write(CmdRecord)
    pause(
        _event: ModifyEvent,
        [{ data: pause }, { data: frame }]: [Single<PauseSingle>, Single<FrameTime>],
        [{ data: record }]: [Single<CmdRecord>],
    ) {
        if (!pause.isPause) return;
        // Waits for the end of a running frame: other systems may still earn money in it.
        if (frame.running) frame.atEnd(() => saveLog(frame.count, record));
        else saveLog(frame.count, record);
    }

    @listenModify(NewBieStepStorC)
    @read(NewBieStepStorC)
    writeDb({ field }: ModifyEvent, [{ data: guide }]: [Single<NewBieStepStorC>]) {
        if (field !== 'step' || !guide.isNewbie) return;
        GateWay.request(recordGuide, guide.step).catch((error) => {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('recordGuide fail', error);
        });
    }
}
