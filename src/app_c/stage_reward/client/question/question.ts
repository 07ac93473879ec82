import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { register } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { formatTime } from 'app_a/util/tool';
import { RewardQA } from 'app_b/cfg/school_reward_qa/rewardQA.struct';
import { RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { getFindCfg } from 'app_b/scene/manage/right_popbtn_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';
import { taskGuide } from '../../task_guide';

interface Props {
    type: RewardType;
    taskId: number;
    /** Position of the lost thing. */
    pos?: number[];
    desc?: string;
    options: string[];
    /** The right option. */
    answer?: string;
    findPic?: string;
    /** Text with the remaining time. */
    timer: string;
    /** Whether a guide points beside the page. */
    showBlank: boolean;
}

export const WIDGET_NAME = 'app_c-stage_reward-client-question-question';
const RESULT = 'app_c-stage_reward-client-result-result';
/** Delay that leaves the player time to read the text first. */
const POINT_DELAY_MS = 2000;
const OFFER = 'app_c-dialog_box-night_tips-night_tips';

export const questionForelet = new Forelet();

/** Shows a student's question, or a lost item that the player can look for. */
export class Question extends PopUp<Props> {
    protected override panelId = 'content';

    override setProps({ type, taskId, pos }: Pick<Props, 'type' | 'taskId' | 'pos'>) {
        this.props = { type, taskId, pos, options: [], timer: '', showBlank: false };
        if (this.isSearch) {
            const thing = getFindCfg()?.get(taskId);
            Object.assign(this.props, { desc: thing?.desc, findPic: thing?.psdName });
            return;
        }
        const question = getMap(RewardQA, taskId);
        if (!question) return;
        const { desc, option1, option2 } = question;
        const options = Math.random() < 0.5 ? [option1, option2] : [option2, option1];
        Object.assign(this.props, { desc, options, answer: option1 });
    }

    override create() {
        super.create();
        followSchool(this, waitWidgetName.question, questionForelet);
        PageManage.addPage(WIDGET_NAME, questionForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        if (this.isSearch) taskGuide.begin();
    }

    override firstPaint() {
        super.firstPaint();
        this.calcTime();
    }

    get isSearch() {
        return this.props.type === RewardType.FIND;
    }

    /** Shows the remaining time, or closes the page if the time is up. */
    calcTime() {
        if (this.isClosing) return;
        const task = save_con.world.single(RewardStateC);
        this.props.timer = task.timer > 0 ? formatTime(task.timer) : '';
        this.paint();
        if (task.timer > 0) return;
        task.resetState();
        this.autoClosePage();
    }

    chooseAnswer(index: number) {
        const { type, options, answer } = this.props;
        this.leave(() => popNew(RESULT, { type, isRight: options[index] === answer }));
    }

    /** Closes the page; the task continues. For a search, the camera moves to the lost thing. */
    closePage() {
        const { pos } = this.props;
        this.leave(() => {
            if (this.isSearch && pos) Interaction.cameraMoveToTarget({ x: pos[0], z: pos[2] }, false);
            taskGuide.search();
        });
    }

    /** Points beside the page, once the guide has explained what to look for. */
    pointBeside() {
        if (this.isClosing || !taskGuide.isReading()) return;
        this.props.showBlank = true;
        this.paint();
    }

    down(id: string) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        IDdownAnim(this, id);
    }

    up(id: string) {
        IDupAnim(this, id);
    }

    /** Closes the page when the time is up, and offers another task for a video. */
    autoClosePage() {
        this.leave(() => popNew(OFFER, { btnText: '重新获取', text: '观看广告即可重新获得任务' }));
    }

    private leave(after: () => void) {
        this.shrinkAway(() => {
            this.ok?.();
            after();
        });
    }
}

register('showTips', (what) => {
    if (what !== 'clickBlank') return;
    setTimeout(() => questionForelet.getWidget<Question>(WIDGET_NAME)?.pointBeside(), POINT_DELAY_MS);
});
