import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { EVENSTUDY, FIRSTCLASS, MORNING } from 'app_b/constant/school_con';
import { ClassroomBindStoreC, LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import type { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { SendMoneyState } from 'app_b/ecs/component/school_show_c';
import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { beginMorning } from 'app_b/ecs/system/guide_show_sys';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { GUIDE_OVER, guideNow } from 'app_b/utils/guide_tool';
import { followTarget, moveToSecondOrgPre, moveToSecondPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { hasIdleTeacher } from 'app_c/ecs/system/school_opening';
import type { PauseSingle } from 'zu_common/scene/single/global';
import { now } from 'zu_utils/lang/time';
import { callReader, callSponsor, exts, showExamButton } from './dialogues_util';
import {
    addStep,
    endExam,
    FIRST_STUDENT,
    groupOfStep,
    pause,
    resume,
    SECOND_STUDENT,
    showProfit,
    showStuMood,
    showStuTip,
    sleep,
    startDialog,
    tip,
} from './lead';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/dialogues_sys/recovery_newbie': typeof import('app_c/newbie/client/dialogues_sys/recovery_newbie');
    }
}

// Continues the guides after a restart. The save contains the current step, but not the dialogues and fingers that
// belong to it, so they are shown again. Where a step waits for the player, the clock is stopped.

const CLASSROOM = 'school01$cla01';
const CANTEEN = 'school01$can01';
const TABLE = `${CANTEEN}$can01_table01`;
const LIBRARY = 'school01$lib01';
const SIGNUP = 3;
const LIBRARY_TALKS = 4;
const SPONSOR = 'school01$p_mod_money1';

interface School {
    guide: NewBieStepStorC;
    sec: number;
    day: number;
    unlocked: string[];
}

// ---- the first guide

const sayStep = () => startDialog(groupOfStep());

const isHired = (type: number) => !!save_con.world.single(NpcStoreC).npcNum.get(type)?.length;

function lookAtCanteen(unlocked: string[]) {
    if (unlocked.includes(CANTEEN)) moveToSecondPre(CANTEEN, 'can01_cookben');
    else moveToSecondOrgPre(`${CANTEEN}lock`);
}

function inClassroom(then: (school: School) => void) {
    return (school: School) => {
        moveToSecondOrgPre(CLASSROOM);
        then(school);
    };
}

/** Asks again for something that the player hasn't bought yet. */
function askAgain({ guide }: School) {
    guide.step--;
    sayStep();
}

function showHunger() {
    showStuTip(SECOND_STUDENT, 'dinner');
    showStuMood(SECOND_STUDENT);
}

/** Starts again at lunch, where the guide asks for a table. */
function callToLunch(guide: NewBieStepStorC) {
    guide.step = 16;
    startDialog(TidGroup.SucGetCooker);
}

function furnishCanteen({ guide, unlocked }: School) {
    lookAtCanteen(unlocked);
    if (unlocked.includes(TABLE)) startDialog(TidGroup.BigMoneyManCome);
    else if (isHired(NpcType.che)) callToLunch(guide);
    else {
        guide.step = 15;
        startDialog(TidGroup.GetCooker);
    }
}

function awaitSponsor({ guide, unlocked }: School) {
    if (unlocked.includes(TABLE)) {
        resume();
        callSponsor();
        followTarget(SPONSOR);
        return;
    }
    moveToSecondPre(CANTEEN, 'can01_cookben');
    callToLunch(guide);
}

const STEPS: Record<number, (school: School) => void> = {
    1: sayStep,
    2: sayStep,
    3() {
        moveToSecondPre('school01$off01', 'off01_desk01');
        pause();
        setTimeout(startDialog, 1000, TidGroup.GetTeach);
    },
    8: inClassroom((school) => (school.unlocked.includes(`${CLASSROOM}$cla01_desk01`) ? sayStep() : askAgain(school))),
    9: inClassroom((school) => {
        if (!school.unlocked.includes(`${CLASSROOM}$cla01_waterdis`)) return askAgain(school);
        startDialog(groupOfStep(), 1, false);
        showProfit(true);
    }),
    10: inClassroom(() => {
        showStuTip(SECOND_STUDENT, 'zhuoyi');
        showStuMood(SECOND_STUDENT);
        exts.goBuildFacilities4(false);
        exts.goBuildWater();
    }),
    11: inClassroom(sayStep),
    12: inClassroom(() => {
        pause();
        tip('showTime');
        setTimeout(tip, 1500, 'clickTmeline');
    }),
    13: inClassroom(() => {
        tip('closeTime');
        startDialog(TidGroup.WantWatchCan);
        setTimeout(showHunger, 500);
    }),
    14({ unlocked }) {
        lookAtCanteen(unlocked);
        sayStep();
    },
    15({ guide, unlocked }) {
        lookAtCanteen(unlocked);
        if (unlocked.includes(CANTEEN)) return startDialog(TidGroup.GetCooker);
        pause();
        roomGuide(`${CANTEEN}lock`);
        guide.cannotClickBuildLand = false;
    },
    16: furnishCanteen,
    17: furnishCanteen,
    18: furnishCanteen,
    19: awaitSponsor,
    20: awaitSponsor,
    // The sponsor has paid already. `GuideTimeSys` starts the second morning.
    21({ day, sec }) {
        if (day === 1) startDialog(TidGroup.FirstEndWords);
        else if (sec < MORNING) setTimeout(sleep, 1000);
    },
};
/** First step of the second morning. Each step of that morning asks for one desk. */
const DESKS = 22;

/** What the first guide does, by step, if the expected character doesn't come. */
const FALLBACKS: Record<number, () => void> = {
    9: () => exts.goBuildFacilities4(),
    16() {
        addStep();
        startDialog(TidGroup.CookDeskNone);
    },
    19: welcomeSponsor,
    20: welcomeSponsor,
};

function welcomeSponsor() {
    save_con.world.single(SendMoneyState).state = true;
}

/** Steps and game seconds at which the first student arrives, enrols, goes to the classroom and finds no desk. */
const ARRIVAL = { from: 4, to: 7, seconds: [0, 3, 10, 17].map((later) => FIRSTCLASS + later) };

function followArrival(guide: NewBieStepStorC, sec: number) {
    followTarget(FIRST_STUDENT);
    const place = ARRIVAL.seconds.indexOf(sec);
    if (place < 0) return resume();
    const step = ARRIVAL.from + place;
    startDialog(1000 * (100 + step));
    if (guide.step > step) guide.step--;
}

function leaveFirstGuide(guide: NewBieStepStorC, unlocked: string[]) {
    if (!guideNow(guide) && !unlocked.includes(CANTEEN)) roomGuide(`${CANTEEN}lock`);
    findScreen<{ noviceFinish(): void }>('app_c-main-client-main')?.noviceFinish();
    if (guideNow(guide) === 'tasks') {
        guide.poupedQues = GUIDE_OVER;
        addStep();
    }
    if (guideNow(guide) === 'flyers') handOutFlyers(guide);
}

/** Continues the flyer guide: the player first takes some flyers, then gives one to a parent. */
function handOutFlyers({ clickFlyAd }: NewBieStepStorC) {
    if (!clickFlyAd) return exts.goFolllowParent();
    startDialog(TidGroup.flyAd1, SIGNUP);
    popNew('app_c-dialog_box-dialog_box', { type: 'flyers' });
}

export function recoveryNewbie(
    guide: NewBieStepStorC,
    _creation: NpcCreateCmdC,
    sec: number,
    day: number,
    unlocked: string[],
) {
    if (!guide.isNewbie) return leaveFirstGuide(guide, unlocked);
    if (guide.step === 0) return;
    const isArriving = guide.step >= ARRIVAL.from && guide.step <= ARRIVAL.to;
    if (isArriving && isHired(NpcType.tea)) return followArrival(guide, sec);
    // No teacher was hired yet, so the guide asks for one again.
    if (isArriving) guide.step = ARRIVAL.from - 1;
    followTarget(null);
    if (guide.step >= DESKS) beginMorning();
    else STEPS[guide.step]?.({ guide, sec, day, unlocked });
}

// ---- the guide to the exam

const EXAM: Record<number, () => void> = {
    0: () => startDialog(TidGroup.GoSecDay),
    1() {
        tip('clickEaxmBtn');
        tip('clickPrince');
        notifyMsg('Unlocking');
    },
    2: () => popNew('app_c-newbie-client-examination_paper-examination_paper'),
    3() {},
    4: () => popNew('app_c-newbie-client-score-score'),
};
const HIRE = 6;
const APPOINT = 7;
const CHOOSE_MASTER = 8;

/** Returns the step at which the exam guide continues: what it asks for may be done already, or not be possible yet. */
function findExamStep(step: number): number {
    const isFree = hasIdleTeacher(save_con.world);
    const posts = save_con.world.single(ClassroomBindStoreC).get(CLASSROOM);
    if ((step === HIRE || step === APPOINT) && posts?.Math) return findExamStep(CHOOSE_MASTER);
    if (step === HIRE && isFree) return APPOINT;
    if (step === APPOINT && !isFree) return HIRE;
    // Only a teacher of the classroom can become its class master.
    if (step === CHOOSE_MASTER && !posts?.Chinese && !posts?.Math) return findExamStep(HIRE);
    return step === CHOOSE_MASTER && posts?.Master ? GUIDE_OVER : step;
}

export function recoveryMiddleEaxmNewbie(guide: NewBieStepStorC) {
    if (guideNow(guide) !== 'exam') return;
    pause();
    const step = findExamStep(guide.middleEaxmStep);
    if (step === GUIDE_OVER) return endExam();
    if (step !== guide.middleEaxmStep) {
        guide.middleEaxmStep = step;
        addStep();
    }
    if (step >= 1 && step <= HIRE) showExamButton();
    if (step >= 3 && step <= HIRE) popNew('app_c-middle_eaxm-client-school_report');
    const continueGuide = EXAM[step] ?? (() => startDialog(1000 * (148 + step)));
    continueGuide();
}

// ---- the guide to the library

const talkOfLibrary = (group: number) => startDialog(group, LIBRARY_TALKS);

export function recoveryLibraryNewbie(
    guide: NewBieStepStorC,
    books: LibraryBooksStorC,
    sec: number,
    day: number,
    clock: PauseSingle,
    _creation: NpcCreateCmdC,
    unlocked: string[],
) {
    const leader = guideNow(guide);
    if (!leader && day === 2 && sec >= EVENSTUDY - 5 && guide.libraryStep === 0) {
        Interaction.appointCamerScaleInfo();
        talkOfLibrary(TidGroup.library1);
    }
    if (leader !== 'library') return;
    if (guide.libraryStep === 1) buildLibrary(guide, clock, unlocked);
    else readBooks(guide, books);
}

function buildLibrary(guide: NewBieStepStorC, clock: PauseSingle, unlocked: string[]) {
    clock.pause(now());
    if (!unlocked.includes(LIBRARY)) {
        moveToSecondOrgPre(`${LIBRARY}lock`);
        roomGuide(`${LIBRARY}lock`);
        return;
    }
    moveToSecondOrgPre(LIBRARY);
    guide.libraryStep++;
    guide.step++;
    setTimeout(talkOfLibrary, 200, TidGroup.library2);
}

function readBooks(guide: NewBieStepStorC, books: LibraryBooksStorC) {
    moveToSecondOrgPre(LIBRARY);
    if (guide.libraryStep === 3 && books._books.length > 0) {
        callReader();
        setTimeout(talkOfLibrary, 1500, TidGroup.library6);
        return;
    }
    guide.libraryStep = 2;
    talkOfLibrary(TidGroup.library2);
}

// ---- characters who don't come

/** Continues a guide without the expected character. Returns false if that isn't possible at this step. */
export function continueAlone(guide: NewBieStepStorC): boolean {
    const isReading = guide.libraryStep === 3 && save_con.world.single(LibraryBooksStorC)._books.length > 0;
    const continueGuide = guide.isNewbie
        ? FALLBACKS[guide.step]
        : isReading && (() => talkOfLibrary(TidGroup.library7));
    if (continueGuide) continueGuide();
    return !!continueGuide;
}
