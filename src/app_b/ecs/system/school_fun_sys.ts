import { NEWBIESTEP } from 'app_b/constant/dialogues_constent';
import {
    HOUR,
    LIGHT_TYPE,
    LIGHTCLOSE,
    LIGHTOPEN,
    MORNING,
    NIGHT,
    SHADOWCLOSE,
    SHADOWOPEN,
} from 'app_b/constant/school_con';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { LightAnimationCmdC, SceneShadowControlCmdC } from 'app_b/ecs/component/scene_show_c';
import {
    ContinuedCreateTimeCmdC,
    GlobalSchoolState,
    MoneyChangesC,
    RevenueTimeStampCmdC,
    SwitchSchoolStateCmdC,
} from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DoubleProfitBuffC, NewBieStepStorC, RewardBuffC } from 'app_b/ecs/component/school_store_c';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC, type TimeProcessInfo } from 'app_b/scene/component/timeline_c';
import { getTimeline, getTimelineByDay } from 'app_b/utils/school_time_tool';
import { getAllHourlyIncome, getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** Returns the income and the spending of an hour. */
export function getProfit([economy, buffs]: [EconomyC, BuffC]): { income: number; hourSpend: number } {
    return { income: getAllHourlyIncome(economy, buffs), hourSpend: getHourlySpend(economy) };
}

/** Second of the day whose state begins even on the first day, when most states are skipped because of the guide. */
const FIRST_DAY_SECOND = 375;
const FIRST_DAY_STATES = ['leave_school', 'night'];

const isFirstDay = ({ ter, day }: TimeProcessInfo) => ter === 1 && day === 1;

function beginsToday(state: string, time: TimeProcessInfo, step: number): boolean {
    if (!isFirstDay(time) || time.sec === FIRST_DAY_SECOND || FIRST_DAY_STATES.includes(state)) return true;
    return state === 'have_class' && step < NEWBIESTEP.RUN_TO_CAN;
}

/** Runs the school day: light, states of the timeline, incomes and wages. */
export class SchoolFunSys {
    @listenModify(TimelineC)
    @read(TimelineC, NewBieStepStorC)
    @write(SceneShadowControlCmdC, LightAnimationCmdC, SwitchSchoolStateCmdC)
    intervalEventStart(
        _event: ModifyEvent,
        [{ data: timeline }, { data: guide }]: [Single<TimelineC>, Single<NewBieStepStorC>],
        [{ data: shadows }, { data: light }, { data: school }]: [
            Single<SceneShadowControlCmdC>,
            Single<LightAnimationCmdC>,
            Single<SwitchSchoolStateCmdC>,
        ],
    ) {
        const time = timeline.schoolTimeInfo;
        if (time.sec === SHADOWOPEN) shadows.changeShadow(true);
        if (time.sec === SHADOWCLOSE) shadows.changeShadow(false);
        if (time.sec === LIGHTOPEN) light.setLight(LIGHT_TYPE.night);
        if (time.sec === LIGHTCLOSE) light.setLight(LIGHT_TYPE.day);
        const row = getTimeline(time.sec);
        const state = row && getTimelineByDay(row, time.day);
        if (state && beginsToday(state, time, guide.step)) school.setInfo(state, time.day);
    }

    /** Declared after `intervalEventStart`, so that a new state begins before the payments of the same second. */
    @listenModify(TimelineC)
    @read(TimelineC, EconomyC, BuffC, RewardBuffC, DoubleProfitBuffC)
    @write(CurrencyStoreC, RevenueTimeStampCmdC)
    payHour(
        _event: ModifyEvent,
        [{ data: timeline }, { data: economy }, { data: buffs }, { data: reward }, { data: advert }]: [
            Single<TimelineC>,
            Single<EconomyC>,
            Single<BuffC>,
            Single<RewardBuffC>,
            Single<DoubleProfitBuffC>,
        ],
        [{ data: money }, { data: stamp }]: [Single<CurrencyStoreC>, Single<RevenueTimeStampCmdC>],
    ) {
        const time = timeline.schoolTimeInfo;
        const isDue = time.sec % (reward.state ? HOUR / 2 : HOUR) === 0;
        if (!isDue || isFirstDay(time) || time.sec < MORNING || time.sec >= NIGHT) return;
        const { income, hourSpend } = getProfit([economy, buffs]);
        money.changeMoney(advert.state ? income * 2 : income, true);
        money.changeMoney(hourSpend, false);
        stamp.storage();
    }

    /** Empties queues before it sets the new state, so that listeners find them empty. */
    @listenModify(SwitchSchoolStateCmdC)
    @read(SwitchSchoolStateCmdC)
    @write(GlobalSchoolState, [Entity, LineUpC])
    changeSchoolState(
        _event: ModifyEvent,
        [{ data: command }]: [Single<SwitchSchoolStateCmdC>],
        [{ data: school }, lines]: [Single<GlobalSchoolState>, Multi<LineUpC>],
    ) {
        const state = command.info?.state;
        if (!state || state === school.get()) return;
        for (const [, line] of lines.iter()) if (isEmptiedFor(state, line)) line.reset();
        school.set(state);
    }

    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, TimelineC, CurrencyStoreC)
    @write(ContinuedCreateTimeCmdC, MoneyChangesC)
    controlEnrollment(
        _event: ModifyEvent,
        [{ data: school }, { data: timeline }, { data: money }]: [
            Single<GlobalSchoolState>,
            Single<TimelineC>,
            Single<CurrencyStoreC>,
        ],
        [{ data: enrolment }, { data: changes }]: [Single<ContinuedCreateTimeCmdC>, Single<MoneyChangesC>],
    ) {
        const state = school.get();
        if (state === 'enter_school' && timeline.schoolTimeInfo.day === 1) {
            changes.setStartInfo(money.info.add, money.info.cost);
        }
        if (state === 'have_class') enrolment.start();
        if (state === 'free_activities') enrolment.end();
    }
}

/** Whether a new state empties a queue. Students who want to pay keep their places until the school closes. */
function isEmptiedFor(state: string, { listenState }: LineUpC): boolean {
    return listenState === 'go_paycost_lineup' ? state === 'leave_school' : state !== 'cook_meal';
}
