import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { EffectPlayCmdC, RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { NoviceShowCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { followTarget, moveToSecondOrgPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { guideHourlyRevenue } from 'app_b/widget/economy/economy_tool';
import { PauseSingle } from 'zu_common/scene/single/global';

// What the guides do again and again: talk, point, look somewhere.

const STORY = 'app_c-newbie-client-newbie_story-newbie_story';
const MASK = 'app_c-newbie-client-newbie_mask-newbie_mask';

export const FIRST_STUDENT = 'school01$p_mod_student011';
export const SECOND_STUDENT = 'school01$p_mod_student022';

export const fetch = <T extends object>(type: new () => T): T => save_con.world.fetchData(type).data as T;
export const guide = () => fetch(NewBieStepStorC);

export const tip = (hint: string) => notifyMsg('showTips', hint);
export const bubble = (place: string) => notifyMsg('clickBubble', place);
export const pause = () => pauseFrameTime(true);
export const resume = () => pauseFrameTime(false);
export const openMask = (props?: Record<string, unknown>) => popNew(MASK, props);

/** The group that belongs to the step of the first guide. */
export const groupOfStep = () => 1000 * (100 + guide().step);

/** Stops the clock and lets the secretary speak. */
export function startDialog(group: number, kind = 1, deep = true, portrait = true) {
    pause();
    popNew(STORY, { Newbie: group, diaType: kind, isDeep: deep, isModel: portrait });
}

/** For a dialogue whose table is open already. The clock goes on. */
export function onlyStartDialog(group: number, deep = true) {
    popNew(STORY, { Newbie: group, isDeep: deep });
}

export function addStep() {
    guide().step++;
}

/** Only a change of `step` reaches the log, with the whole record: it comes last. */
export function addMidEaxmStep() {
    guide().middleEaxmStep++;
    guide().step++;
    resume();
}

export function clickedEscapeStu() {
    followTarget(null);
    tip('clickedStu');
}

const LOST_ITEM = 'school01$eventPoint$find03';

export function tipModel() {
    moveToSecondOrgPre(LOST_ITEM);
    roomGuide(LOST_ITEM);
    guide().cannotClickBuildLand = false;
}

export function closeQues() {
    tipModel();
    pause();
}

/** Pays one hour before the player's eyes. */
export function showProfit() {
    openMask({ isDeep: true });
    guide().showProfit = false;
    notifyMsg('showProfit', true);
    guideHourlyRevenue([fetch(CurrencyStoreC), fetch(EconomyC)]);
    fetch(NoviceShowCmdC).showIncome = true;
}

export function showStuMood(uname = FIRST_STUDENT, mood = 'angry', effect = 'eff_biaoqing') {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) fetch(EffectPlayCmdC).appointEffcet(eid, effect, mood);
}

/** What the character wants, over its head. */
export function showStuTip(uname: string, wish: string) {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) fetch(EffectPlayCmdC).setInteract(eid, wish, 'eff_tishi');
}

export function clearWish(uname: string, wish: string) {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) fetch(RecoveryPreModelCmdC).setClear(eid, null, [wish]);
}

export function skipToNight(rate: number) {
    fetch(PauseSingle).speedRate = rate;
}

/** The first night is slept through. */
export function sleep() {
    tip('skipTime');
    openMask({ isAnim: true, txt: '夜色慢慢退去，新的一天就要开始了. . .' });
    skipToNight(68);
}
