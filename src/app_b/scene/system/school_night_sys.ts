import { LEAVESCHOOL, MORNING, NIGHT, SECONDS } from 'app_b/constant/school_con';
import { GlobalSchoolState, LoginMainEndCmdC, SkippingNightCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { getTotalSec } from 'app_b/utils/school_time_tool';
import { PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_night_sys';
const BUTTON = 'skipNight';

/** Whether the night can be skipped at this second of the day. */
export const isAfterSchool = (sec: number) => sec < MORNING || sec > LEAVESCHOOL;

/** Shows the button that skips the night, and resets the speed in the morning. */
export class SchoolNightSys {
    /** Whether the button is shown. */
    private nightState = false;

    @listenModify(TimelineC)
    @read(TimelineC, NewBieStepStorC, LoginMainEndCmdC, GlobalSchoolState)
    @write(PauseSingle, SkippingNightCmdC)
    accelerateNight(
        _event: ModifyEvent,
        [{ data: timeline }, { data: guide }, { data: login }, { data: school }]: [
            Single<TimelineC>,
            Single<NewBieStepStorC>,
            Single<LoginMainEndCmdC>,
            Single<GlobalSchoolState>,
        ],
        [{ data: pace }, { data: skip }]: [Single<PauseSingle>, Single<SkippingNightCmdC>],
    ) {
        // The first guide skips the first night itself, so it needs no button.
        if (getTotalSec(timeline) < SECONDS + MORNING) return;
        const { sec } = timeline.schoolTimeInfo;
        const isDay = sec >= MORNING && sec < NIGHT;
        if (!isAfterSchool(sec) && sec > MORNING && pace.speedRate !== 1 && skip.getState()) {
            skip.skip(false);
            pace.speedRate = 1;
        }
        const isWanted = !isDay && school.get() === 'night' && !guide.isNewbie && login.state && !skip.getState();
        if (isWanted === this.nightState) return;
        this.nightState = isWanted;
        if (isWanted) RightBtnManage.createBtn(BUTTON, 'moonAnim', undefined, true);
        else RightBtnManage.closeBtn(BUTTON);
    }

    @listenModify(SkippingNightCmdC)
    @read(SkippingNightCmdC)
    skipNight(_event: ModifyEvent, [{ data: skip }]: [Single<SkippingNightCmdC>]) {
        const isOn = skip.getState();
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('model_show_sys SkippingNightCmdC state', isOn);
        if (isOn) EffectSceneModelManage.clockbeat();
        else EffectSceneModelManage.clearClock();
    }
}
