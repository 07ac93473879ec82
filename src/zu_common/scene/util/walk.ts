import type { DirectionC, MoveC, PositionC } from 'zu_common/scene/component/common';

/** Progress of the movements in one frame. */
export interface Pass {
    /** Simulated time of this pass. */
    now: number;
    /** Simulated time of the previous pass. */
    before: number;
    /** Highest `order` reached in this pass. Entities with a higher `order` are where the previous pass left them. */
    reached: number;
}

/** The running movement of one entity. Its steps can be skipped; reading the position then computes it. */
export class Walk {
    /** Number of the frame in which the next step is due. */
    nextFrame = 0;
    move: MoveC | undefined;
    position: PositionC | undefined;
    direction: DirectionC | undefined;
    /** Set while the entity's terrain id isn't updated at each step. `catchUp` computes the id from the position. */
    place: { catchUp(): void } | undefined;
    /** Whether another leg has begun since the last step. */
    turned = false;
    /** Simulated time for which the position was computed. */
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

    /** Detaches the components from this movement. */
    leave() {
        this.wakeUp();
        if (this.move) this.move.walk = undefined;
        if (this.position) this.position.walk = undefined;
        if (this.direction) this.direction.walk = undefined;
        this.move = undefined;
        this.position = undefined;
        this.direction = undefined;
    }

    /** Marks the position as computed for this pass. */
    markComputed() {
        this.at = this.pass.now;
    }

    /**
     * Computes the current position, and makes the next step due immediately. Must be called before the movement is
     * changed, except to append legs.
     */
    wakeUp() {
        this.catchUp();
        this.place?.catchUp();
        this.place = undefined;
        this.nextFrame = 0;
    }

    /** Computes the position that the entity would have if no steps had been skipped. */
    catchUp() {
        const { move, position, pass } = this;
        const time = this.order <= pass.reached ? pass.now : pass.before;
        if (time === this.at || !move || !position) return;
        this.at = time;
        if (move.startTime === 0 || !move.run(time, position.stored)) return;
        this.turned = true;
        this.direction?.follow(move);
    }
}
