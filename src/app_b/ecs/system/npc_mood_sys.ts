import { floatOperation } from 'app_a/util/tool';
import { getMoodShowTime } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { LEAVESCHOOL } from 'app_b/constant/school_con';
import {
    NpcExpressionCmdC,
    NpcMoodShowC,
    NpcMoodVariationCmdC,
    NpcStopClassCmdC,
    NpcTotalMoodC,
} from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcMoodC } from 'app_b/ecs/component/npc_fun_c';
import { GlobalSchoolState, LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EmotionControlC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { Entity, listenModify, type ModifyEvent, type Multi, type World } from 'zu_utils/util/ecs';

/** Keys of the immediate mood changes, by activity or expression. `react` handles failed meals. */
const EFFECTS: Record<string, string> = {
    happy: 'happy',
    angry: 'angry',
    eat_used: 'eat_ok_mood',
    palyground_used: 'par_mood',
};

/** Enrolled students with a lower mood are reported as candidates for a strike. */
const STRIKE_MOOD = 20;

/** Updates the moods of the students, and the average mood of the school. */
export class NpcMoodSys {
    declare private moods: Multi<NpcMoodC>;
    declare private freeData: Multi<NpcFreeDataC>;
    declare private emotions: EmotionControlC;
    declare private shown: NpcMoodShowC;
    declare private changes: NpcMoodVariationCmdC;
    declare private expressions: NpcExpressionCmdC;
    declare private candidates: NpcStopClassCmdC;
    declare private total: NpcTotalMoodC;
    declare private timeline: TimelineC;
    declare private school: GlobalSchoolState;
    declare private guide: NewBieStepStorC;
    /** Students whose mood change for a lesson or the evening study is still due. */
    private readonly waiting = new Set<number>();

    setup(world: World) {
        this.moods = world.fetchData(Entity, NpcMoodC);
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
        this.emotions = world.single(EmotionControlC);
        this.shown = world.single(NpcMoodShowC);
        this.changes = world.single(NpcMoodVariationCmdC);
        this.expressions = world.single(NpcExpressionCmdC);
        this.candidates = world.single(NpcStopClassCmdC);
        this.total = world.single(NpcTotalMoodC);
        this.timeline = world.single(TimelineC);
        this.school = world.single(GlobalSchoolState);
        this.guide = world.single(NewBieStepStorC);
    }

    @listenModify(NpcMoodVariationCmdC)
    cmdChangeMood() {
        const { eid, state, expression, success = true } = this.changes.info ?? {};
        if (!eid) return;
        if (state === 'palyground_used' || state === 'eat_used') this.react(eid, state, success);
        else if (state === 'class_sit') this.waiting.add(eid);
        if (expression) this.react(eid, expression, success);
    }

    /** Shows a mood change. Only improvements are applied. */
    private react(eid: number, cause: string, success: boolean) {
        const effect = cause === 'eat_used' && !success ? 'eat_err_mood' : (EFFECTS[cause] ?? '');
        const change = this.emotions.getVariation(effect);
        if (change > 0) this.moods.get(eid)?.setMood(change);
        this.shown.setShowInfo(eid, change);
    }

    @listenModify(NpcExpressionCmdC)
    stuAddExpression() {
        const { eid, state, addMood } = this.expressions.getExpression() ?? {};
        if (eid && addMood) this.changes.info = { eid, state: null, expression: state, success: true };
    }

    @listenModify(TimelineC)
    updataNpcMood() {
        if (this.waiting.size === 0 || this.guide.isNewbie) return;
        const { sec } = this.timeline.schoolTimeInfo;
        if (sec === LEAVESCHOOL && this.school.get() === 'leave_school') {
            this.changeAll(() => this.emotions.getVariation('cou_mood'));
        } else if (getMoodShowTime.includes(sec)) {
            this.changeAll((data) => this.emotions.getClassDeduction(data.getFreeData('classRoom')));
        }
    }

    private changeAll(changeOf: (data: NpcFreeDataC) => number) {
        const students = [...this.waiting];
        this.waiting.clear();
        for (const eid of students) {
            const data = this.freeData.get(eid);
            if (!data) continue;
            const change = changeOf(data);
            this.moods.get(eid)?.setMood(change);
            this.shown.setShowInfo(eid, change);
        }
    }

    /** Clears the cached mood effects of the furniture, since new pieces change them. */
    @listenModify(DecorationStoreC)
    measureFurniture() {
        this.emotions.setRoom(new Map());
    }

    @listenModify([Entity, NpcMoodC])
    updataMood({ id }: ModifyEvent) {
        if (this.freeData.get(id)?.getFreeData('enrolment') === '0') return;
        if ((this.moods.get(id)?.getMood() ?? STRIKE_MOOD) < STRIKE_MOOD) this.candidates.setId(id);
        this.countTotal();
    }

    /** Computes the average mood. Unlike the moods of the students, it isn't saved. */
    @listenModify(LoginMainEndCmdC)
    countTotal() {
        let sum = 0;
        let count = 0;
        for (const [eid, mood] of this.moods.iter()) {
            if (this.freeData.get(eid)?.getFreeData('enrolment') !== '1') continue;
            sum += mood.getMood();
            count++;
        }
        if (count > 0) this.total.info = floatOperation(sum, count, 'div', 2);
    }
}
