import { save_con } from 'app_a/cmd/data_con';
import { ClientDate } from 'app_a/util/client_date';
import { NpcType } from 'app_b/constant/npc_con';
import { HOUR, LEAVESCHOOL, MORNING, NIGHT } from 'app_b/constant/school_con';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import {
    GlobalSchoolState,
    GraduationNumC,
    RevenueTimeStampCmdC,
    SalaryStoreC,
} from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { isLastDay } from 'app_b/utils/school_time_tool';
import { getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { FrameTime } from 'zu_common/scene/single/global';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'app_b/scene/system/school_offline_sys';

/** Minimum duration of an absence that is counted. */
const MIN_AWAY_MS = 180 * 1000;

/** Calls `then` if the school's money was last recorded before this frame, and at least `MIN_AWAY_MS` ago. */
function ifAway(frame: FrameTime, then: () => void) {
    save_con
        .readOffTimeAndMoney(frame.count)
        .then((left) => {
            if (left?.flag && ClientDate.now() - left.time >= MIN_AWAY_MS) then();
        })
        .catch((error) => reportFailure(MODULE, error));
}

/** Sums up the wages and graduates for the report that a returning player gets. */
export class SchoolOfflineSys {
    @listenModify(TimelineC)
    @read(TimelineC, EconomyC, FrameTime)
    @write(SalaryStoreC)
    updataOfflineInfo(
        _event: ModifyEvent,
        [{ data: timeline }, { data: economy }, { data: frame }]: [
            Single<TimelineC>,
            Single<EconomyC>,
            Single<FrameTime>,
        ],
        [{ data: wages }]: [Single<SalaryStoreC>],
    ) {
        const { sec } = timeline.schoolTimeInfo;
        if (sec % HOUR !== 0 || sec < MORNING || sec >= NIGHT) return;
        const spend = getHourlySpend(economy);
        ifAway(frame, () => {
            wages.info += spend;
        });
    }

    @listenModify(GlobalSchoolState)
    @read(TimelineC, GlobalSchoolState, NpcStoreC, FrameTime)
    @write(GraduationNumC)
    showGraduation(
        _event: ModifyEvent,
        [{ data: timeline }, { data: school }, { data: roster }, { data: frame }]: [
            Single<TimelineC>,
            Single<GlobalSchoolState>,
            Single<NpcStoreC>,
            Single<FrameTime>,
        ],
        [{ data: graduates }]: [Single<GraduationNumC>],
    ) {
        const today = timeline.schoolTimeInfo;
        if (!isLastDay(today) || today.sec < LEAVESCHOOL || school.get() !== 'leave_school') return;
        const students = roster.npcNum.get(NpcType.stu)?.length ?? 0;
        ifAway(frame, () => graduates.add(students));
    }

    @listenModify(CurrencyStoreC)
    @write(RevenueTimeStampCmdC)
    updataOfflineIncome(_event: ModifyEvent, _world: unknown, [{ data: mark }]: [Single<RevenueTimeStampCmdC>]) {
        mark.storage();
    }
}
