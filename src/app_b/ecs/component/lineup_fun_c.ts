import { randomInt } from 'zu_utils/math/math';
import { Component, writeNotify } from 'zu_utils/util/ecs';

export const UsedState = { Ready: 1, Start: 2, End: 3 } as const;

/** Queue of characters, and the facilities that it leads to. */
export class LineUpC extends Component {
    /** Identifies the facilities of a queue: they have the same value. */
    typeId: string | number = 0;
    useType = 'lineup';
    /** Maximum number of facilities that the queue leads to. */
    capacity = 1;
    /** Waiting places, the front of the queue first. Without places, characters don't wait in the queue. */
    points: number[][] = [];
    /** Characters join the queue in states whose names contain this text. */
    listenState: string | null = null;
    /** Number of free slots by facility. */
    byUsedMap = new Map<number, number>();
    users: number[] = [];
    /** Characters that waited when the queue was emptied. Those that still want to wait are queued again. */
    sentAway: number[] = [];
    direction?: number[];

    remaining(): number {
        return this.freeFacilities().length;
    }

    randomuBysed(draw = randomInt): number | undefined {
        const free = this.freeFacilities();
        return free.length === 0 ? undefined : free[draw(0, free.length - 1)];
    }

    reset() {
        this.sentAway = this.users;
        this.users = [];
        for (const [id, free] of this.byUsedMap) if (free === 0) this.byUsedMap.set(id, 1);
    }

    private freeFacilities(): number[] {
        return [...this.byUsedMap.keys()].filter((id) => this.byUsedMap.get(id) !== 0);
    }
}

/** Facility that characters use. `positions`, `directions`, `users` and `timeouts` are indexed by slot. */
export class ByUsedC extends Component {
    typeId: string | number = 0;
    /** Maximum distance to its queue, in units of the scene; 0 for any. */
    findNear = 0;
    useType = 'used';
    listenState: string | null = null;
    positions: number[][] = [];
    directions: number[][] = [];
    /** Minimum time limit of a use, in simulated milliseconds. */
    useTimeMin = 1000;
    useTimeMax = 1000;
    /** Entity ids of the users; 0 for a free slot. */
    users: number[] = [];
    /** Frames at which the uses end; 0 without a time limit. */
    timeouts: number[] = [];
    count = 0;
    /** Set when a use begins or ends. */
    @writeNotify value?: { userId: number; using: boolean };
    /** Entity id of its queue; 0 for none. */
    lineUpLink = 0;

    capacity() {
        return this.positions.length;
    }

    isFull() {
        return this.users.length > 0 && !this.users.includes(0);
    }

    getUers() {
        return this.users;
    }
}
