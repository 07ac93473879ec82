import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { type DiaEvent, TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { SwitchSchoolStateCmdC } from 'app_b/ecs/component/school_fun_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import {
    followTarget,
    lookAtCharacter,
    moveToSecondOrgPre,
    moveToSecondPre,
    roomGuide,
} from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { Register } from 'app_b/widget/utils/page_register';
import { closeReport } from 'app_c/middle_eaxm/client/school_report';
import {
    addMidEaxmStep,
    addStep,
    bubble,
    clearWish,
    FIRST_STUDENT,
    followCook,
    guide,
    openMask,
    pause,
    resume,
    SECOND_STUDENT,
    showProfit,
    showStuMood,
    showStuTip,
    skipToNight,
    sleep,
    soon,
    startDialog,
    tip,
} from './lead';
import { type Line, talk } from './talk';

export {
    addMidEaxmStep,
    addStep,
    clickedEscapeStu,
    closeQues,
    endExam,
    followCook,
    isBusy,
    onlyStartDialog,
    showProfit,
    showStuMood,
    showStuTip,
    skipToNight,
    startDialog,
    thank,
    tipModel,
} from './lead';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/dialogues_sys/dialogues_util': typeof import('app_c/newbie/client/dialogues_sys/dialogues_util');
    }
}

/** The screen that shows the lines of a dialogue. */
export interface Story {
    closePage(): void;
}

let story: Story | undefined;

export const dialoguesInit = talk.load;
export const getDaiMap = talk.begin;

// ---- events of lines

const SIGNUP = 3;
const LIBRARY = 4;
const EXAM = 150000;
const BOX = 'app_c-newbie-client-dialogue_box-dialogue_box';
const CLASSROOM = 'school01$cla01';
const PARENT = 'school01$p_mod_teacher0210000000';

const close = () => story?.closePage();

function finish() {
    resume();
    close();
}

function show(uname: string) {
    moveToSecondOrgPre(uname);
    roomGuide(uname);
}

/** Ends the pause and starts another one: the school is saved when a pause starts. */
function restartPause() {
    resume();
    pause();
}

const page = (key: keyof typeof REGISTER_KEY) => Register.notifyMsg(REGISTER_KEY[key]);

let isKitchenStarted = false;

