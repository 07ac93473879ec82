import { getMap } from 'app_a/util/cfg_map';
import { BUFF_LAST_TIME, SLEEP_TIME, TASK_INTERVAL_TIME, TASK_LAST_TIME } from 'app_b/cfg/basics/basics.struct';
import { find_model, getItemLoc } from 'app_b/cfg/findItem/find_item.struct';
import { RewardQA } from 'app_b/cfg/school_reward_qa/rewardQA.struct';
import { school_schedule_cfg } from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import { InteractType } from 'app_b/constant/behavior_con';
import { NpcType } from 'app_b/constant/npc_con';
import { FIRSTCLASS, LEAVESCHOOL } from 'app_b/constant/school_con';
import { BehaviorState, NpcEventC, NpcFreeDataC, NpcInteractC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { EffectPlayCmdC, RecoveryPreModelCmdC, StageRewardStartCmdC } from 'app_b/ecs/component/scene_fun_c';
import { HandleTaskCmd, RewardGetCmdC, SkillCmdC } from 'app_b/ecs/component/school_cmd_c';
import { LoginMainEndCmdC, NpcInteractEnevtEndCmdC, NpcInteractPickCmdC } from 'app_b/ecs/component/school_fun_c';
import {
    CurrencyStoreC,
    NewBieStepStorC,
    RewardBuffC,
    RewardDueC,
    StageStoreC,
    StarStoreC,
} from 'app_b/ecs/component/school_store_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { StageRewardModelManage } from 'app_b/scene/manage/stage_reward_manage';
import { clearEventEffect, FilterAppointNpc, getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { byNamegetRealPre, eventInteract } from 'app_b/utils/school_scene_tool';
import { getTotalSec } from 'app_b/utils/school_time_tool';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { type Class, type Component, Entity, listenModify, type World } from 'zu_utils/util/ecs';

const ALL_STARS = 5;
/** Game seconds for which the students celebrate the principal's skill. */
const CELEBRATION = 5;
/**
 * Game seconds that are subtracted from `pauseStart` if it is later than the current time of day, because a new day has
 * begun since.
 */
const OVERNIGHT_OFFSET = 315;
/** Value of `poupedQues` at which the guide shows the first task. */
const GUIDE_STEP = 1;

/** States in which a student gets no task. */
const BUSY = ['go_guide_unlock', InteractType.INJURED, InteractType.TRUANT, 'go_blackroom', 'go_special_leave'];

/** Task that starts in `delay` game seconds. */
interface Task {
    type: RewardType;
    delay: number;
    begin(): void;
}

/**
 * Gives the principal small tasks: to answer a question, to find a lost item, or to wake a student who sleeps in class.
 */
export class RewardSys {
    declare private world: World;
    /** Whether the player has entered the school. There are no tasks during a replay. */
    private isPlayed = false;
    private questions: number[] = [];
    private kinds = [RewardType.FIND, RewardType.QA, RewardType.SLEEP];
    private nextKind = 0;
    private next: Task | null = null;
    /** The student of the task; 0 if it has none. */
    private student = 0;
    /** Model of the task's lost item; '' if there is none. */
    private lostItem = '';
    /** Time at which the last task expires, in game seconds since the first day began; 0 for none. */
    private taskEnd = 0;
    /** End of the celebration, in game seconds since the first day began; 0 if there is none. */
    private celebrationEnd = 0;
    /** The second of the day in which the pause before the next task began; 0 for none. */
    private pauseStart = 0;

    setup(world: World) {
        this.world = world;
    }

    private all = <T extends Component>(Kind: Class<T>) => this.world.fetchData(Entity, Kind);

    // ---- when tasks come

    @listenModify(TimelineC)
    assignTask() {
        const timeline = this.world.single(TimelineC);
        const { sec } = timeline.schoolTimeInfo;
        const now = getTotalSec(timeline);
        // The button at the screen's edge counts down as well, but it isn't always there.
        if (this.taskEnd !== 0 && now >= this.taskEnd) this.world.single(RewardStateC).resetState();
        const isFree = this.isFree(sec);
        if (this.celebrationEnd !== 0 && now >= this.celebrationEnd) {
            this.celebrationEnd = 0;
            this.world.single(StageRewardStartCmdC).start(false);
        }
        if (!isFree) return;
        if (this.world.single(NewBieStepStorC).poupedQues === GUIDE_STEP) this.beginGuided();
        else if (this.next) this.awaitNext(this.next, now);
        else if (now >= this.taskEnd) this.countPause(sec);
    }

    /**
     * Whether a task can come or be prepared. While the principal's skill is active, counts down its remaining time.
     */
    private isFree(sec: number): boolean {
        const { isNewbie, poupedQues } = this.world.single(NewBieStepStorC);
        if (sec < FIRSTCLASS && poupedQues === GUIDE_STEP) return false;
        const buff = this.world.single(RewardBuffC);
        if (buff.state) {
            buff.lastTime = Math.max(buff.lastTime - 1, 0);
            buff.state = buff.lastTime > 0;
            return false;
        }
        const hasStars = this.world.single(StarStoreC).totalStars === ALL_STARS;
        return this.isPlayed && !isNewbie && !hasStars && this.world.single(RewardStateC).state;
    }

    private awaitNext(task: Task, now: number) {
        if (task.delay > 0) {
            task.delay--;
            return;
        }
        this.next = null;
        this.pauseStart = 0;
        const seconds = task.type === RewardType.SLEEP ? SLEEP_TIME : TASK_LAST_TIME;
        this.taskEnd = now + seconds;
        Object.assign(this.world.single(RewardStateC), { state: false, timer: seconds });
        task.begin();
    }

    private countPause(sec: number) {
        this.taskEnd = 0;
        this.release();
        this.pauseStart ||= sec;
        if (this.pauseStart > sec) this.pauseStart -= OVERNIGHT_OFFSET;
        const left = TASK_INTERVAL_TIME - (sec - this.pauseStart);
        if (left < 0) this.pauseStart = sec;
        else if (left === 0) this.prepare(sec);
    }

    @listenModify(HandleTaskCmd)
    handleImmediately() {
        this.release();
        this.prepare(this.world.single(TimelineC).schoolTimeInfo.sec);
    }

    /** Resets the tasks when the player enters the school: their progress isn't saved. */
    @listenModify(LoginMainEndCmdC)
    resetSys() {
        this.isPlayed = true;
        this.next = null;
        this.taskEnd = this.pauseStart = 0;
        this.release();
        this.world.single(RewardStateC).resetState();
        for (const data of this.all(NpcFreeDataC).iter().values()) {
            if (data.getSpecialState('onTask')) data.setSpecial('onTask', false);
        }
    }

    // ---- choosing and starting tasks

    /** Draws the kinds in random order, each once per round. */
    private drawKind(): RewardType {
        if (this.nextKind === this.kinds.length) this.nextKind = 0;
        if (this.nextKind === 0) this.world.single(RandomC).luck.shuffle(this.kinds);
        return this.kinds[this.nextKind++];
    }

    private prepare(sec: number) {
        const type = this.drawKind();
        this.student = sec > LEAVESCHOOL || sec < FIRSTCLASS ? 0 : this.findStudent(type);
        const lesson = type === RewardType.SLEEP && this.student ? findLesson(sec) : undefined;
        if (lesson) {
            const [start, end] = lesson.timeRange;
            const delay = sec < start ? start - sec : Math.max(sec - end, 0);
            this.next = { type, delay, begin: () => this.fallAsleep() };
            return;
        }
        const isQuestion =
            type === RewardType.SLEEP ? this.world.single(RandomC).luck.nextInt(0, 1) === 0 : type === RewardType.QA;
        this.next = isQuestion
            ? { type: RewardType.QA, delay: 0, begin: () => this.askQuestion() }
            : { type: RewardType.FIND, delay: 0, begin: () => this.loseItem() };
    }

    private findStudent(type = RewardType.FIND): number {
        const states = this.all(BehaviorState);
        const enrolled = FilterAppointNpc.screenAppointeEnrollSuccessNpc(
            getAllNpcEntityId(NpcType.stu, this.all(NpcTypeC)),
            this.all(NpcFreeDataC),
        );
        const calm = enrolled.filter((eid) => !BUSY.includes(states.get(eid)?.get() ?? ''));
        // Students on the way to the lesson can't fall asleep.
        const free =
            type === RewardType.SLEEP
                ? FilterAppointNpc.screenBehaviorStateNpc(calm, this.all(BehaviorC), 'go_statrClass', false)
                : calm;
        return free.length > 0 ? free[this.world.single(RandomC).luck.nextInt(0, free.length - 1)] : 0;
    }

    private askQuestion() {
        if (this.questions.length === 0) {
            this.questions = this.world.single(RandomC).order.shuffle([...(getMap(RewardQA)?.keys() ?? [])]);
        }
        const question = this.questions[this.world.single(StageStoreC).getTaskIndex() % this.questions.length];
        this.world.single(RewardC).setReward(RewardType.QA, question, this.student);
        this.prompt(RewardType.QA);
    }

    private loseItem() {
        const { luck } = this.world.single(RandomC);
        const places = getItemLoc();
        const rows = [...(getMap(find_model)?.values() ?? [])];
        this.hideItem(rows[luck.nextInt(0, rows.length - 1)], places[luck.nextInt(0, places.length - 1)]);
    }

    private hideItem({ id, modelName, interact }: find_model, place: string) {
        const spot = byNamegetRealPre(place);
        const { x, y, z } = spot ? SceneUtil.getRealPositionByPre(spot) : { x: 0, y: 0, z: 0 };
        StageRewardModelManage.showItem(modelName, [x, y, z]);
        this.lostItem = modelName;
        this.world.single(RewardC).setReward(RewardType.FIND, id, this.student, [x, y, z]);
        this.prompt(interact);
    }

    private fallAsleep() {
        this.setOnTask(true);
        this.all(BehaviorState).get(this.student)?.set(RewardType.SLEEP);
        this.all(NpcEventC).get(this.student)?.appear(RewardType.SLEEP);
        this.world.single(RewardC).setReward(RewardType.SLEEP, null, this.student);
    }

    private beginGuided() {
        this.student = this.findStudent();
        Object.assign(this.world.single(RewardStateC), { state: false, timer: TASK_LAST_TIME });
        const first = getMap(find_model, 1);
        if (first) this.hideItem(first, getItemLoc()[1]);
    }

    // ---- the student of the task

    private prompt(interaction: string) {
        if (!this.student) return;
        this.all(NpcInteractC).get(this.student)?.creat(interaction);
        this.setOnTask(true);
        this.world.single(EffectPlayCmdC).setInteract(this.student, interaction, 'eff_dianji');
    }

    private release() {
        if (this.lostItem) StageRewardModelManage.removeModel(this.lostItem);
        this.lostItem = '';
        if (!this.student) return;
        this.world.single(RecoveryPreModelCmdC).setClear(this.student);
        eventInteract(this.student, [this.all(NpcInteractC)], true);
        this.setOnTask(false);
        this.student = 0;
    }

    /** Protects the student from other events during the task. */
    private setOnTask(isOn: boolean) {
        this.all(NpcFreeDataC).get(this.student)?.setSpecial('onTask', isOn);
    }

    /**
     * Wakes a sleeping student, also after the task or the lesson has ended. Returns whether the student was asleep.
     */
    private wakeUp(eid: number): boolean {
        const state = this.all(BehaviorState).get(eid);
        const isAsleep = state?.get() === RewardType.SLEEP;
        if (isAsleep) state?.set(findLesson(this.world.single(TimelineC).schoolTimeInfo.sec) ? 'go_statrClass' : null);
        return isAsleep;
    }

    @listenModify(NpcInteractPickCmdC)
    eventPick() {
        const eid = this.world.single(NpcInteractPickCmdC).getEid();
        if (eid && (this.wakeUp(eid) || eid === this.student)) eventInteract(eid, [this.all(NpcInteractC)]);
    }

    @listenModify(NpcInteractEnevtEndCmdC)
    eventTimeEnd() {
        const eid = this.world.single(NpcInteractEnevtEndCmdC).getEid();
        if (!eid || !(this.wakeUp(eid) || eid === this.student)) return;
        clearEventEffect(this.world.single(RecoveryPreModelCmdC), eid);
        eventInteract(eid, [this.all(NpcInteractC)], true);
    }

    // ---- rewards

    @listenModify(RewardGetCmdC)
    listenRewardGet() {
        const { money, stars } = this.world.single(RewardGetCmdC).getReward();
        this.world.single(CurrencyStoreC).changeMoney(money);
        this.world.single(StarStoreC).addTotal(stars);
        this.world.single(StageStoreC).setNextTask();
        this.world.single(RewardDueC).clear();
    }

    /** Starts the principal's skill: students celebrate, and the school is paid twice as often for a while. */
    @listenModify(SkillCmdC)
    listenStar() {
        this.world.single(StageRewardStartCmdC).start(true);
        this.celebrationEnd = getTotalSec(this.world.single(TimelineC)) + CELEBRATION;
        this.world.single(StarStoreC).clearTotal();
        Object.assign(this.world.single(RewardBuffC), { state: true, lastTime: BUFF_LAST_TIME });
    }
}

/** Returns the lesson that is running or about to begin. */
function findLesson(sec: number): school_schedule_cfg | undefined {
    const rows = [...(getMap(school_schedule_cfg)?.values() ?? [])];
    return rows.find(
        ({ schoolState, timeRange: [start, end], taskAdvanceTime, taskDelayTime }) =>
            schoolState === 'have_class' && start - taskAdvanceTime < sec && sec < end + taskDelayTime,
    );
}
