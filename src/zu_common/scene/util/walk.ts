import type { MoveC, PositionC } from 'zu_common/scene/component/common';

/** How far the movement of a frame has come. */
export interface Pass {
    /** The simulated time of this pass and of the one before. */
    now: number;
    before: number;
    /** Whoever comes later in the order still stands where the pass before has left him. */
    reached: number;
}

/** One entity under way. While it rests, its position is worked out only for those who ask. */
export class Walk {
    /** The frame of the next step. */
    wake = 0;
    private at = 0;
    private move: MoveC | undefined;
    private position: PositionC | undefined;

    constructor(
        readonly id: number,
        readonly order: number,
        private readonly pass: Pass,
    ) {}

    /** Takes no step before a frame: nobody could tell. */
    rest(move: MoveC, position: PositionC, until: number) {
        this.wake = until;
        this.at = this.pass.now;
        this.move = move;
        this.position = position;
        move.walk = this;
        position.walk = this;
    }

    /** Steps again in the next pass, from where it stands now. Whoever meddles with a walk calls this first. */
    rouse() {
        if (!this.move || !this.position) return;
        this.settle();
        this.move.walk = undefined;
        this.position.walk = undefined;
        this.move = undefined;
        this.position = undefined;
        this.wake = 0;
    }

    settle() {
        const { move, position, pass } = this;
        const time = this.order <= pass.reached ? pass.now : pass.before;
        if (time === this.at || !move || !position) return;
        this.at = time;
        move.cur.getPos(move.startPos, time - move.startTime, position.kept);
    }
}
