import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { formatTime } from 'app_a/util/tool';
import { BUFF_LAST_TIME, SLEEP_TIME, TASK_LAST_TIME } from 'app_b/cfg/basics/basics.struct';
import { SUCCESS_ENERGY, SUCCESS_GOLD } from 'app_b/cfg/findItem/find_item.struct';
import { SkillCmdC } from 'app_b/ecs/component/school_cmd_c';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC, RewardBuffC, RewardDueC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { RewardC, type RewardInfo, RewardType } from 'app_b/scene/component/reward_c';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type World } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'app_c/ecs/system/reward_show_sys';
const BUTTON = 'rewardTask';
const RESULT = 'app_c-stage_reward-client-result-result';
const ALL_STARS = 5;

/** What the guide to the principal's tasks does when a task begins, by the step of the guide. */
const GUIDE: Record<number, (reward: RewardInfo) => void> = {
    2({ type, taskId, pos }) {
        pauseFrameTime(true);
        popNew('app_c-stage_reward-client-question-question', { type, taskId, pos });
        notifyMsg('showTips', 'clickBlank');
    },
    3: () => reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.tipModel(),
    4: () =>
        popNew(RESULT, {
            type: RewardType.FIND,
            isRight: true,
            money: SUCCESS_GOLD,
            stars: SUCCESS_ENERGY,
            picName: 'mesh_finditem06',
            name: '游戏手柄',
        }),
};

/** Offers the principal's tasks at the right edge. */
export class RewardShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(RewardC)
    updateTask() {
        const reward = this.world.single(RewardC).getReward();
        const { isNewbie, poupedQues } = this.world.single(NewBieStepStorC);
        const seconds = reward.type === RewardType.SLEEP ? SLEEP_TIME : TASK_LAST_TIME;
        RightBtnManage.createBtn(BUTTON, undefined, formatTime(seconds));
        RightBtnManage.timeFlag = true;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('新手---', isNewbie, poupedQues);
        if (!isNewbie) GUIDE[poupedQues]?.(reward);
    }

    /** Restores the button after a start, and offers a reward again that wasn't taken before the game was closed. */
    @listenModify(LoginMainEndCmdC)
    showBtn() {
        if (!this.world.single(LoginMainEndCmdC).state) return;
        const isReady = this.world.single(StarStoreC).totalStars === ALL_STARS;
        if (isReady || this.world.single(RewardBuffC).state) RightBtnManage.createBtn(BUTTON);
        const due = this.world.single(RewardDueC).info;
        if (due.type) popNew(RESULT, { ...due, isRight: true });
    }

    /** Called when the principal's skill starts: shows how long it lasts. */
    @listenModify(SkillCmdC)
    listenStar() {
        RightBtnManage.getBtn(BUTTON)?.setTime(formatTime(BUFF_LAST_TIME));
    }
}
