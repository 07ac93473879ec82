/*
 * Carries changes of the school's data to the screens that are open. Screens register a live list
 * of widgets under a slot, and each listener here calls methods on them by name through
 * `callScreen`, which does nothing for a slot without widgets. The change of time is the busiest
 * path: it refreshes clocks and countdowns and, at payment times, shows notes with the amounts.
 * Some changes open a new screen with `popNew` instead.
 */
import { AdaptationManage } from 'app_a/root/adaptation';
import { popNew } from 'app_a/util/open';
import { MORNING, NIGHT, SECONDCLASS, THIRDCLASS } from 'app_b/constant/school_con';
import { ClassroomBindStoreC, RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcEnrolmentEndCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { AppointState, RecruitNpcState, RecruitNpcStateFlag } from 'app_b/ecs/component/school_show_c';
import {
    ActionStoreC,
    DecorationStoreC,
    DoubleProfitBuffC,
    FlyersC,
    NewBieStepStorC,
    RewardBuffC,
    SchoolLevelC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { MUSICPATH } from 'app_b/scene/manage/music_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { getGameTime } from 'app_b/utils/school_time_tool';
import { getHourlySpend, getIncome } from 'app_b/widget/economy/economy_tool';
import { PauseSingle } from 'zu_common/scene/single/global';
import type { Widget } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';
import { SoundResMgr } from 'zu_utils/res/sound';
import { listenModify, type ModifyEvent, read, type Single, type World } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'app_b/scene/system/school_ui_sys';

/** Screens that are updated when the school changes. */
export enum waitWidgetName {
    /**
     * The values are the keys of `wiatUpdateView`, whose initial content is built by counting from
     * 0, so they have to stay consecutive.
     */
    income = 0,
    school_info = 1,
    time_info = 2,
    facilities = 3,
    gold = 4,
    task = 5,
    luckdraw = 6,
    recruit_list = 7,
    skip_night = 8,
    question = 9,
    task_btn = 10,
    stu_info = 11,
    flyers = 12,
    recruit = 13,
    npcList = 14,
    appoint = 15,
    level = 16,
    /**
     * Has to remain the highest value, because the map of slots is created with `subtips + 1`
     * entries.
     */
    subtips = 17,
}

/**
 * Shape assumed for widget methods that are looked up by name. Neither the arguments nor the
 * existence of the method is checked by the compiler.
 */
type Method = (...args: unknown[]) => void;

/** Game seconds between two payments; half of it while the principal's skill is active. */
const PAYMENT_INTERVAL = 30;
/** Offset of the first payment note from the top of the safe area, in layout units. Added to the note's own `top`. */
export const NOTES_TOP = 264;
/** Added to `NOTES_TOP` during lessons, when the screen also shows their subject. */
const LESSON_OFFSET = 140;

/**
 * Looked up on each call rather than once, and `undefined` if the module can't be reached. The
 * notes are then left out without an error.
 */
const notes = () => reach('app_c/gold/gold_tips_manage')?.GoldTipsManage;

/** Calls the open screens when the school changes. */
export class SchoolUISys {
    /**
     * Starts with an empty list for each slot, so a screen that has never registered counts as
     * closed.
     */
    readonly wiatUpdateView = new Map<waitWidgetName, readonly Widget[]>(
        Array.from({ length: waitWidgetName.subtips + 1 }, (_, slot) => [slot, []]),
    );
    /**
     * Set in `setup`, and needed by the methods that read singles beyond those they are given.
     */
    private world!: World;

    setup(world: World) {
        this.world = world;
    }

    /** Registers the live list of a screen's open widgets. Replaces the previous list of the slot. */
    addWiatUpdateView(slot: waitWidgetName, widgets: readonly Widget[]) {
        // Keeps the list itself and not a copy, so widgets that the owner adds or removes later
        // are seen without registering again.
        this.wiatUpdateView.set(slot, widgets);
    }

    // ---- time

    @listenModify(TimelineC)
    @read(TimelineC)
    changeStateInfo(_event: ModifyEvent, [{ data: timeline }]: [Single<TimelineC>]) {
        // One listener serves everything that depends on the clock, so this runs for each notified
        // second. `sec` is the second of the day, and `getGameTime` turns it into the displayed
        // text, such as 07:16 for 218.
        const clock = timeline.schoolTimeInfo;
        const { sec } = clock;
        const text = getGameTime(sec);
        this.callScreen(waitWidgetName.school_info, 'setTime', text, sec);
        // The range wraps around midnight, hence "or": it begins more than 30 seconds after
        // `NIGHT` and lasts until two seconds before `MORNING`.
        this.callScreen(waitWidgetName.school_info, 'showNightTips', sec > NIGHT + 30 || sec <= MORNING - 2);
        this.callScreen(waitWidgetName.time_info, 'setTime', text, clock);
        this.callScreen(waitWidgetName.luckdraw, 'calcTime');
        this.callScreen(waitWidgetName.question, 'calcTime');
        this.callScreen(waitWidgetName.skip_night, 'setTime');
        this.economyAddShowTips(sec);
        // The flags spare a refresh for buttons and countdowns that are not running. The market at
        // the end has no such flag and is refreshed each time.
        if (RightBtnManage.timeFlag || RightBtnManage.buffFlag) RightBtnManage.refreshTime();
        if (CountDownManage.adBuff) CountDownManage.refreshBuffTime();
        if (CountDownManage.onCooling) CountDownManage.refreshCoolingTime();
        if (CountDownManage.flyersAutoIncreace) CountDownManage.refreshFlyersTime();
        CountDownManage.refreshMarketTime();
    }

    /** Shows the income and the wages of a payment as notes. */
    private economyAddShowTips(sec: number) {
        const { isNewbie, showProfit } = this.world.single(NewBieStepStorC);
        // With the skill active, the interval is 15, so seconds 15, 30 and 45 qualify; without it
        // only 30 does.
        const interval = this.world.single(RewardBuffC).state ? PAYMENT_INTERVAL / 2 : PAYMENT_INTERVAL;
        // `showProfit` lifts the restriction to payment times, but not the conditions of the next
        // line.
        if (sec % interval !== 0 && !showProfit) return;
        // Notes appear from `MORNING` up to but excluding `NIGHT`, not during the newbie phase,
        // and only at normal speed, since at a higher one they would follow each other too quickly
        // to read.
        if (sec >= NIGHT || sec < MORNING || isNewbie || this.world.single(PauseSingle).speedRate !== 1) return;
        const economy = this.world.single(EconomyC);
        // The amounts are computed from the current economy for display. Nothing is booked here,
        // so the notes agree with the balance only as long as the payment uses the same seconds
        // and formulas.
        const { schSubsidy, stuSubsidy } = getIncome(economy);
        const times = this.world.single(DoubleProfitBuffC).state ? 'X2' : '';
        const lines: [amount: number, text: string][] = [
            [schSubsidy, `国家补贴${times}`],
            [stuSubsidy, `学生补贴${times}`],
            [-getHourlySpend(economy), '员工工资'],
        ];
        void SoundResMgr.play(MUSICPATH.INCOMETIPS, 1);
        // The two lesson seconds are tested as well, because the screen with the subject may not
        // have registered its widget yet when the lesson begins.
        const isLesson = this.isOpen(waitWidgetName.subtips) || sec === SECONDCLASS || sec === THIRDCLASS;
        // An amount of 0 gets no note.
        for (const [amount, text] of lines) if (amount) notes()?.addInfo(amount, text);
        // The offset is 264 plus the safe area, or 404 plus the safe area during a lesson. It is
        // set before the page opens.
        notes()?.setHeight(NOTES_TOP + AdaptationManage.screenInfo.top + (isLesson ? LESSON_OFFSET : 0));
        notes()?.openMsgPage();
    }

    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, TimelineC)
    popTimeTips(
        _event: ModifyEvent,
        [{ data: school }, { data: timeline }]: [Single<GlobalSchoolState>, Single<TimelineC>],
    ) {
        // Comes before the conditions below, so the button is also closed at other speeds and for
        // new players.
        const state = school.get();
        if (state === 'leave_school') RightBtnManage.closeBtn('sendMoney');
        if (this.world.single(PauseSingle).speedRate !== 1 || this.world.single(NewBieStepStorC).isNewbie) return;
        const { sec } = timeline.schoolTimeInfo;
        // The clock is brought up to date first, because the tip appears on the same screen.
        this.callScreen(waitWidgetName.school_info, 'setTime', getGameTime(sec), sec);
        this.callScreen(waitWidgetName.school_info, 'popTimeTips');
        // `cook_meal` is the one state that leaves an open subject screen as it is. `have_class`
        // opens one, and any other state closes it.
        if (state === 'have_class') popNew('app_c-time_tips-sub_tips-sub_tips');
        else if (state !== 'cook_meal') this.callScreen(waitWidgetName.subtips, 'close');
    }

    // ---- what the player has built, hired, done

    @listenModify(DecorationStoreC)
    changeDecoration() {
        // A new decoration can matter to the list of facilities, to the tasks and to the number of
        // students, so all three are refreshed.
        this.callScreen(waitWidgetName.facilities, 'initComponentData');
        this.callScreen(waitWidgetName.task_btn, 'taskUpdate');
        this.callScreen(waitWidgetName.stu_info, 'setStuNum');
    }

    @listenModify(NpcEnrolmentEndCmdC)
    changeNpcNum() {
        this.callScreen(waitWidgetName.stu_info, 'setStuNum');
    }

    @listenModify(TaskStoreC)
    changeTask() {
        this.callScreen(waitWidgetName.task_btn, 'taskUpdate');
        // This screen is called as `taskUpdata`, while the button above uses `taskUpdate`.
        // `callScreen` skips unknown names silently, so a mix-up would only show as a screen that
        // is not refreshed.
        this.callScreen(waitWidgetName.task, 'taskUpdata');
    }

    @listenModify(FlyersC)
    changeFlyers() {
        this.callScreen(waitWidgetName.flyers, 'setNum');
    }

    @listenModify(RecruitNpcState)
    @read(RecruitNpcState)
    changeRecruit(_event: ModifyEvent, [{ data: answer }]: [Single<RecruitNpcState>]) {
        const { success, dismiss } = RecruitNpcStateFlag;
        // `info` may be absent, in which case neither state matches and the list stays as it is.
        const state = answer.info?.state;
        // Other answers don't refresh the list.
        if (state === success || state === dismiss) this.callScreen(waitWidgetName.npcList, 'refresh');
    }

    @listenModify(NpcStoreC)
    changeNpc() {
        this.callScreen(waitWidgetName.stu_info, 'setStuNum');
        this.callScreen(waitWidgetName.task_btn, 'taskUpdate');
    }

    @listenModify(ActionStoreC)
    changeAction() {
        this.callScreen(waitWidgetName.task_btn, 'taskUpdate');
    }

    @listenModify(ClassroomBindStoreC)
    changeClassroomBind() {
        this.callScreen(waitWidgetName.task_btn, 'taskUpdate');
    }

    @listenModify(RecruitListStoreC)
    changeRecruitList() {
        this.callScreen(waitWidgetName.recruit, 'refreshPage');
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('刷新招募页面');
    }

    @listenModify(AppointState)
    updataAppointPage() {
        this.callScreen(waitWidgetName.appoint, 'refresh');
    }

    @listenModify(SchoolLevelC)
    updataSchoollevel() {
        // Each notification of `SchoolLevelC` opens this screen. No levels are compared here, so a
        // notification should mean a real rise.
        popNew('app_c-level_des-level_up-level_up');
    }

    /**
     * The lists are live, so their length tells whether a screen is open at this moment.
     */
    private isOpen = (slot: waitWidgetName) => (this.wiatUpdateView.get(slot)?.length ?? 0) > 0;

    /** Calls a method of the open widgets. Iterates over a copy, since a widget may close itself meanwhile. */
    private callScreen(slot: waitWidgetName, method: string, ...args: unknown[]) {
        if (!this.isOpen(slot)) return;
        for (const widget of [...this.wiatUpdateView.get(slot)!]) {
            // Widgets that lack the method are passed over. Since the name is a plain string,
            // renaming a widget's method requires changing it in this class too.
            (widget as unknown as Record<string, Method | undefined>)[method]?.(...args);
        }
    }
}
