import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcExpressionCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { pickByLife, schoolDice } from 'app_b/utils/dice_tool';
import { dealFirst, dealWithLine, moveUp, removeByused, sendToUse, specialLine } from 'app_b/utils/ext_tool';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { AreaEventC, distance2, PositionC } from 'zu_common/scene/component/common';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import {
    type CreateEvent,
    type DestroyEvent,
    Entity,
    listenCreate,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    type Multi,
    type World,
} from 'zu_utils/util/ecs';
import type { AreaEvent } from './school_scene_sys';

/** While a character is in one of these states, its facility stays reserved. */
const ON_THE_WAY: readonly (string | null | undefined)[] = [
    'go_using',
    'go_playground_horizontal',
    'go_diningroom_eat_ok',
];

const EXPRESSIONS = ['angry', 'happy', 'terrified'];
const SHOWS_EXPRESSION = 0.3;

/**
 * Assigns facilities to characters in queues. A facility is free, reserved for the character whose "byusedId" it is, or
 * in use. A character that changes its plans, leaves or is removed releases it.
 */
export class LineUpSys {
    declare private lines: Multi<LineUpC>;
    declare private facilities: Multi<ByUsedC>;
    declare private areaEvents: Multi<AreaEventC>;
    declare private positions: Multi<PositionC>;
    declare private behaviors: Multi<BehaviorC>;
    declare private states: Multi<BehaviorState>;
    declare private freeData: Multi<NpcFreeDataC>;
    declare private index: PreferbEntytyIndex;
    declare private expressions: NpcExpressionCmdC;
    declare private people: [PreferbEntytyIndex, Multi<BehaviorState>, Multi<NpcFreeDataC>];

    setup(world: World) {
        this.lines = world.fetchData(Entity, LineUpC);
        this.facilities = world.fetchData(Entity, ByUsedC);
        this.areaEvents = world.fetchData(Entity, AreaEventC);
        this.positions = world.fetchData(Entity, PositionC);
        this.behaviors = world.fetchData(Entity, BehaviorC);
        this.states = world.fetchData(Entity, BehaviorState);
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
        this.index = world.single(PreferbEntytyIndex);
        this.expressions = world.single(NpcExpressionCmdC);
        this.people = [this.index, this.states, this.freeData];
    }

    // ---- linking queues and facilities

    @listenCreate([Entity, LineUpC])
    lineup({ id }: CreateEvent) {
        const line = this.lines.get(id) as LineUpC;
        for (const [facilityId, facility] of this.facilities.iter()) {
            if (line.byUsedMap.size >= line.capacity) return;
            if (!facility.lineUpLink && this.belongs(id, line, facilityId, facility)) {
                this.link(id, line, facilityId, facility);
            }
        }
    }

    @listenCreate([Entity, ByUsedC])
    byUsed({ id }: CreateEvent) {
        const facility = this.facilities.get(id) as ByUsedC;
        for (const [lineId, line] of this.lines.iter()) {
            if (line.capacity <= line.byUsedMap.size || !this.belongs(lineId, line, id, facility)) continue;
            this.link(lineId, line, id, facility);
            if (!this.keepForUser(line, id)) dealFirst(line, id, this.people);
            return;
        }
    }

    @listenDestroy([Entity, ByUsedC])
    usedDestroy({ id }: DestroyEvent) {
        const facility = this.facilities.get(id) as ByUsedC;
        if (!facility.typeId) return;
        for (const line of this.lines.iter().values()) {
            if (line.typeId === facility.typeId && line.byUsedMap.delete(id)) this.returnToQueue(line, id, facility);
        }
    }

    private belongs(lineId: number, line: LineUpC, facilityId: number, { typeId, findNear }: ByUsedC): boolean {
        if (line.typeId !== typeId) return false;
        const [from, to] = [lineId, facilityId].map((id) => this.positions.get(id)?.value);
        return findNear === 0 || (!!from && !!to && distance2(from, to) <= findNear ** 2);
    }

    private link(lineId: number, line: LineUpC, facilityId: number, facility: ByUsedC) {
        facility.lineUpLink = lineId;
        line.byUsedMap.set(facilityId, facility.capacity());
    }

    /** Reserves an upgraded facility for the character whose target is the old one, if any. Returns whether it did. */
    private keepForUser(line: LineUpC, facilityId: number): boolean {
        const uname = this.index.getUnameByEntry(facilityId);
        for (const [walker, data] of this.freeData.iter()) {
            const isUser = data.getBehaviorData('byusedId') && data.getBehaviorData('currentTarget') === uname;
            if (!isUser || !ON_THE_WAY.includes(this.states.get(walker)?.get())) continue;
            data.setBehavior('byusedId', facilityId);
            line.byUsedMap.set(facilityId, 0);
            return true;
        }
        return false;
    }

