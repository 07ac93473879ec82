/*
 * Passes on what happens at the places of the school by way of `AreaEventC`. `listenEvent` turns
 * an event of the grid into the value of the place concerned, and writing that value starts both
 * `areaTrigger` and `areaLeave`, which deal with entering and leaving respectively. Other code can
 * write the value itself to request a facility without walking. A character is tied to its
 * facility by `byusedId` in `NpcFreeDataC`, so a departure gives up a facility only for the
 * character that holds it.
 */
import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { BehaviorState, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { removeByused, specialLine } from 'app_b/utils/ext_tool';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { AreaEventC } from 'zu_common/scene/component/common';
import { ListenGrid, PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, type World } from 'zu_utils/util/ecs';

/** Value of `AreaEventC`: a character has entered or left a place, or requests a facility from elsewhere. */
export interface AreaEvent {
    srcId: number;
    enter: boolean;
}

/** `listenState` of queues that assign facilities to characters anywhere in the school. */
const manualTrigger = ['go_waterdis', 'go_playground', 'go_diningroom_eat', 'go_processing_jobs', 'go_washbasin'];

/** In these states, a request for playground equipment only sets `go_playground`, whose behaviour requests it again. */
const PLAYING: readonly (string | null)[] = ['go_playground_random', 'cou_injured'];

/**
 * Notifies a place when a character enters or leaves it, and assigns facilities to characters that don't walk to the
 * queue.
 */
export class SchoolLineUpSys {
    declare private areaEvents: Multi<AreaEventC>;
    declare private lines: Multi<LineUpC>;
    declare private facilities: Multi<ByUsedC>;
    declare private behaviors: Multi<BehaviorC>;
    declare private states: Multi<BehaviorState>;
    declare private freeData: Multi<NpcFreeDataC>;

    setup(world: World) {
        this.areaEvents = world.fetchData(Entity, AreaEventC);
        this.lines = world.fetchData(Entity, LineUpC);
        this.facilities = world.fetchData(Entity, ByUsedC);
        this.behaviors = world.fetchData(Entity, BehaviorC);
        this.states = world.fetchData(Entity, BehaviorState);
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
    }

    @listenModify(ListenGrid)
    @read(ListenGrid)
    listenEvent(_event: ModifyEvent, [{ data: grid }]: [Single<ListenGrid>]) {
        if (!grid._event) return;
        const { listenId, entryId, enter } = grid._event;
        // Entities without an `AreaEventC` are not places, and events at them are dropped.
        const place = this.areaEvents.get(listenId);
        if (place) place.value = { srcId: entryId, enter } satisfies AreaEvent;
    }

    @listenModify([Entity, AreaEventC])
    @read(GlobalSchoolState, PreferbEntytyIndex)
    areaTrigger(
        { id }: ModifyEvent,
        [{ data: school }, { data: index }]: [Single<GlobalSchoolState>, Single<PreferbEntytyIndex>],
    ) {
        const event = this.areaEvents.get(id)?.value as AreaEvent | undefined;
        const line = this.lines.get(id);
        // Queues outside `manualTrigger` are left alone here, and so are requests while the school
        // has no state yet, before its first day has begun.
        if (!event?.enter || !line?.listenState || !manualTrigger.includes(line.listenState) || !school.get()) return;
        const tree = this.behaviors.get(event.srcId)?.tree;
        const behavior = this.states.get(event.srcId);
        const data = this.freeData.get(event.srcId);
        // A tree that reports a state is still occupied, as when a character crosses this cell on
        // its way elsewhere, so it gets no facility.
        if (!tree || tree.getState() || !behavior || !data) return;
        const state = behavior.get();
        // `state` keeps the value read before this change. A character in `cou_injured` becomes
        // `go_playground` here but still fails the comparison below, so nothing is assigned in the
        // same event.
        if (line.listenState === 'go_playground' && PLAYING.includes(state)) behavior.set('go_playground');
        if (state === line.listenState) specialLine([line, behavior, data, index], line.listenState);
    }

    @listenModify([Entity, AreaEventC])
    areaLeave({ id }: ModifyEvent) {
        const event = this.areaEvents.get(id)?.value as AreaEvent | undefined;
        const facility = this.facilities.get(id);
        if (!event || event.enter || !facility || !this.behaviors.get(event.srcId)) return;
        const data = this.freeData.get(event.srcId);
        // A character can step off a facility that it never reserved, or after reserving another
        // one. Without this comparison, it would end a use that is not its own.
        if (data?.getBehaviorData<number>('byusedId') === id) removeByused(facility, event.srcId, data);
    }
}
