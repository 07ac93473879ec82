import { randomInt } from 'zu_utils/math/math';
import { Component, writeNotify } from 'zu_utils/util/ecs';

export const UsedState = { Ready: 1, Start: 2, End: 3 } as const;

/** A queue, and the facilities that it leads to. */
export class LineUpC extends Component {
    /** Queue and facilities belong together by this. */
    typeId: string | number = 0;
    useType = 'lineup';
    /** The most facilities that the queue leads to. */
    capacity = 1;
    /** Where those stand who wait, the first in line first. */
    points: number[][] = [];
    /** Part of the behaviour state of those who may join. */
    listenState: string | null = null;
    /** Free places of each facility; 0 is busy. */
    byUsedMap = new Map<number, number>();
    users: number[] = [];
    /** Who waited when the queue was emptied. */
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

/** A facility that characters use. Slot by slot: where the user stands, who it is, and until when. */
export class ByUsedC extends Component {
    typeId: string | number = 0;
    /** When above 0, the farthest that its queue may be. */
    findNear = 0;
    useType = 'used';
    listenState: string | null = null;
    positions: number[][] = [];
    directions: number[][] = [];
    /** Milliseconds. */
    useTimeMin = 1000;
    useTimeMax = 1000;
    /** 0 is a free slot. */
    users: number[] = [];
    /** Frames; 0 when the user ends the use itself. */
    timeouts: number[] = [];
    count = 0;
    /** A use has begun or ended. */
    @writeNotify value?: { userId: number; using: boolean };
    /** Its queue; 0 is none. */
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
