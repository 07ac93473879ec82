import type { DirectionC, MoveC, PositionC } from 'zu_common/scene/component/common';

/** How far the movement of a frame has come. */
export interface Pass {
    /** The simulated time of this pass and of the one before. */
    now: number;
    before: number;
    /** Whoever comes later in the order still stands where the pass before has left him. */
    reached: number;
}

/** One entity under way. Between its steps it rests, and its position is worked out only for those who ask. */
export class Walk {
    /** The frame of the next step. */
    nextFrame = 0;
    move: MoveC | undefined;
    position: PositionC | undefined;
    direction: DirectionC | undefined;
    /** What follows from the position, and is worked out with it. */
    place: { settle(): void } | undefined;
    /** Another leg has begun since the last step. */
    turned = false;
    /** The time that the position stands for. */
    private at = 0;

    constructor(
        readonly id: number,
        readonly order: number,
        private readonly pass: Pass,
    ) {}

    join(move: MoveC | undefined, position: PositionC | undefined, direction: DirectionC | undefined) {
        this.move = move;
        this.position = position;
        if (!move || !position) return;
        this.direction = direction;
        move.walk = this;
        position.walk = this;
        if (direction) direction.walk = this;
    }

    /** Lets go of its components: the walk is over, or others take their place. */
    leave() {
        this.wakeUp();
        if (this.move) this.move.walk = undefined;
        if (this.position) this.position.walk = undefined;
        if (this.direction) this.direction.walk = undefined;
        this.move = undefined;
        this.position = undefined;
        this.direction = undefined;
    }

    /** The position is that of this pass. */
    arrive() {
        this.at = this.pass.now;
    }

    /** Steps again in the next pass, from where it stands now. Whoever meddles with a walk calls this first. */
    wakeUp() {
        this.settle();
        this.place?.settle();
        this.place = undefined;
        this.nextFrame = 0;
    }

    settle() {
        const { move, position, pass } = this;
        const time = this.order <= pass.reached ? pass.now : pass.before;
        if (time === this.at || !move || !position) return;
        this.at = time;
        if (move.startTime === 0 || !move.run(time, position.kept)) return;
        this.turned = true;
        this.direction?.follow(move);
    }
}
