import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { NpcType } from 'app_b/constant/npc_con';
import { EVENSTUDY, FIRSTCLASS } from 'app_b/constant/school_con';
import type { LibraryBooksStorC } from 'app_b/ecs/component/class_store_c';
import type { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { followTarget, moveToSecondOrgPre, moveToSecondPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import type { PauseSingle } from 'zu_common/scene/single/global';
import { now } from 'zu_utils/lang/time';
import { callReader, callSponsor, exts, getDaiMap, showExamButton } from './dialogues_util';
import {
    addStep,
    FIRST_STUDENT,
    fetch,
    groupOfStep,
    pause,
    SECOND_STUDENT,
    showProfit,
    showStuMood,
    showStuTip,
    sleep,
    startDialog,
    tip,
} from './lead';

// A restart finds a guide where the player left it. The record only tells the step: what the step needs is made again.

const CLASSROOM = 'school01$cla01';
const CANTEEN = 'school01$can01';
const TABLE = `${CANTEEN}$can01_table01`;
const LIBRARY = 'school01$lib01';
const LIBRARY_TALKS = 4;

const isUnderWay = (step: number) => step >= 1 && step <= 98;

interface School {
    guide: NewBieStepStorC;
    day: number;
    unlocked: string[];
}

// ---- the first guide

const sayStep = () => startDialog(groupOfStep());

const isHired = (type: number) => !!fetch(NpcStoreC).npcNum.get(type)?.length;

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

/** Asks again for what the player hadn't bought yet. */
function askAgain({ guide }: School) {
    guide.step--;
    sayStep();
}

function tellHunger() {
    showStuTip(SECOND_STUDENT, 'dinner');
    showStuMood(SECOND_STUDENT);
}

/** The table's guide begins anew with lunch. */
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
        callSponsor();
        followTarget('school01$p_mod_money1');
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
        showProfit();
    }),
    10: inClassroom(() => {
        getDaiMap(TidGroup.FollowStu2);
        showStuTip(SECOND_STUDENT, 'zhuoyi');
        showStuMood(SECOND_STUDENT);
        exts.goBuildFacilities4(false);
        exts.goBuildWater();
    }),
    11: inClassroom(sayStep),
    12: inClassroom(() => {
        tip('showTime');
        setTimeout(tip, 1500, 'clickTmeline');
    }),
    13: inClassroom(() => {
        tip('closeTime');
        startDialog(TidGroup.WantWatchCan);
        setTimeout(tellHunger, 500);
    }),
    14({ unlocked }) {
        lookAtCanteen(unlocked);
        sayStep();
    },
    15({ guide, unlocked }) {
        lookAtCanteen(unlocked);
        if (unlocked.includes(CANTEEN)) return startDialog(TidGroup.GetCooker);
        roomGuide(`${CANTEEN}lock`);
        guide.cannotClickBuildLand = false;
    },
    16: furnishCanteen,
    17: furnishCanteen,
    18: furnishCanteen,
    19: awaitSponsor,
    20: awaitSponsor,
    21({ day }) {
        if (day === 1) setTimeout(sleep, 1000);
    },
};

/** When the first student arrives, enrols, finds its class and sits down. */
const ARRIVAL = { from: 4, to: 7, seconds: [0, 3, 10, 15].map((later) => FIRSTCLASS + later) };

function followArrival(guide: NewBieStepStorC, sec: number) {
    followTarget(FIRST_STUDENT);
    const place = ARRIVAL.seconds.indexOf(sec);
    if (place < 0) return;
    const step = ARRIVAL.from + place;
    startDialog(1000 * (100 + step));
    if (guide.step > step) guide.step--;
}

function leaveFirstGuide(guide: NewBieStepStorC, unlocked: string[]) {
    if (!unlocked.includes(CANTEEN)) roomGuide(`${CANTEEN}lock`);
    findScreen<{ noviceFinish(): void }>('app_c-main-client-main')?.noviceFinish();
    // Until the parent has a flyer, the guide holds the camera.
    if (!guide.clickFlyAd && guide.clickParent) exts.goFolllowParent();
    if (guide.poupedQues <= 1 || guide.poupedQues >= 99) return;
    guide.poupedQues = 99;
    addStep();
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
    // The guide had only asked for a teacher.
    if (isArriving) guide.step = ARRIVAL.from - 1;
    followTarget(null);
    // The second morning comes by the clock, as it did the first time.
    STEPS[guide.step]?.({ guide, day, unlocked });
}

// ---- the guide to the exam

const EXAM: Record<number, () => void> = {
    1() {
        tip('clickEaxmBtn');
        tip('clickPrince');
        notifyMsg('Unlocking', {});
    },
    2: () => popNew('app_c-newbie-client-examination_paper-examination_paper'),
    3() {},
    4: () => popNew('app_c-newbie-client-score-score'),
};

export function recoveryMiddleEaxmNewbie({ isNewbie, middleEaxmStep: step }: NewBieStepStorC) {
    if (isNewbie || !isUnderWay(step)) return;
    if (step <= 6) showExamButton();
    if (step >= 3 && step <= 6) popNew('app_c-middle_eaxm-client-school_report');
    const resume = EXAM[step] ?? (() => startDialog(1000 * (148 + step)));
    resume();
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
    if (day === 2 && sec >= EVENSTUDY - 5 && guide.libraryStep === 0) {
        Interaction.appointCamerScaleInfo();
        talkOfLibrary(TidGroup.library1);
    }
    if (guide.isNewbie || !isUnderWay(guide.libraryStep)) return;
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
