import { save_con } from 'app_a/cmd/data_con';
import { SPECIAL_SEPARATE_TIME, SPECIAL_WAIT_TIME } from 'app_b/cfg/basics/basics.struct';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { FIRSTCLASS, LEAVESCHOOL, MORNING, SECONDS } from 'app_b/constant/school_con';
import { DestroyAdNpcCmdC, NpcCreateCmdC, NpcDestroyCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { SendMoneyState } from 'app_b/ecs/component/school_show_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { getTotalSec } from 'app_b/utils/school_time_tool';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'app_b/scene/system/advertisement_npc_sys';
const BUTTON = 'sendMoney';

/**
 * Earliest start of the next visit, in game seconds since the first day began: a time of day would be ambiguous after
 * midnight.
 */
let nextShowTime = 0;

/** Returns when the next visit may begin. A pause that isn't over when school ends continues the next morning. */
function findNextVisit(timeline: TimelineC): number {
    const due = timeline.schoolTimeInfo.sec + SPECIAL_SEPARATE_TIME;
    return due < LEAVESCHOOL
        ? getTotalSec(timeline, Math.max(due, MORNING))
        : getTotalSec(timeline, due - LEAVESCHOOL + MORNING) + SECONDS;
}

/** Schedules the next visit, after a pause. */
export function setNextShowTime() {
    nextShowTime = findNextVisit(save_con.world.single(TimelineC));
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('nextShowTime ', nextShowTime);
}

/** Lets the sponsor visit the school regularly to offer money. She leaves if the player doesn't answer for a while. */
export class AdvertisementNpcSys {
    declare private timeline: TimelineC;
    private leaveTime = 0;

    setup(world: World) {
        this.timeline = world.single(TimelineC);
        setNextShowTime();
    }

    @listenModify(TimelineC)
    @read(NewBieStepStorC, NpcStoreC)
    @write(NpcCreateCmdC, NpcDestroyCmdC, DestroyAdNpcCmdC, SendMoneyState)
    specialNpc(
        _event: ModifyEvent,
        [{ data: guide }, { data: roster }]: [Single<NewBieStepStorC>, Single<NpcStoreC>],
        [{ data: creation }, { data: destruction }, { data: leave }, { data: offer }]: [
            Single<NpcCreateCmdC>,
            Single<NpcDestroyCmdC>,
            Single<DestroyAdNpcCmdC>,
            Single<SendMoneyState>,
        ],
    ) {
        // The first guide creates the sponsor itself.
        if (guide.isNewbie) {
            nextShowTime = findNextVisit(this.timeline);
            return;
        }
        const now = getTotalSec(this.timeline);
        const { sec } = this.timeline.schoolTimeInfo;
        const isThere = (roster.npcNum.get(NpcType.rew)?.length ?? 0) > 0;
        if (!isThere) {
            if (now < nextShowTime || sec < MORNING || sec >= LEAVESCHOOL) return;
            destruction.info = { npcType: NpcType.rew };
            creation.createNpc('go_intoSchool', NpcType.rew);
            this.leaveTime = now + SPECIAL_WAIT_TIME;
            return;
        }
        const isOut = sec === LEAVESCHOOL;
        if (now < this.leaveTime && !isOut) return;
        leave.destroyAd();
        RightBtnManage.closeBtn(BUTTON);
        offer.state = false;
        setNextShowTime();
        if (isOut) nextShowTime = getTotalSec(this.timeline, FIRSTCLASS) + SECONDS;
        // Disables this timeout while the sponsor walks out.
        this.leaveTime = Number.POSITIVE_INFINITY;
    }

    @listenModify(SendMoneyState)
    @read(SendMoneyState, NewBieStepStorC)
    showSendMoneyBtn(
        _event: ModifyEvent,
        [{ data: offer }, { data: guide }]: [Single<SendMoneyState>, Single<NewBieStepStorC>],
    ) {
        if (!offer.state) return;
        RightBtnManage.createBtn(BUTTON, 'moneyAnim', undefined, true);
        if (guide.isNewbie) reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.startDialog(TidGroup.GiveMoney);
    }
}
