import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { TidGroup } from 'app_b/constant/dialogues_constent';
import { EVENSTUDY, FIRSTCLASS, MORNING } from 'app_b/constant/school_con';
import { NoviceShowCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC, type TimeProcessInfo } from 'app_b/scene/component/timeline_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { followTarget, moveToSecondOrgPre } from 'app_b/utils/school_scene_show_tool';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { PositionC } from 'zu_common/scene/component/common';
import { PauseSingle } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';
import { reach } from 'zu_utils/util/reach';

const talk = () => reach('app_c/newbie/client/dialogues_sys/dialogues_util');

const DONE = 99;
const LIBRARY_TALKS = 4;
const CLASSROOM = 'school01$cla01';
const SECOND_STUDENT = 'school01$p_mod_student022';

/** What the first student does on its first morning, by the guide's step. */
const ARRIVAL: Record<number, { sec: number; group: number }> = {
    4: { sec: FIRSTCLASS, group: TidGroup.EnterShcool },
    5: { sec: FIRSTCLASS + 3, group: TidGroup.RegShcool },
    6: { sec: FIRSTCLASS + 10, group: TidGroup.EnterClass },
    7: { sec: FIRSTCLASS + 15, group: TidGroup.BuildClass1 },
};

const MESSAGES: Record<number, { des: string; idx: string }> = {
    [FIRSTCLASS + 7]: { des: '上学第一天，要去学校报名了，好期待新学期的到来', idx: '01' },
    [FIRSTCLASS + 25]: { des: '要抓紧去学校了，不然赶不上报名了！急死我了，赶快赶快！', idx: '02' },
};

const TO_CANTEEN = 16;
/** The steps of the second morning: a desk each. */
const DESKS = { first: 22, last: 27, from: 3 };

type Where = Multi<PositionC>;

/** Paces the first days' guide by the school's clock. */
export class GuideTimeSys {
    /** The second morning is still to come. */
    private isNight = true;

    @listenModify(TimelineC)
    @read(TimelineC, [Entity, PositionC])
    @write(NewBieStepStorC, PauseSingle, NoviceShowCmdC)
    loadNextDialogue(
        _event: ModifyEvent,
        [{ data: timeline }, positions]: [Single<TimelineC>, Where],
        [{ data: guide }, { data: clock }, { data: novice }]: [
            Single<NewBieStepStorC>,
            Single<PauseSingle>,
            Single<NoviceShowCmdC>,
        ],
    ) {
        if (guide.libraryStep === DONE) return;
        const { day, sec } = timeline.schoolTimeInfo;
        if (day === 2 && sec === EVENSTUDY - 5 && guide.libraryStep === 0) {
            Interaction.senceHandleClick();
            talk()?.startDialog(TidGroup.library1, LIBRARY_TALKS);
        }
        if (!guide.isNewbie) return;
        if (day === 2 && sec >= MORNING + 10 && clock.speedRate !== 1) wakeUp(clock);
        if (day === 2 && sec >= MORNING + 15) {
            if (this.isNight) beginMorning(timeline.schoolTimeInfo, guide, novice);
            this.isNight = false;
            return;
        }
        if (MESSAGES[sec]) notifyMsg('msg', MESSAGES[sec]);
        followStudents(guide, sec, positions);
    }
}

/** The night was skipped: from now on the day passes as days do. */
function wakeUp(clock: PauseSingle) {
    clock.speedRate = 1;
    pauseFrameTime(true, clock);
    setTimeout(pauseFrameTime, 200, false, clock);
    findScreen<{ changeQuicken(on: boolean): void }>('app_c-school_state-school_state')?.changeQuicken(false);
}

function beginMorning({ ter, day }: TimeProcessInfo, guide: NewBieStepStorC, novice: NoviceShowCmdC) {
    findScreen<{ close(): void }>('app_c-newbie-client-guide-guide')?.close();
    reach('app_c/newbie/client/newbie_mask/newbie_mask')?.closeMaskPage();
    popNew('app_c-term_tips-term_tips', { ter, day }, () => setTimeout(askForDesks, 500, guide, novice));
}

/** The class has grown, its desks haven't. After a restart the next one is asked for. */
function askForDesks(guide: NewBieStepStorC, novice: NoviceShowCmdC) {
    moveToSecondOrgPre(CLASSROOM);
    pauseFrameTime(true);
    if (guide.step < DESKS.first) guide.step++;
    novice.showUnlock = true;
    notifyMsg('lock', {});
    const desk = `cla01_desk0${DESKS.from + Math.min(guide.step, DESKS.last) - DESKS.first}`;
    const desc = '校长先生，我们还没有桌椅，没办法上课！';
    popNew('app_c-stage_reward-client-conversation-conversation', { desc }, () => {
        Interaction.areaRoomHit(CLASSROOM, desk, `${CLASSROOM}$${desk}`);
        guide.cannotClickUpFlica = false;
    });
}

function followStudents(guide: NewBieStepStorC, sec: number, positions: Where) {
    const arrival = ARRIVAL[guide.step];
    if (arrival?.sec === sec) {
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

function isInCanteen(positions: Where) {
    const eid = byNamegetRealEid(SECOND_STUDENT);
    const [x, y, z] = (eid !== null && positions.get(eid)?.value) || [];
    return x !== undefined && x <= 6 && y === 0 && z < 10;
}
