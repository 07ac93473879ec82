/*
 * Keeps track of who is using which facility and for how long. A use begins when a character
 * enters the facility that it has reserved in `byusedId`, and is stored as a pair of entries with
 * the same index in `users` and `timeouts`. `run` ends it once the frame in `timeouts` is reached.
 * `busy` and `nextEnd` exist so that most frames need no search.
 */
import { ByUsedC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { AreaEventC } from 'zu_common/scene/component/common';
import { FrameTime } from 'zu_common/scene/single/global';
import { Calc } from 'zu_common/util/calc';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, type World } from 'zu_utils/util/ecs';
import type { AreaEvent } from './school_scene_sys';

/** Starts the use of a facility when its character arrives, and ends it when the time is over. */
export class ByUsedSys {
    declare private areaEvents: Multi<AreaEventC>;
    declare private facilities: Multi<ByUsedC>;
    declare private behaviors: Multi<BehaviorC>;
    declare private freeData: Multi<NpcFreeDataC>;
    /**
     * Ids of facilities that may have a running time limit. An id can stay after its user has
     * left, until the next pass of `run` drops it.
     */
    private readonly busy = new Set<number>();
    /** Earliest frame in which the time of a use can be over. */
    private nextEnd = Number.POSITIVE_INFINITY;

    setup(world: World) {
        this.areaEvents = world.fetchData(Entity, AreaEventC);
        this.facilities = world.fetchData(Entity, ByUsedC);
        this.behaviors = world.fetchData(Entity, BehaviorC);
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
    }

    @listenModify([Entity, AreaEventC])
    @read(FrameTime, Calc)
    areaByused({ id }: ModifyEvent, [{ data: frame }, { data: calc }]: [Single<FrameTime>, Single<Calc>]) {
        const event = this.areaEvents.get(id)?.value as AreaEvent | undefined;
        const facility = this.facilities.get(id);
        if (!event?.enter || !facility || facility.isFull()) return;
        // Someone else's reservation doesn't count, so a character that merely crosses the cell
        // can't occupy it.
        if (this.freeData.get(event.srcId)?.getBehaviorData<number>('byusedId') !== id) return;
        // The tree has to report the walk to a facility. Holding a reservation while doing
        // something else is not enough.
        if (!this.behaviors.get(event.srcId)?.tree?.getState()?.includes('go_using')) return;
        // A 0 in `users` marks a free slot. With [7, 0, 9] the new user gets slot 1, with [7, 9]
        // slot 2 is appended.
        const free = facility.users.indexOf(0);
        const slot = free < 0 ? facility.users.length : free;
        const { useTimeMin: min, useTimeMax: max } = facility;
        // A random duration is drawn only from a real range. Otherwise the maximum applies.
        const time = min < max ? calc.rand.nextInt(min, max) : max;
        facility.users[slot] = event.srcId;
        // Converts milliseconds to frames: 1000 ms at 16 ms per frame end 62.5 frames from now. A
        // 0 means no time limit, and such a use lasts until the character leaves.
        facility.timeouts[slot] = time > 0 ? frame.count + time / frame.frameInterval : 0;
        this.busy.add(id);
        if (time > 0) this.nextEnd = Math.min(this.nextEnd, facility.timeouts[slot]);
        // Written last, so that anything reacting to it finds the slot already filled.
        facility.value = { userId: event.srcId, using: true };
    }

    @read(FrameTime)
    run([{ data: frame }]: [Single<FrameTime>]) {
        // An end that is no longer needed, because the user left early, costs just one extra pass.
        if (frame.count < this.nextEnd) return;
        // Reset first, since `endUses` works out the minimum again from the uses that continue.
        this.nextEnd = Number.POSITIVE_INFINITY;
        for (const id of this.busy) {
            const facility = this.facilities.get(id);
            // Drops facilities that are gone or have no time limit left. A Set allows the current
            // element to be deleted during iteration.
            if (!facility || !this.endUses(id, facility, frame.count)) this.busy.delete(id);
        }
    }

    /** Ends uses whose time is over. Returns whether others with a time limit are still running. */
    private endUses(id: number, facility: ByUsedC, now: number): boolean {
        const { users, timeouts } = facility;
        let isBusy = false;
        for (let slot = 0; slot < timeouts.length; slot++) {
            const walker = users[slot];
            const end = timeouts[slot];
            // Skips uses without a limit, and slots whose user has already left.
            if (!end || !walker) continue;
            if (end > now) {
                isBusy = true;
                this.nextEnd = Math.min(this.nextEnd, end);
                continue;
            }
            // Both entries are cleared before the value announces the end, so the slot is free for
            // anyone who reacts to it.
            timeouts[slot] = 0;
            users[slot] = 0;
            facility.value = { userId: walker, using: false };
            const data = this.freeData.get(walker);
            // A character that was called away may have reserved another facility.
            if (data?.getBehaviorData<number>('byusedId') === id) data.setBehavior('byusedId', null);
        }
        return isBusy;
    }
}
