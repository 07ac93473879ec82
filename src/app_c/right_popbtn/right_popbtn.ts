import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg, register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { formatTime } from 'app_a/util/tool';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { SkillCmdC } from 'app_b/ecs/component/school_cmd_c';
import { NewBieStepStorC, RewardBuffC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardType } from 'app_b/scene/component/reward_c';
import { DialogBoxManage } from 'app_b/scene/manage/dialog_box_manage';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { GUIDE_OVER, guideNow } from 'app_b/utils/guide_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Name of the offer; a key of `TAPS`. */
    name: string;
    info?: string;
    time?: string;
    mostof?: boolean;
    showRightPopbtn: boolean;
    mask: boolean;
    progressbar: boolean[];
    /** Whether all stars are collected, so that the principal's skill is ready. */
    isSkill: boolean;
    complete: boolean;
    showLittleTip: boolean;
    onSkill: boolean;
}

export const WIDGET_NAME = 'app_c-right_popbtn-right_popbtn';
export const timeStateBtnForelet = new Forelet();

const TASK = 'rewardTask';
const STARS = 5;
/** Last step of the guide to the principal's tasks. */
const LAST_STEP = 5;
/** Step of the exam guide at which a finger points at the exam button. */
const ANNOUNCED = 1;
const SKILL_WARNING = 134000;

const TAPS: Record<string, (button: TimeStateBtn) => void> = {
    rewardTask: (button) => button.openTask(),
    sendMoney(button) {
        const record = save_con.world.single(NewBieStepStorC);
        if (guideNow(record) === 'tasks') return;
        if (record.isNewbie) button.endHint();
        DialogBoxManage.openDialogbox();
    },
    skipNight: () => popNew('app_c-dialog_box-night_tips-night_tips', { text: '观看广告即可跳过夜晚' }),
    MiddleEaxm(button) {
        const guide = save_con.world.single(NewBieStepStorC);
        if (guide.middleEaxmStep !== ANNOUNCED) return;
        guide.middleEaxmStep++;
        guide.step++;
        pauseFrameTime(false);
        pauseFrameTime(true);
        popNew('app_c-newbie-client-examination_paper-examination_paper');
        notifyMsg('closeMask');
        button.endHint();
    },
    popGraduation: () => popNew('app_c-graduation-client-new_graduation'),
};

export class TimeStateBtn extends WidgetWithDefaults<Props> {
    private isNew = true;
    private timer?: ReturnType<typeof setTimeout>;

    override create() {
        super.create();
        RightBtnManage.addBtnPage(WIDGET_NAME, this, this.props.name);
        const buff = save_con.world.single(RewardBuffC);
        if (buff.state && this.props.name === TASK) {
            this.setProps({
                progressbar: new Array(STARS).fill(true),
                showLittleTip: false,
                onSkill: true,
                time: formatTime(buff.lastTime),
            });
            RightBtnManage.buffFlag = true;
        } else {
            this.setProps({ progressbar: new Array(STARS).fill(false), complete: false, showLittleTip: true });
            this.setProgress(save_con.world.single(StarStoreC).totalStars);
        }
        this.isNew = false;
    }

    /** An empty text hides the time. */
    setTime(time: string) {
        if (this.props.time === time) return;
        this.props.time = time;
        this.paint();
    }

    setProgress(stars: number) {
        const { props } = this;
        if (!this.isNew) props.complete = true;
        if (stars === STARS) {
            this.timer = setTimeout(() => {
                props.showLittleTip = false;
                this.paint();
            }, 800);
        }
        props.progressbar = props.progressbar.map((isOn, i) => isOn || i < stars);
        props.isSkill = props.progressbar[STARS - 1];
        if (!this.isNew) this.paint();
    }

    click() {
        TAPS[this.props.name]?.(this);
    }

    openTask() {
        if (save_con.world.single(RewardBuffC).state) return;
        if (this.props.isSkill) {
            this.releaseSkill();
            return;
        }
        const { type, npcId, taskId, pos } = save_con.world.single(RewardC).getReward();
        if (type === RewardType.SLEEP) {
            popNew('app_c-stage_reward-client-conversation-conversation', { type, targetId: npcId });
        } else popNew('app_c-stage_reward-client-question-question', { type, taskId, pos });
    }

    /** Removes the finger that points at the button. */
    endHint() {
        notifyMsg('ev-ques');
        this.props.showRightPopbtn = false;
        this.paint();
    }

    override destroy() {
        clearTimeout(this.timer);
        return super.destroy();
    }

    private releaseSkill() {
        const guide = save_con.world.single(NewBieStepStorC);
        if (guide.poupedQues !== GUIDE_OVER && guide.poupedQues !== LAST_STEP) return;
        if (guide.poupedQues === LAST_STEP) {
            guide.poupedQues = GUIDE_OVER;
            guide.step++;
            this.endHint();
            setTimeout(() => {
                startDialog(SKILL_WARNING, 2);
            }, 5000);
        }
        save_con.world.single(SkillCmdC).releaseSkills();
        this.setProps({ onSkill: true, showLittleTip: false });
        RightBtnManage.timeFlag = false;
        RightBtnManage.buffFlag = true;
        EffectSceneModelManage.startReward();
        this.paint();
    }
}

const HINTS: Record<string, string> = { clickPrince: TASK, clickEn: TASK, clickAdBtn: 'sendMoney' };

register('showTips', (what) => {
    const button = RightBtnManage.getBtn(HINTS[what]) as TimeStateBtn | undefined;
    if (!button) return;
    button.props.showRightPopbtn = true;
    button.paint();
});
