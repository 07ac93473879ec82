import { AUTO_INCREACE, AUTO_LIMIT } from 'app_b/cfg/basics/basics.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { FlyersEventCmdC, FlyersGiftCmdC, GOOD_FLYER } from 'app_b/ecs/component/school_cmd_c';
import { FlyersResultC } from 'app_b/ecs/component/school_fun_c';
import { FlyersShowC } from 'app_b/ecs/component/school_show_c';
import { FlyersC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { ZUSYS } from 'zu_sys/index';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_flyers_sys';

const ENROLMENT_QUEUE = 'fin01_lineup';
/** Length of the enrolment queue at which flyers bring no more students. */
const MAX_QUEUE = 24;

/** Adds flyers over time, and decides whether a flyer brings a student. */
export class FlyersSys {
    /** Adds a flyer every `AUTO_INCREACE` game seconds while there are fewer than `AUTO_LIMIT`. */
    @listenModify(TimelineC)
    @write(FlyersC)
    addFlyers(_event: ModifyEvent, _world: unknown, [{ data: flyers }]: [Single<FlyersC>]) {
        if (flyers.totalNum >= AUTO_LIMIT) {
            flyers.autoIncreaceTime = 0;
            return;
        }
        CountDownManage.flyersAutoIncreace = true;
        if (flyers.autoIncreaceTime > 0) {
            flyers.autoIncreaceTime--;
            if (flyers.autoIncreaceTime > 0) return;
            flyers.changeTotal(1);
        }
        flyers.autoIncreaceTime = AUTO_INCREACE;
    }

    @listenModify(FlyersGiftCmdC)
    @read(FlyersGiftCmdC)
    @write(FlyersC)
    takeGift(_event: ModifyEvent, [{ data: gift }]: [Single<FlyersGiftCmdC>], [{ data: flyers }]: [Single<FlyersC>]) {
        flyers.changeTotal(gift.count);
    }

    @listenModify(FlyersEventCmdC)
    @read(FlyersEventCmdC, [Entity, LineUpC], FlyersShowC)
    @write(FlyersResultC, FlyersC, NpcCreateCmdC)
    handleFlyers(
        _event: ModifyEvent,
        [{ data: command }, lines, { data: brought }]: [Single<FlyersEventCmdC>, Multi<LineUpC>, Single<FlyersShowC>],
        [{ data: result }, { data: flyers }, { data: creation }]: [
            Single<FlyersResultC>,
            Single<FlyersC>,
            Single<NpcCreateCmdC>,
        ],
    ) {
        flyers.changeTotal(1, false);
        const line = [...lines.iter().values()].find(({ typeId }) => typeId === ENROLMENT_QUEUE);
        const isConvinced = command.level === GOOD_FLYER && (line?.users.length ?? 0) < MAX_QUEUE;
        result.set(isConvinced, command.id ?? 0);
        // Creates the student unless the parent has just done so. Parents only react while they walk, and a replayed
        // command names no parent.
        if (isConvinced && brought.id !== command.id) creation.createNpc('go_enrolment', NpcType.stu);
    }

    @listenModify(FlyersResultC)
    @read(FlyersResultC)
    handleResult(_event: ModifyEvent, [{ data: result }]: [Single<FlyersResultC>]) {
        if (result.result && ZUSYS.Log.cc.debug(MODULE)) ZUSYS.Log.log('传单派发成功', result.id);
    }
}
