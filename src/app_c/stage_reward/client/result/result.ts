import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { popNew } from 'app_a/util/open';
import { RATE } from 'app_b/cfg/basics/basics.struct';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { AdvertCmdC, RewardGetCmdC } from 'app_b/ecs/component/school_cmd_c';
import { RewardDueC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { getProfit } from 'app_b/ecs/system/school_fun_sys';
import { BuffC } from 'app_b/scene/component/buff_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { delBtnAndModel, RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { Entity } from 'zu_utils/util/ecs';
import { taskGuide } from '../../task_guide';

interface Props {
    type: RewardType;
    isRight: boolean;
    money: number;
    stars: number;
    /** Name of the thing that was found. */
    name: string;
    findPic: string;
    adLoadOk: boolean;
    /** Whether a guide points at the button that takes the reward. */
    showTip: boolean;
}

interface Outcome extends Pick<Props, 'type' | 'isRight'> {
    stars?: number;
    name?: string;
    picName?: string;
}

const WIDGET_NAME = 'app_c-stage_reward-client-result-result';
const STAR = 'app_c-widget-success_anim-success_anim';
const KIND = 'reward';
const TASK = 'rewardTask';
const ALL_STARS = 5;
const TITLES = { [RewardType.QA]: '答题结果', [RewardType.FIND]: '寻到物品', [RewardType.SLEEP]: '叫醒同学' };

export const resultForelet = new Forelet();

/** Shows the result of the principal's task and the reward: eight hours of income, or twice that for a video. */
export class Result extends Widget<Props> {
    /** The finished task. The next one may start while the page is still open. */
    private readonly task = save_con.world.single(RewardC).getReward();
    private isSettled = false;

    override setProps({ type, isRight, stars = 0, name = '', picName = '' }: Outcome) {
        const money = isRight
            ? getProfit([save_con.world.single(EconomyC), save_con.world.single(BuffC)]).income * RATE
            : 0;
        this.props = { type, isRight, money, stars, name, findPic: picName, adLoadOk: false, showTip: false };
    }

    override create() {
        super.create();
        PageManage.addPage(WIDGET_NAME, resultForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        // Closing the page always pays the reward. If the game is closed first, the next start opens the page again.
        const { type, isRight, stars, name, findPic } = this.props;
        if (isRight) save_con.world.single(RewardDueC).info = { type, stars, name, picName: findPic };
        this.atEnd(() => this.getReward());
        RightBtnManage.timeFlag = false;
        this.props.showTip = taskGuide.praise();
        const { npcId } = this.task;
        if (!npcId) return;
        save_con.world.fetchComponent(Entity, NpcFreeDataC)?.get(npcId)?.setSpecial('onTask', false);
        save_con.world.single(RecoveryPreModelCmdC).setClear(npcId);
    }

    override firstPaint() {
        super.firstPaint();
        this.loadVideo();
    }

    get title() {
        return TITLES[this.props.type];
    }

    changeBtn(isLoaded: boolean) {
        if (this.isSettled) return;
        // A wrong answer brings nothing that a video could double.
        this.props.adLoadOk = isLoaded && this.props.isRight;
        this.paint();
    }

    getReward() {
        this.settle(this.props.money);
    }

    /** Pays the reward and closes the page. Called by `PageManage.closeBlock`. */
    closePage() {
        this.getReward();
    }

    watchAd() {
        if (!this.props.adLoadOk) return;
        this.changeBtn(false);
        void AdManage.showAd(KIND);
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        reportAd(AdType.DOUBLE_REWARD, isWatched);
        const { money } = this.props;
        if (!this.isSettled) return isWatched ? this.settle(2 * money) : this.loadVideo();
        // The reward was taken during the video, so only the second half is missing.
        if (isWatched) save_con.world.single(AdvertCmdC).info = { money, buff: 0 };
    }

    private loadVideo() {
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }

    /** Pays the reward and closes the page, once. */
    private settle(money: number) {
        if (this.isSettled) return;
        this.isSettled = true;
        taskGuide.end();
        save_con.world.single(RewardGetCmdC).setReward(money, this.props.stars);
        this.leave();
    }

    private leave() {
        this.ok?.();
        if (save_con.world.single(RewardC).getReward() === this.task) this.endTask();
        if (this.props.money) EffectSceneModelManage.goldBlast();
    }

    /** Removes the task's button. With all stars, the button stays, because it starts the principal's skill. */
    private endTask() {
        RightBtnManage.getBtn(TASK)?.setTime('');
        const isReady = save_con.world.single(StarStoreC).totalStars === ALL_STARS;
        delBtnAndModel(save_con.world.single(RewardStateC), !isReady);
        if (!isReady) return;
        // After a restart the button doesn't exist yet.
        RightBtnManage.createBtn(TASK);
        popNew(STAR, { result: true });
    }
}
