import { DOUBLE_MONEY_CONTINUE, DOUBLE_MONEY_SEPARATE } from 'app_b/cfg/basics/basics.struct';
import { DoubleProfitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { DoubleProfitBuffC } from 'app_b/ecs/component/school_store_c';
import { AdBuffC } from 'app_b/scene/component/buff_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { listenModify, type ModifyEvent, type Single, type World, write } from 'zu_utils/util/ecs';

type Buffs = [Single<DoubleProfitBuffC>, Single<AdBuffC>];

/** Starts and ends the time in which the hourly income is doubled after an advertisement. */
export class AdSys {
    /** Restores the displayed state from the buff: only the buff is saved. */
    setup(world: World) {
        world.single(AdBuffC).state = world.single(DoubleProfitBuffC).state;
    }

    @listenModify(TimelineC)
    @write(DoubleProfitBuffC, AdBuffC)
    refreshAd(_event: ModifyEvent, _world: unknown, [{ data: buff }, { data: shown }]: Buffs) {
        if (!buff.state) {
            if (buff.coolingTime > 0) buff.coolingTime--;
            return;
        }
        buff.lastTime--;
        if (buff.lastTime > 0) return;
        buff.lastTime = 0;
        buff.state = false;
        buff.coolingTime = DOUBLE_MONEY_SEPARATE;
        shown.state = false;
    }

    @listenModify(DoubleProfitCmdC)
    @write(DoubleProfitBuffC, AdBuffC)
    triggerBuff(_event: ModifyEvent, _world: unknown, [{ data: buff }, { data: shown }]: Buffs) {
        Object.assign(buff, { state: true, lastTime: DOUBLE_MONEY_CONTINUE, coolingTime: 0 });
        // After the buff, which the listeners of `shown` read.
        shown.state = true;
    }
}
