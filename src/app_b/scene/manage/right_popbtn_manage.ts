import { save_con } from 'app_a/cmd/data_con';
import { showOrHideBtnAnim } from 'app_a/util/animation';
import { getMap } from 'app_a/util/cfg_map';
import { play } from 'app_a/util/play';
import { formatTime } from 'app_a/util/tool';
import { find_model } from 'app_b/cfg/findItem/find_item.struct';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { RewardBuffC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardStateC } from 'app_b/scene/component/reward_c';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { getRealNode } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import { Entity } from 'zu_utils/util/ecs';
import { EffectSceneModelManage } from './effect_scene_manage';
import { StageRewardModelManage } from './stage_reward_manage';

const BOX = 'app_c-right_popbtn-btn_box-btn_box';
const TASK = 'rewardTask';
const ALL_STARS = 5;

/** The column of buttons. */
interface Box {
    init(name: string, img?: string, time?: string, mostof?: boolean): void;
    closeBtn(name: string): void;
}

export interface TimedButton extends Widget {
    setTime(text: string): void;
    setProgress(stars: number): void;
}

interface Shown {
    widget: TimedButton;
    widname: string;
    /** Whether the button is sliding out. */
    isLeaving?: boolean;
}

/** Buttons by name. They are added once their widget exists, not when they are requested. */
const shown = new Map<string, Shown>();

const box = () => PageManage.getPage(BOX) as unknown as Box | undefined;

function removeButton(name: string) {
    box()?.closeBtn(name);
    shown.delete(name);
}

/** The buttons at the right edge, for temporary offers. */
export const RightBtnManage = {
    /** Whether the principal's task is counting down. */
    timeFlag: false,
    /** Whether the principal's skill is counting down, on the button of the task. */
    buffFlag: false,

    createBtn(name: string, img?: string, time?: string, mostof = false): void {
        // Removes a button that is still sliding out, so that the new offer can appear immediately.
        if (shown.get(name)?.isLeaving) removeButton(name);
        if (!shown.has(name)) box()?.init(name, img, time, mostof);
    },

    addBtnPage(widname: string, widget: TimedButton, name: string): void {
        shown.set(name, { widget, widname });
    },

    closeBtn(name: string): void {
        const button = shown.get(name);
        if (!button) return;
        button.isLeaving = true;
        showOrHideBtnAnim(button.widget, () => shown.get(name) === button && removeButton(name), name);
    },

    getBtn: (name: string): TimedButton | undefined => shown.get(name)?.widget,

    /** Called once per game second during a task or skill. Updates the remaining time. */
    refreshTime(): void {
        const button = RightBtnManage.getBtn(TASK);
        if (!button) return;
        const reward = save_con.world.single(RewardStateC);
        const left = RightBtnManage.buffFlag ? save_con.world.single(RewardBuffC).lastTime : reward.timer;
        button.setTime(left > 0 ? formatTime(left) : '');
        if (left <= 0) delBtnAndModel(reward, save_con.world.single(StarStoreC).totalStars !== ALL_STARS);
        else if (RightBtnManage.timeFlag) reward.timer--;
    },
};

/**
 * Ends the principal's task or skill, and removes the lost item and the student's bubble. If `closes` is false, the
 * button stays.
 */
export function delBtnAndModel(reward: RewardStateC, closes = true): void {
    if (RightBtnManage.buffFlag) EffectSceneModelManage.EndOfReward();
    reward.resetState();
    RightBtnManage.timeFlag = false;
    RightBtnManage.buffFlag = false;
    if (closes) RightBtnManage.closeBtn(TASK);

    const { npcId, taskId } = save_con.world.single(RewardC).getReward();
    const student = npcId ? save_con.world.fetchComponent(Entity, NpcFreeDataC)?.get(npcId) : undefined;
    // If the student was released earlier, the effects may belong to a newer event.
    if (student?.getSpecialState('onTask')) {
        student.setSpecial('onTask', false);
        save_con.world.single(RecoveryPreModelCmdC).setClear(npcId);
    }
    const lost = getFindCfg()?.get(taskId ?? 0)?.modelName;
    if (lost && StageRewardModelManage.getModel(lost)) StageRewardModelManage.removeModel(lost);
}

export const getFindCfg = () => getMap(find_model);

/** Plays an animation that moves nothing, and calls `done` at its end. Does nothing before the first paint. */
export function refreshBtnAnim({ tree }: Widget, done: () => void): void {
    const element = getRealNode(tree);
    const transform = [0, 'translateX(0px)', 1, 'translateX(0px)'];
    if (element) play(element, { name: 'refreshAnim', duration: 1, steps: { transform } }, done);
}
