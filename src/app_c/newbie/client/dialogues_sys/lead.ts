import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { EffectPlayCmdC, RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { NoviceShowCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import { followTarget, lookAtCharacter, moveToSecondOrgPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { guideHourlyRevenue } from 'app_b/widget/economy/economy_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { PauseSingle } from 'zu_common/scene/single/global';

// Actions of the guides: start dialogues, point at things, move the camera.

const STORY = 'app_c-newbie-client-newbie_story-newbie_story';
const CONVERSATION = 'app_c-stage_reward-client-conversation-conversation';
const FINGER = 'app_c-newbie-client-guide-guide';
const MASK = 'app_c-newbie-client-newbie_mask-newbie_mask';

export const FIRST_STUDENT = 'school01$p_mod_student011';
export const SECOND_STUDENT = 'school01$p_mod_student022';

export const guide = () => save_con.world.single(NewBieStepStorC);

export const tip = (hint: string) => notifyMsg('showTips', hint);
/** Points a finger at a character in the school. */
export function bubble(place: string) {
    if (!findScreen(FINGER)) popNew(FINGER);
    notifyMsg('clickBubble', place);
}
export const pause = () => pauseFrameTime(true);
export const resume = () => pauseFrameTime(false);
export const openMask = (props?: Record<string, unknown>) => popNew(MASK, props);

/** Returns the group of lines for the current step of the first guide. */
export const groupOfStep = () => 1000 * (100 + guide().step);

let pendingActions = 0;

/** Runs an action after a delay. Until then the guides count as busy. */
export function soon(done: () => void, delay = 0) {
    pendingActions++;
    setTimeout(() => {
        pendingActions--;
        done();
    }, delay);
}

interface Story {
    props: { Newbie: number };
    isClosed: boolean;
}

const openStory = () => {
    const story = findScreen<Story>(STORY);
    return story?.isClosed ? undefined : story;
};

/** Whether a dialogue is open or an action of `soon` is pending. Students can't request a dialogue then. */
export const isBusy = () => pendingActions > 0 || !!openStory();

/** Stops the clock. Opens a dialogue, unless the same one is open already. */
export function startDialog(group: number, kind = 1, deep = true, portrait = true) {
    pause();
    if (openStory()?.props.Newbie === group) return;
    popNew(STORY, { Newbie: group, diaType: kind, isDeep: deep, isModel: portrait });
}

/** Opens a dialogue from the loaded table, without stopping the clock. */
export function onlyStartDialog(group: number, deep = true) {
    popNew(STORY, { Newbie: group, isDeep: deep });
}

export function addStep() {
    guide().step++;
}

/** Advances the exam guide. `step` has to change last: only its change writes the record to the log. */
export function addMidEaxmStep() {
    guide().middleEaxmStep++;
    guide().step++;
    resume();
}

/** Ends the first guide, when the whole class has desks. */
export function thank() {
    Interaction.senceHandleClick();
    popNew(CONVERSATION, { desc: '谢谢您, [校长同志]！！！' }, () => {
        startDialog(TidGroup.GoSecDay);
        guide().isNewbie = false;
        save_con.world.single(NoviceShowCmdC).showUnlock = true;
        guide().step++;
    });
}

/** Ends the exam guide, when the classroom has a class master. */
export function endExam() {
    guide().middleEaxmStep = GUIDE_OVER;
    guide().step++;
    startDialog(159000);
}

/** Moves the camera to the first cook, whose name depends on who was hired. */
export function followCook() {
    const staff = save_con.world.single(NpcStoreC).getNpcMap();
    const cook = [...staff.keys()].find((uname) => staff.get(uname) === NpcType.che);
    followTarget(cook);
    // The camera only follows walking characters, and characters don't walk while the clock is stopped.
    if (cook) lookAtCharacter(cook);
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

/** Points at the income. Books the income and wages of one hour, unless `isPaid`: a reload must not pay twice. */
export function showProfit(isPaid = false) {
    openMask({ isDeep: true });
    guide().showProfit = false;
    notifyMsg('showProfit', true);
    if (!isPaid) guideHourlyRevenue([save_con.world.single(CurrencyStoreC), save_con.world.single(EconomyC)]);
    save_con.world.single(NoviceShowCmdC).showIncome = true;
}

export function showStuMood(uname = FIRST_STUDENT, mood = 'angry', effect = 'eff_biaoqing') {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) save_con.world.single(EffectPlayCmdC).appointEffcet(eid, effect, mood);
}

/** Shows what the character wants, over its head. */
export function showStuTip(uname: string, wish: string) {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) save_con.world.single(EffectPlayCmdC).setInteract(eid, wish, 'eff_tishi');
}

export function clearWish(uname: string, wish: string) {
    const eid = byNamegetRealEid(uname);
    if (eid !== null) save_con.world.single(RecoveryPreModelCmdC).setClear(eid, null, [wish]);
}

export function skipToNight(rate: number) {
    save_con.world.single(PauseSingle).speedRate = rate;
}

/** Skips the first night. */
export function sleep() {
    tip('skipTime');
    openMask({ isAnim: true, txt: '夜色慢慢退去，新的一天就要开始了. . .' });
    skipToNight(68);
}
