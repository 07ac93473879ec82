import { AUTO_INCREACE, AUTO_LIMIT } from 'app_b/cfg/basics/basics.struct';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { FlyersEventCmdC } from 'app_b/ecs/component/school_cmd_c';
import { FlyersResultC } from 'app_b/ecs/component/school_fun_c';
import { FlyersC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { ZUSYS } from 'zu_sys/index';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_flyers_sys';

const CLERKS = 'fin01_lineup';
/** Where so many wait to enrol, nobody sends a child. */
const CROWD = 24;
/** The flyer that convinces. */
const GOOD_FLYER = 1;

/** Prints flyers, and decides what becomes of one that is handed out. */
export class FlyersSys {
    /** A new one in each while, as long as there are few. */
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

    @listenModify(FlyersEventCmdC)
    @read(FlyersEventCmdC, [Entity, LineUpC])
    @write(FlyersResultC, FlyersC)
    handleFlyers(
        _event: ModifyEvent,
        [{ data: command }, lines]: [Single<FlyersEventCmdC>, Multi<LineUpC>],
        [{ data: result }, { data: flyers }]: [Single<FlyersResultC>, Single<FlyersC>],
    ) {
        flyers.changeTotal(1, false);
        const line = [...lines.iter().values()].find(({ typeId }) => typeId === CLERKS);
        const isConvinced = command.level === GOOD_FLYER && (line?.users.length ?? 0) < CROWD;
        result.set(isConvinced, command.id ?? 0);
    }

    @listenModify(FlyersResultC)
    @read(FlyersResultC)
    handleResult(_event: ModifyEvent, [{ data: result }]: [Single<FlyersResultC>]) {
        if (result.result && ZUSYS.Log.cc.debug(MODULE)) ZUSYS.Log.log('传单派发成功', result.id);
    }
}