/** Events of the guides. Dialogue tables refer to them by name. */
export const exts = {
    // ---- the first employees
    goMoveFin() {
        addStep();
        close();
        moveToSecondOrgPre('school01$fin01');
        soon(() => startDialog(TidGroup.GetFin), 1000);
    },
    goGetFin() {
        close();
        tip('toGetFin');
        guide().cannotClickGetNpc = false;
    },
    goOffice() {
        finish();
        addStep();
        moveToSecondPre('school01$off01', 'off01_desk01');
        soon(() => startDialog(TidGroup.GetTeach), 1000);
    },
    goGetTeacher() {
        addStep();
        close();
        pause();
        tip('toGetTeacher');
        guide().cannotClickGetNpc = false;
    },
    goAopTea() {
        close();
        tip('toApoTea');
        guide().cannotClickGetNpc = false;
    },

    // ---- the first two students
    goEnterShcool() {
        finish();
        addStep();
        followTarget(FIRST_STUDENT);
    },
    goRegShcool() {
        finish();
        addStep();
    },
    goEnterClass() {
        finish();
        addStep();
    },
    goBuildFacilities1() {
        followTarget(null);
        close();
        addStep();
        show(CLASSROOM);
        guide().cannotClickAreaRoom = false;
    },
    goBuildFacilities2() {
        followTarget(null);
        addStep();
        close();
        show('school01$cla02lock');
        guide().cannotClickBuildLand = false;
    },
    goBuildFacilities3() {
        followTarget(null);
        showStuMood();
        showStuTip(FIRST_STUDENT, 'yinshuiji');
        bubble('water');
        close();
        addStep();
    },
    goBuildFacilities4(isNew = true) {
        followTarget(null);
        if (isNew) addStep();
        moveToSecondOrgPre(CLASSROOM);
        pause();
        soon(() => bubble('desk'), 230);
    },
    goBuildWater() {
        tip('installWater');
        guide().cannotClickUpFlica = false;
    },
    /**
     * Restarts the clock, so that the student finds the desk and starts the dialogue about thirst. A student who has
     * already looked for the desk in vain doesn't start it, so this function does after 8 seconds.
     */
    goGetReward() {
        resume();
        setTimeout(() => guide().step === 8 && startDialog(TidGroup.BuildClass2), 8000);
    },
    goGetReward1() {
        resume();
        guide().cannotClickGetRewards = false;
        clearWish(FIRST_STUDENT, 'yinshuiji');
        guide().showProfit = true;
        soon(() => {
            startDialog(TidGroup.FollowStu2, 1, false);
            showProfit();
        }, 4600);
    },
    goGetReward2() {
        clearWish(SECOND_STUDENT, 'zhuoyi');
        pause();
        soon(() => startDialog(TidGroup.CaptureStu), 1000);
    },
    goFollowStu2() {
        finish();
        notifyMsg('closeMask');
        followTarget(SECOND_STUDENT);
    },

    // ---- the day's programme, and lunch
    goTimelineShow() {
        close();
        addStep();
        restartPause();
        tip('showTime');
        soon(() => tip('clickTmeline'), 1500);
    },
    goCloseTimeshow() {
        close();
        addStep();
        restartPause();
        tip('closeTime');
        soon(() => {
            showStuTip(SECOND_STUDENT, 'dinner');
            showStuMood(SECOND_STUDENT);
        }, 500);
    },
    goClickBubble() {
        close();
        addStep();
        restartPause();
        bubble('canteen');
    },
    goBuildKitchen() {
        if (isKitchenStarted) return;
        isKitchenStarted = true;
        soon(() => {
            isKitchenStarted = false;
        }, 200);
        followTarget(null);
        resume();
        addStep();
        close();
        roomGuide('school01$can01lock');
        pause();
        guide().cannotClickBuildLand = false;
    },
    goUnlockCan: () => roomGuide('school01$can01'),
    goWatchCooking() {
        pause();
        addStep();
        close();
        followCook();
        tip('toGetCooker');
        guide().cannotClickGetNpc = false;
    },
    goFollowStu2ToCan() {
        finish();
        followCook();
        soon(() => {
            followTarget(SECOND_STUDENT);
            moveToSecondOrgPre(CLASSROOM);
            save_con.world.single(SwitchSchoolStateCmdC).setInfo('dinner_time', 1);
            tip('gotodinner');
        }, 1000);
    },
    goLookTable() {},
    goClickBubble2() {
        close();
        addStep();
        restartPause();
        bubble('table');
    },
    goBuildTable() {
        tip('installWater');
        guide().cannotClickUpFlica = false;
    },
    goShowEat() {
        clearWish(SECOND_STUDENT, 'dinnerchaire');
        finish();
        followTarget(SECOND_STUDENT);
        soon(() => startDialog(TidGroup.BigMoneyManCome), 8000);
    },

    // ---- the sponsor, and the first night
    goSchoolGate() {
        followTarget(null);
        finish();
        addStep();
        followTarget('school01$p_mod_money1');
        callSponsor();
    },
    /** The clock stays stopped, so that the sponsor waits for the player. */
    goClickMoneyNpc() {
        followTarget(null);
        close();
        if (guide().step < 20) addStep();
        tip('clickAdBtn');
    },
    goSkipNight() {
        finish();
        soon(sleep, 2000);
    },

    // ---- the principal's tasks
    goClickPrincipal() {
        tip('clickPrince');
        const button = RightBtnManage.getBtn('rewardTask');
        if (button) {
            button.props.showRightPopbtn = true;
            button.paint();
        }
        close();
    },
    goClickBlank() {
        tip('clickBlank');
        close();
    },
    goGetEnergy: close,
    goCloseNewbie: close,

    // ---- plants and flyers
    goClickFlower() {
        close();
        resume();
        moveToSecondOrgPre(CLASSROOM);
        soon(() => Interaction.areaRoomHit(CLASSROOM, 'cla01_plants', `${CLASSROOM}$cla01_plants`), 500);
    },
    goClickFlyAd() {
        close();
        notifyMsg('clickPointer', 'flyAd');
    },
    goStartDialog: () => startDialog(TidGroup.flyAd2, SIGNUP),
    goFolllowParent() {
        finish();
        callParent();
        followTarget(PARENT);
        openMask();
        soon(() => {
            notifyMsg('closeMask');
            bubble('parent');
            pause();
            startDialog(TidGroup.flyAd3, SIGNUP);
            followTarget(null);
            lookAtCharacter(PARENT);
        }, 500);
    },

    // ---- the exam
    goEaxm() {
        finish();
        showExamButton();
        guide().middleEaxmStep++;
        addStep();
        startDialog(EXAM);
        notifyMsg('Unlocking');
    },
    goClickMidEaxm() {
        tip('clickEaxmBtn');
        tip('clickPrince');
        close();
    },
    goShowChinese() {
        close();
        notifyMsg('showMath', 1);
    },
    goIntroRate() {
        close();
        notifyMsg('closeShowMask');
        addMidEaxmStep();
        pause();
        popNew('app_c-newbie-client-score-score');
    },
    goShowMath() {
        close();
        notifyMsg('showMath', 2);
    },
    goGetMathTea() {
        close();
        closeReport();
        RightBtnManage.closeBtn('MiddleEaxm');
        pause();
        tip('toGetTeacher');
        guide().cannotClickGetNpc = false;
    },

    // ---- the library
    goLibrary() {
        resume();
        guide().libraryStep++;
        addStep();
        close();
        show('school01$lib01lock');
        soon(pause, 200);
    },
    goStuMoveToLibrary() {
        finish();
        callReader();
        soon(() => startDialog(TidGroup.library3, LIBRARY), 1500);
    },
    goBookIcon() {
        close();
        page('lock_library');
    },
    goBookDetail() {
        close();
        page('book_pointer');
    },
    goBookCollect() {
        close();
        page('book_detail_pointer');
    },
    goShowStuBorrowBook() {
        resume();
        close();
        page('close_book');
    },

    // ---- the end of a guide, and jumps to a line
    goSkip() {
        talk.rewind();
        finish();
        skipToNight(68);
    },
    libraryOver() {
        guide().libraryStep = GUIDE_OVER;
        addStep();
        talk.unload();
        finish();
    },
    newbieOver: talk.unload,
    goto: (line: string | number) => talk.goTo(Number(line)),
    over() {
        talk.unload();
        finish();
    },
};