    /** Puts the character that was on the way to a removed facility back at the head of the queue. */
    private returnToQueue(line: LineUpC, facilityId: number, facility: ByUsedC) {
        if (line.points.length === 0) return;
        for (const [walker, data] of this.freeData.iter()) {
            if (data.getBehaviorData<number>('byusedId') !== facilityId || facility.users.includes(walker)) continue;
            data.setBehavior('byusedId', null);
            line.users.unshift(walker);
            const free = [...line.byUsedMap.keys()].find((id) => line.byUsedMap.get(id));
            if (free) dealFirst(line, free, this.people);
            else moveUp(line, this.people);
            return;
        }
    }

    // ---- assigning facilities

    @listenModify([Entity, AreaEventC])
    areaLineup({ id }: ModifyEvent) {
        const event = this.areaEvents.get(id)?.value as AreaEvent | undefined;
        const line = this.lines.get(id);
        if (!event?.enter || !line?.listenState) return;
        const walker = event.srcId;
        const state = this.states.get(walker);
        const data = this.freeData.get(walker);
        // Ignores characters that only pass by, for example with a plate on the way to their seat.
        if (!state || !data || ON_THE_WAY.includes(state.get())) return;
        if (!this.behaviors.get(walker)?.tree?.getState()?.includes(line.listenState)) return;
        // A character may only be in one queue.
        this.release(walker);
        if (line.points.length === 0) specialLine([line, state, data, this.index], line.listenState);
        else dealWithLine(line, this.index, state, data, walker);
    }

    @listenModify([Entity, ByUsedC])
    used({ id }: ModifyEvent) {
        const facility = this.facilities.get(id);
        if (facility?.value && !facility.value.using) this.offer(id, facility);
    }

    /** Sends the next characters of the queue to a facility that has become free. */
    private offer(id: number, facility: ByUsedC) {
        const line = this.lines.get(facility.lineUpLink);
        if (!line?.byUsedMap.has(id)) return;
        line.byUsedMap.set(id, 1);
        if (line.users.length === 0) return;
        let free = facility.capacity() - facility.users.filter((user) => user).length;
        for (; free > 0 && line.users.length > 0; free--) {
            const walker = line.users.shift() as number;
            line.byUsedMap.set(id, 0);
            sendToUse(id, this.index, this.states.get(walker), this.freeData.get(walker));
        }
        moveUp(line, this.people);
        for (let i = 0; i < Math.min(line.users.length, line.points.length - 1); i++) {
            if (schoolDice().life.nextFloat(0, 1) >= SHOWS_EXPRESSION) continue;
            this.expressions.setExpression(line.users[i], pickByLife(EXPRESSIONS), false);
        }
    }

    // ---- releasing facilities

    @listenModify([Entity, BehaviorState])
    changeMind({ id }: ModifyEvent) {
        const state = this.states.get(id)?.get();
        if (state !== 'go_lineup' && !ON_THE_WAY.includes(state)) this.release(id);
    }

    @listenDestroy([Entity, NpcFreeDataC])
    disappear({ id }: DestroyEvent) {
        const data = this.freeData.get(id);
        const facility = this.facilities.get(data?.getBehaviorData<number>('byusedId') ?? 0);
        if (facility) removeByused(facility, id, data);
        this.release(id);
    }

    /**
     * Removes a character from all queues and releases its reservation. A facility in use is released later: when the
     * time is over or the character walks off.
     */
    private release(walker: number) {
        this.leaveLines(walker);
        const data = this.freeData.get(walker);
        const facilityId = data?.getBehaviorData<number>('byusedId');
        if (!data || !facilityId) return;
        const facility = this.facilities.get(facilityId);
        if (facility?.users.includes(walker)) return;
        data.setBehavior('byusedId', null);
        if (facility) this.offer(facilityId, facility);
    }

    private leaveLines(walker: number) {
        for (const line of this.lines.iter().values()) {
            const place = line.users.indexOf(walker);
            if (place < 0) continue;
            line.users.splice(place, 1);
            moveUp(line, this.people);
        }
    }

    /**
     * A new school state can empty queues and mark their facilities as free. Marks those that are in use or reserved as
     * taken again.
     */
    @listenModify(GlobalSchoolState)
    markTaken() {
        for (const line of this.lines.iter().values()) {
            for (const id of line.byUsedMap.keys()) if (isInUse(this.facilities.get(id))) line.byUsedMap.set(id, 0);
        }
        for (const data of this.freeData.iter().values()) {
            const id = data.getBehaviorData<number>('byusedId') ?? 0;
            const line = this.lines.get(this.facilities.get(id)?.lineUpLink ?? 0);
            if (line?.byUsedMap.has(id)) line.byUsedMap.set(id, 0);
        }
        for (const line of this.lines.iter().values()) this.requeue(line);
    }

    /** Puts characters that still want to wait back into the queue, in the old order. */
    private requeue(line: LineUpC) {
        for (const walker of line.sentAway) {
            const [state, data] = [this.states.get(walker), this.freeData.get(walker)];
            if (state?.get() === 'go_lineup' && data) dealWithLine(line, this.index, state, data, walker);
        }
        line.sentAway = [];
    }
}

const isInUse = (facility: ByUsedC | undefined) => facility?.users.some((user) => user) ?? false;
