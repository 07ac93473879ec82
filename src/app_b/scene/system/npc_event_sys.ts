import { getMap } from 'app_a/util/cfg_map';
import {
    add_mood_porbability,
    interactive_event_after,
    interactive_event_cfg,
} from 'app_b/cfg/interactive_event_cfg/interactive_event_cfg.struct';
import { InteractType } from 'app_b/constant/behavior_con';
import { PRE_POINT } from 'app_b/constant/lineup_con';
import { NpcType } from 'app_b/constant/npc_con';
import { EVENT_TYPE, FIRSTCLASS } from 'app_b/constant/school_con';
import { NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcEventC, NpcFreeDataC, NpcInteractC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { EffectPlayCmdC, RecoveryPreModelCmdC, StageRewardStartCmdC } from 'app_b/ecs/component/scene_fun_c';
import {
    GlobalSchoolState,
    LoginMainEndCmdC,
    MsgCmdC,
    NpcInteractEnevtEndCmdC,
    NpcInteractPickCmdC,
    NpcStartWaitEventCmdC,
} from 'app_b/ecs/component/school_fun_c';
import { TrrigleDialog } from 'app_b/ecs/component/school_show_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import { clearEventEffect, FilterAppointNpc, getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { byNamegetRealEid, eventInteract } from 'app_b/utils/school_scene_tool';
import { getTotalSec, pauseFrameTime } from 'app_b/utils/school_time_tool';
import type { HexCell } from 'zu_common/hexmapruntime/hexcell';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { AreaEventC } from 'zu_common/scene/component/common';
import { ZUSYS } from 'zu_sys/index';
import {
    type Class,
    type Component,
    Entity,
    listenModify,
    type ModifyEvent,
    type Multi,
    type World,
} from 'zu_utils/util/ecs';
import {
    type BasisEvent,
    chooseMeetingPlace,
    choosePair,
    findMeetingPlaces,
    GroupEvent,
    SingleEvent,
    TOGETHER,
} from './group_event';

const MODULE = 'app_b/scene/system/npc_event_sys';

/** Id of the dialogue that starts when the player taps a student in an event during the first guide. */
const CAUGHT_DIALOGUE = 111;
const WORST_BAND = 5;
const MOOD_BAND = 20;

interface Rule {
    /** Column of the mood table that is added to the probability, in percent. */
    bonus: 'cou_injured_pro' | 'play_truant_pro';
    /** Time of day in which the event can start, in game seconds. */
    hours: [from: number, to: number];
    canMeet(sys: NpcEventSys, eid: number): boolean;
    /** Called after the player has tapped the student (`isSolved` is true), or at the regular end of the event. */
    follow(sys: NpcEventSys, eid: number, isSolved: boolean): void;
}

/** Events of single students. Fights and love have no rule, since they are never scheduled. */
const RULES: Record<string, Rule> = {
    [InteractType.INJURED]: {
        bonus: 'cou_injured_pro',
        hours: [0, Number.POSITIVE_INFINITY],
        canMeet: (sys, eid) =>
            FilterAppointNpc.screenAppointBehaviorCNpc([eid], sys.all(BehaviorC), 'play_football', 'used').length > 0,
        follow(sys, srcId) {
            const line = sys.all(AreaEventC).get(byNamegetRealEid(PRE_POINT.PLAYGROUND_LINEUP_UNAME) ?? 0);
            if (line) line.value = { srcId, enter: true };
        },
    },
    [InteractType.TRUANT]: {
        bonus: 'play_truant_pro',
        hours: [FIRSTCLASS, 375],
        canMeet: (sys, eid) =>
            !['go_blackroom', 'go_special_leave'].includes(sys.all(BehaviorState).get(eid)?.get() ?? ''),
        follow(sys, eid, isSolved) {
            if (!isSolved) sys.all(NpcFreeDataC).get(eid)?.setSpecial('isTruancy', true);
            sys.all(BehaviorState)
                .get(eid)
                ?.set(isSolved ? 'go_blackroom' : 'go_special_leave');
        },
    },
};

const findChances = (type: string) =>
    [...(getMap(interactive_event_cfg)?.values() ?? [])].find(({ eventType }) => eventType === type);

/** Starts and ends events: a student gets hurt or runs away, and the player can help. */
export class NpcEventSys {
    declare private world: World;
    /** Events by student. Those ended by a new behaviour state stay until `removeEnded()` runs. */
    private readonly eventList = new Map<number, BasisEvent>();
    /** Cells where students can meet, by type of event. */
    private alternativePoints = new Map<string, HexCell[]>();
    /** Time of the next attempt by type of event, in game seconds since the first day began. */
    private readonly tries = new Map<string, number>();
    /** Whether no events are scheduled yet. `guideStep()` clears this once the library guide has ended. */
    private isGuide = true;

    setup(world: World) {
        this.world = world;
        this.alternativePoints = findMeetingPlaces();
    }

    all = <T extends Component>(Kind: Class<T>): Multi<T> => this.world.fetchData(Entity, Kind);

    /** Returns the students with a running event. */
    findEventNpc(): number[] {
        this.removeEnded();
        return [...this.eventList.keys()];
    }

    private removeEnded() {
        const states = this.all(BehaviorState);
        for (const [eid, event] of this.eventList) {
            if (!event.continuesIn(states.get(eid)?.get())) this.eventList.delete(eid);
        }
    }

    // ---- start of events

    @listenModify(NewBieStepStorC)
    guideStep() {
        if (!this.isGuide || this.world.single(NewBieStepStorC).libraryStep < GUIDE_OVER) return;
        this.isGuide = false;
        this.plan(InteractType.TRUANT);
    }

    @listenModify(LoginMainEndCmdC)
    intervalEventInit() {
        this.guideStep();
    }

    /** Schedules injuries, which only occur during free activities. */
    @listenModify(GlobalSchoolState)
    randomEvent() {
        if (this.isGuide) return;
        if (this.world.single(GlobalSchoolState).get() === 'free_activities') this.plan(InteractType.INJURED);
        else this.tries.delete(InteractType.INJURED);
    }

    private plan(type: string) {
        this.tries.set(type, getTotalSec(this.world.single(TimelineC)) + (findChances(type)?.intervalTime || 1));
    }

    @listenModify(TimelineC)
    intervalEventStart() {
        const timeline = this.world.single(TimelineC);
        const { sec } = timeline.schoolTimeInfo;
        const now = getTotalSec(timeline);
        for (const [type, due] of this.tries) {
            if (now < due) continue;
            this.plan(type);
            const [from, to] = RULES[type].hours;
            const isCelebrated = this.world.single(StageRewardStartCmdC).getInfo();
            if (this.drawChance(type) && sec >= from && sec < to && !isCelebrated) this.start(type);
        }
    }

    /** Decides at random whether an event starts. A bad mood makes it more likely. */
    private drawChance(type: string): boolean {
        const mood = Math.round(this.world.single(NpcTotalMoodC).info);
        const band = Math.min(Math.floor((100 - mood) / MOOD_BAND) + 1, WORST_BAND);
        const bonus = getMap(add_mood_porbability, band)?.[RULES[type].bonus] ?? 0;
        const percent = (findChances(type)?.eventProbability ?? 0) + bonus;
        const draw = this.world.single(RandomC).luck.nextInt(0, 100_000);
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`${type}事件概率`, percent, draw);
        return draw < percent * 1000;
    }

    private start(type: string) {
        const busy = this.findEventNpc();
        const sameEvent = busy.filter((eid) => this.eventList.get(eid)?.eventType === type);
        if (sameEvent.length >= (findChances(type)?.max ?? 0)) return;
        const freeData = this.all(NpcFreeDataC);
        const free = this.findFreeStudents().filter((eid) => !freeData.get(eid)?.getSpecialState('onTask'));
        const candidates = FilterAppointNpc.screenAppointeEnrollSuccessNpc(free, freeData).filter((eid) =>
            RULES[type].canMeet(this, eid),
        );
        if (candidates.length === 0) return;
        const eid = candidates[this.world.single(RandomC).luck.nextInt(0, candidates.length - 1)];
        this.beginEvent(eid, new SingleEvent(type, eid), this.all(BehaviorState), this.all(NpcEventC));
        if (type === InteractType.TRUANT) this.world.single(MsgCmdC).setmsg(EVENT_TYPE.truant, eid);
    }

    private findFreeStudents(): number[] {
        const busy = this.findEventNpc();
        return getAllNpcEntityId(NpcType.stu, this.all(NpcTypeC)).filter((eid) => !busy.includes(eid));
    }

    private beginEvent(eid: number, event: BasisEvent, states: Multi<BehaviorState>, events: Multi<NpcEventC>) {
        this.eventList.set(eid, event);
        states.get(eid)?.set(event.eventType);
        events.get(eid)?.appear(event.eventType);
    }

    /** Developer command: starts an event of the first student. */
    manualTruancy(states: Multi<BehaviorState>, events: Multi<NpcEventC>, type: string = InteractType.TRUANT) {
        const eid = byNamegetRealEid('school01$p_mod_student011');
        if (eid) this.beginEvent(eid, new SingleEvent(type, eid), states, events);
        else if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('学生1不存在');
    }

    // ---- events of two students

    choosePair = (type: string): number[] =>
        choosePair(type, this.findFreeStudents(), this.all(NpcFreeDataC), this.world.single(RandomC).luck);

    chooseMeetingPlace = (type: string): HexCell[] =>
        chooseMeetingPlace(this.alternativePoints.get(type) ?? [], this.world.single(RandomC).luck);

    /** Sends both students to their meeting place. */
    enterPair(type: string, pair: readonly number[], places: readonly HexCell[]) {
        if (pair.length === 0 || places.length < pair.length) return;
        const event = new GroupEvent(type, pair, places[0].terrainID);
        for (const [i, eid] of pair.entries()) {
            this.all(NpcFreeDataC).get(eid)?.setBehavior('currentPoint', places[i].terrainID);
            this.beginEvent(eid, event, this.all(BehaviorState), this.all(NpcEventC));
        }
    }

    /**
     * Called when a student arrives at a meeting place. Starts the event once two are there; students who were called
     * away don't count.
     */
    @listenModify(NpcStartWaitEventCmdC)
    startEvent() {
        const { eid = 0 } = this.world.single(NpcStartWaitEventCmdC).getInfo() ?? {};
        this.removeEnded();
        const event = this.eventList.get(eid);
        if (!(event instanceof GroupEvent)) return;
        if (!event.arriveList.includes(eid)) event.arriveList.push(eid);
        const there = event.arriveList.filter((one) => this.eventList.get(one) === event);
        if (there.length > 1) for (const one of there) this.all(BehaviorState).get(one)?.set(TOGETHER);
    }

    // ---- end of events

    @listenModify(NpcInteractPickCmdC)
    eventPick() {
        const eid = this.world.single(NpcInteractPickCmdC).getEid() ?? 0;
        if (!this.findEventNpc().includes(eid)) return;
        if (this.world.single(NewBieStepStorC).isNewbie) {
            pauseFrameTime(false);
            this.world.single(TrrigleDialog).dialogId = CAUGHT_DIALOGUE;
        }
        this.end(eid, true);
        eventInteract(eid, [this.all(NpcInteractC)]);
    }

    @listenModify(NpcInteractEnevtEndCmdC)
    eventTimeEnd() {
        const eid = this.world.single(NpcInteractEnevtEndCmdC).getEid() ?? 0;
        if (!this.findEventNpc().includes(eid)) return;
        clearEventEffect(this.world.single(RecoveryPreModelCmdC), eid);
        this.end(eid, false);
        eventInteract(eid, [this.all(NpcInteractC)], true);
    }

    private end(eid: number, isSolved: boolean) {
        const event = this.eventList.get(eid);
        this.eventList.delete(eid);
        const rule = event && RULES[event.eventType];
        if (rule) rule.follow(this, eid, isSolved);
        else if (event) this.all(BehaviorState).get(eid)?.set('go_classroom');
    }

    /** Shows how a student reacts to the player's tap, also in a task of the principal. */
    @listenModify([Entity, NpcInteractC])
    npcInteractStorage({ id }: ModifyEvent) {
        const interaction = this.all(NpcInteractC).get(id);
        const type = interaction?.getWait();
        if (!interaction || !type || !interaction.check()) return;
        clearEventEffect(this.world.single(RecoveryPreModelCmdC), id);
        const effects = this.world.single(EffectPlayCmdC);
        const thanks = [...(getMap(interactive_event_after)?.values() ?? [])].find(
            ({ eventType }) => eventType === type,
        );
        if (thanks) effects.appointEffcet(id, thanks.afterModel);
        if (type === 'doze_off') effects.appointEffcet(id, 'eff_jingxing');
        interaction.reset();
    }
}