// ---- creating characters and the exam button

/** Creates a character. One with a name is only created if it isn't in the school already. */
function call(...who: Parameters<NpcCreateCmdC['createNpc']>) {
    const uname = who[3];
    if (!uname || byNamegetRealEid(uname) === null) save_con.world.single(NpcCreateCmdC).createNpc(...who);
}

export const callSponsor = () => call('go_intoSchool', NpcType.rew, [22, 0, 30]);
const callParent = () => call(null, NpcType.par, [16, 0, 30], PARENT);
export const callReader = () => call('go_library', NpcType.stu, [-12, 0, -10], 'school01$p_mod_student03300');
export const showExamButton = () => RightBtnManage.createBtn('MiddleEaxm', 'tb_biyebuff', undefined, true);

// ---- running events and choosing the next line

const JUMPS: Record<string, () => void> = {
    giveGold: () => talk.goTo(102140),
    freeGold: () => talk.goTo(102130),
    endGold: () => talk.goTo(102150),
    'newbieStory Over': talk.goToEnd,
};

const GOTO = /^goto\D*(\d+)$/;

/** Runs a jump immediately, and other events after `action` has returned, so that the next line is shown first. */
function run(event: string) {
    const line = GOTO.exec(event)?.[1];
    if (line) return talk.goTo(Number(line));
    const [name, argument] = event.split('.');
    const step = (Object.hasOwn(exts, name) ? exts[name as keyof typeof exts] : undefined) as
        | ((argument?: string) => void)
        | undefined;
    if (step) soon(() => (argument === undefined ? step() : step(argument)));
}

/** Runs the event of the current line, and returns the next line. With a `name`, only runs that jump. */
export function action(name?: string, screen?: Story): Line | typeof DiaEvent.over | undefined {
    if (screen) story = screen;
    if (name) {
        JUMPS[name]?.();
        return undefined;
    }
    const event = talk.current()?.event;
    if (event) run(event);
    return talk.next();
}

/** Runs the event of the current line, and goes to the next line. */
export const nextNewbie = () => void action();

/** Shows each line of the first dialogue table once, so that its glyphs are cached before they are needed. */
export function loadWrod(done: () => void) {
    talk.load(1);
    const box = findScreen<{ changeWord(text: string): void; close(): void }>(BOX);
    const lines = talk.lines();
    const timer = setInterval(() => {
        const line = lines.shift();
        if (line) {
            box?.changeWord(line.content);
            return;
        }
        clearInterval(timer);
        box?.close();
        done();
    }, 16);
}
