import { save_con } from 'app_a/cmd/data_con';
import { closeTaskBtnAnim } from 'app_a/util/animation';
import { popNew, popTip } from 'app_a/util/open';
import { LEAVESCHOOL, MORNING } from 'app_b/constant/school_con';
import { SkippingNightCmdC } from 'app_b/ecs/component/school_fun_c';
import { RedPointState } from 'app_b/ecs/component/school_show_c';
import { DecorationStoreC, DoubleProfitBuffC, NewBieStepStorC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { isAfterSchool } from 'app_b/scene/system/school_night_sys';
import { guideNow } from 'app_b/utils/guide_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { taskBtnForelet } from 'app_c/task/client/task_btn/task_btn';
import { hideAnim } from 'app_c/widget/tool/anim';
import { keepInSafeArea } from 'app_c/widget/tool/safe_area';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { APPOINT, answerNotices, Hint } from './notices';

interface BottomButton {
    btnName: string;
    text: string;
    icon: boolean;
    /** Whether a guide points at the button. */
    isTip: boolean;
}

interface Props {
    bottomBtn: [appoint: BottomButton, staff: BottomButton];
    /** What a guide points at; a value of `Hint`. */
    showTips: number;
    showTaskTips: boolean;
    showRightPopbtn: boolean;
    showAdBtn: boolean;
    /** Type of staff for which the staff screen opens next. */
    newbieType: number;
    flyAd: boolean;
    lockBottomBtn: boolean;
    /** Whether the first guide is over: the opposite of the saved `isNewbie`. */
    isNewbie: boolean;
    timeshow: boolean;
    isNewbieShow: boolean;
    /** Whether the column of offers is hidden, together with the bottom buttons. */
    isAside: boolean;
    isShowTask: boolean;
    libsIcon: boolean;
    libsIconAnim: boolean;
    complete: boolean;
    npcRedPoint: boolean;
    appointRedPoint: boolean;
    showCard: boolean;
}

export const WIDGET_NAME = 'app_c-main-client-main';
export const mainForelet = new Forelet();

const TIP = 'app_a-widget-tips-tips';
const NIGHT_OFFER = 'app_c-dialog_box-night_tips-night_tips';
const LIBRARY = 'school01$lib01';
const WISHING_GARDEN = 'school01$par01';

/** Step of the first guide from which the clock is shown. */
const CLOCK_STEP = 12;
const FLYER_TALK = { group: 136000, kind: 3 };

const guide = () => save_con.world.single(NewBieStepStorC);
/** Whether a guide decides what the player may tap. */
const isLed = () => guideNow(guide()) !== undefined;

function readBadges() {
    const badges = { complete: false, npcRedPoint: false, appointRedPoint: false };
    for (const [key, isOn] of save_con.world.single(RedPointState).getRedPoint()) {
        if (key === 'task') badges.complete = isOn;
        else if (key === 'appo') badges.appointRedPoint = isOn;
        else if (isOn) badges.npcRedPoint = true;
    }
    return badges;
}

const button = (btnName: string): BottomButton => ({ btnName, text: '', icon: true, isTip: false });

/** The main screen, which stays over the school. */
export class Main extends Widget<Props> {
    private isTaskTapped = false;

    override create() {
        super.create();
        PageManage.addPage(WIDGET_NAME, mainForelet, this);
        const { isNewbie, step, flyAd, middleEaxmStep } = guide();
        this.props = {
            ...readBadges(),
            bottomBtn: [button('zybtn_student'), button('zybtn_teacher')],
            showTips: Hint.none,
            showTaskTips: false,
            showRightPopbtn: false,
            showAdBtn: false,
            newbieType: 0,
            flyAd,
            lockBottomBtn: !isNewbie && middleEaxmStep === 0,
            isNewbie: !isNewbie,
            timeshow: !isNewbie || step >= CLOCK_STEP,
            isNewbieShow: false,
            isAside: false,
            isShowTask: save_con.world.single(TaskStoreC).getCurrentTask() !== 0,
            libsIcon: false,
            libsIconAnim: false,
            showCard: false,
        };
        this.showRoomButtons();
        keepInSafeArea(this);
    }

    // ---- called by other modules

    /** If the first guide is over, shows what is hidden while it runs. */
    noviceFinish() {
        this.change({ isNewbie: !guide().isNewbie });
    }

    changeRedPoint(complete = false, npcRedPoint = false, appointRedPoint = false) {
        const { props } = this;
        const { libsIcon, showCard } = props;
        // During the library guide, a notice makes the library's button appear.
        if (guideNow(guide()) !== 'library') this.showRoomButtons();
        const isSame =
            props.npcRedPoint === npcRedPoint &&
            props.appointRedPoint === appointRedPoint &&
            props.libsIcon === libsIcon &&
            props.showCard === showCard;
        props.complete = complete;
        if (!isSame) this.change({ npcRedPoint, appointRedPoint });
    }

    /** Removes the task button after the last task. */
    closeTask() {
        if (!this.props.isShowTask) return;
        const fade = () => closeTaskBtnAnim(this, 'task', () => this.change({ isShowTask: false }));
        const task = taskBtnForelet.widgets[0] as unknown as { closeProgress(done: () => void): void } | undefined;
        if (task) task.closeProgress(fade);
        else fade();
    }

    /**
     * Hides or shows the elements at the top or bottom. The column of offers is hidden with the bottom buttons, because
     * the list of a room's facilities would cover it.
     */
    hideIcon(position: string, hide: boolean) {
        if (position === 'bottom') this.change({ isAside: hide });
        hideAnim(this, position, position, hide);
    }

    quesClick() {
        this.change({ showRightPopbtn: false, showAdBtn: false });
    }

    showSche() {
        this.change({ isNewbieShow: false });
    }

    change(props: Partial<Props>) {
        Object.assign(this.props, props);
        this.paint();
    }

    // ---- taps

    down(id: string) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        IDdownAnim(this, id);
    }

    up(id: string) {
        IDupAnim(this, id);
    }

    /** Opens the statistics or the album. */
    rightBtnClick(index: number) {
        if (isLed()) return;
        popNew(index === 0 ? 'app_c-statistics-statistics' : 'app_c-card-client-card-card');
    }

    /** Opens the teachers' competition. */
    outsideStudy() {
        popNew('app_c-school_competition-client-school_competition');
    }

    bottomBtnClick(index: number) {
        const { isNewbie, middleEaxmStep } = guide();
        if (!isNewbie && middleEaxmStep === 0) {
            popTip(TIP, { text: '第二学期期中考试结束后，开放此功能！' });
            return;
        }
        const tapped = this.props.bottomBtn[index];
        if (isLed() && !tapped.isTip) return;
        if (tapped.isTip) {
            tapped.isTip = false;
            this.paint();
            guide().cannotClickGetNpc = true;
        }
        if (index === APPOINT) {
            popNew('app_c-appoint-client-appoint_page-appoint_page');
            return;
        }
        popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: this.props.newbieType });
        this.props.newbieType = 0;
    }

    checkTask() {
        if (this.isTaskTapped) return;
        this.isTaskTapped = true;
        const timer = setTimeout(() => {
            this.isTaskTapped = false;
        }, 100);
        this.atEnd(() => clearTimeout(timer));
        if (isLed()) return;
        // All tasks are done, but the button is still folding away.
        if (save_con.world.single(TaskStoreC).getCurrentTask() === 0) return;
        const newbieTip = this.props.showTaskTips;
        if (newbieTip) {
            this.change({ showTaskTips: false });
            guide().cannotClickGetRewards = true;
        }
        popNew('app_c-task-client-task', { newbieTip });
    }

    watchAD() {
        const { state, lastTime } = save_con.world.single(DoubleProfitBuffC);
        if (isLed() || state || lastTime !== 0) return;
        popNew('app_c-dialog_box-dialog_box', { type: 'doub' });
    }

    watchFlyersAD() {
        const { sec } = save_con.world.single(TimelineC).schoolTimeInfo;
        if (sec < MORNING + 5 || sec > LEAVESCHOOL) {
            const canSkip = isAfterSchool(sec) && !save_con.world.single(SkippingNightCmdC).getState();
            const open = canSkip ? popNew : popTip;
            open(canSkip ? NIGHT_OFFER : TIP, { text: '请在白天上学时分发传单' });
            return;
        }
        const record = guide();
        if (isLed()) return;
        if (!record.flyAd) {
            record.flyAd = true;
            record.step++;
            this.change({ flyAd: true, showTips: Hint.none });
            startDialog(FLYER_TALK.group, FLYER_TALK.kind);
        }
        popNew('app_c-dialog_box-dialog_box', { type: 'flyers' });
    }

    openLibs() {
        const record = guide();
        // During a guide, the button only works while the library guide points at it.
        if (isLed() && !this.props.libsIconAnim) return;
        this.change({ libsIconAnim: false });
        if (record.libraryStep === 2) {
            pauseFrameTime(false);
            record.libraryStep++;
            record.step++;
            setTimeout(() => pauseFrameTime(true), 200);
        }
        popNew('app_c-library-client-library');
    }

    openStrategy() {
        if (!isLed()) popNew('app_c-strategy-strategy_content-strategy_content');
    }

    /** Shows the buttons of the library and the album once their rooms are built. */
    private showRoomButtons() {
        const rooms = save_con.world.single(DecorationStoreC).getUnlockList();
        this.props.libsIcon ||= rooms.includes(LIBRARY);
        this.props.showCard ||= rooms.includes(WISHING_GARDEN);
    }
}

answerNotices(() => mainForelet.getWidget<Main>(WIDGET_NAME));
