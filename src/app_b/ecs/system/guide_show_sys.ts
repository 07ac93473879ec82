import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { EVENSTUDY, FIRSTCLASS, MORNING } from 'app_b/constant/school_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NoviceShowCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC, type TimeProcessInfo } from 'app_b/scene/component/timeline_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { GUIDE_OVER, guideNow, pieceAt } from 'app_b/utils/guide_tool';
import { followTarget, moveToSecondOrgPre } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { closePopUps, findScreen } from 'app_b/widget/utils/open_screen';
import { PositionC } from 'zu_common/scene/component/common';
import { PauseSingle } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const talk = () => reach('app_c/newbie/client/dialogues_sys/dialogues_util');

const LIBRARY_TALKS = 4;
const CLASSROOM = 'school01$cla01';
const SECOND_STUDENT = 'school01$p_mod_student022';

/** First student's arrival, by guide step: dialogue and earliest second. Step 4 also waits for a teacher. */
const ARRIVAL: Record<number, { sec: number; group: number }> = {
    4: { sec: FIRSTCLASS, group: TidGroup.EnterShcool },
    5: { sec: FIRSTCLASS + 3, group: TidGroup.RegShcool },
    6: { sec: FIRSTCLASS + 10, group: TidGroup.EnterClass },
    // The student is in the classroom, on the way to its missing desk.
    7: { sec: FIRSTCLASS + 17, group: TidGroup.BuildClass1 },
};

const MESSAGES: Record<number, { des: string; idx: string }> = {
    [FIRSTCLASS + 7]: { des: '上学第一天，要去学校报名了，好期待新学期的到来', idx: '01' },
    [FIRSTCLASS + 25]: { des: '要抓紧去学校了，不然赶不上报名了！急死我了，赶快赶快！', idx: '02' },
};

const TO_CANTEEN = 16;
/** Step of the guide during the first night. */
const ASLEEP = 21;
/** Steps of the guide on the second morning: one desk each. */
const DESKS = { first: 22, last: 27 };

type Positions = Multi<PositionC>;

const isFirstDay = ({ ter, day }: TimeProcessInfo) => ter === 1 && day === 1;

/** Advances the first guide by the school's clock, and starts the guide to the library. */
export class GuideTimeSys {
    /** Set to false when the second morning begins, so that it begins only once. */
    private isNight = true;

    @listenModify(TimelineC)
    @read(TimelineC, [Entity, PositionC])
    @write(NewBieStepStorC, PauseSingle)
    loadNextDialogue(
        _event: ModifyEvent,
        [{ data: timeline }, positions]: [Single<TimelineC>, Positions],
        [{ data: guide }, { data: clock }]: [Single<NewBieStepStorC>, Single<PauseSingle>],
    ) {
        if (guide.libraryStep === GUIDE_OVER) return;
        const time = timeline.schoolTimeInfo;
        const { sec } = time;
        const runningGuide = guideNow(guide);
        // The guide to the library starts on the second evening, or on the first later evening without another guide.
        if (!runningGuide && !isFirstDay(time) && sec >= EVENSTUDY - 5) {
            closePopUps();
            Interaction.senceHandleClick();
            talk()?.startDialog(TidGroup.library1, LIBRARY_TALKS);
        }
        if (runningGuide !== 'first') return;
        if (!isFirstDay(time) && sec >= MORNING + 10 && clock.speedRate !== 1) wakeUp(clock);
        if (guide.step >= ASLEEP) {
            if (!this.isNight || guide.step > ASLEEP || isFirstDay(time) || sec < MORNING + 15) return;
            this.isNight = false;
            beginMorning();
            return;
        }
        if (MESSAGES[sec]) notifyMsg('msg', MESSAGES[sec]);
        followStudents(guide, sec, positions);
    }
}

/** Returns to normal speed after the skipped night. */
function wakeUp(clock: PauseSingle) {
    clock.speedRate = 1;
    pauseFrameTime(true, clock);
    setTimeout(pauseFrameTime, 200, false, clock);
    findScreen<{ changeQuicken(on: boolean): void }>('app_c-school_state-school_state')?.changeQuicken(false);
}

export function beginMorning() {
    findScreen<{ close(): void }>('app_c-newbie-client-guide-guide')?.close();
    reach('app_c/newbie/client/newbie_mask/newbie_mask')?.closeMaskPage();
    const { ter, day } = save_con.world.single(TimelineC).schoolTimeInfo;
    const continueGuide = () => setTimeout(askForDesks, 500);
    popNew('app_c-term_tips-term_tips', { ter, day }, continueGuide, continueGuide);
}

/** Makes a student ask for the next missing desk, or ends the guide if none is missing. */
function askForDesks() {
    const guide = save_con.world.single(NewBieStepStorC);
    const built = save_con.world.single(DecorationStoreC).getUnlockList();
    const stands = () => built.includes(pieceAt(guide.step)!.uname);
    moveToSecondOrgPre(CLASSROOM);
    pauseFrameTime(true);
    while (guide.step < DESKS.first || (guide.step < DESKS.last && stands())) guide.step++;
    save_con.world.single(NoviceShowCmdC).showUnlock = true;
    notifyMsg('lock');
    if (stands()) {
        talk()?.thank();
        return;
    }
    const desc = '校长先生，我们还没有桌椅，没办法上课！';
    const { room, nodeName, uname } = pieceAt(guide.step)!;
    popNew('app_c-stage_reward-client-conversation-conversation', { desc }, () => {
        Interaction.areaRoomHit(room, nodeName, uname);
        guide.cannotClickUpFlica = false;
    });
}

function followStudents(guide: NewBieStepStorC, sec: number, positions: Positions) {
    const arrival = ARRIVAL[guide.step];
    const isAwaited = guide.step > 4 || !!save_con.world.single(ClassroomBindStoreC).get(CLASSROOM)?.Chinese;
    if (arrival && sec >= arrival.sec && isAwaited) {
        if (guide.step === 4) followTarget(null);
        talk()?.startDialog(arrival.group);
    }
    if (guide.step === TO_CANTEEN && isInCanteen(positions)) {
        talk()?.addStep();
        talk()?.showStuTip(SECOND_STUDENT, 'dinnerchaire');
        talk()?.showStuMood(SECOND_STUDENT);
        talk()?.startDialog(TidGroup.CookDeskNone);
    }
}

function isInCanteen(positions: Positions) {
    const eid = byNamegetRealEid(SECOND_STUDENT);
    const [x, y, z] = (eid !== null && positions.get(eid)?.value) || [];
    return x !== undefined && x <= 6 && y === 0 && z < 10;
}
