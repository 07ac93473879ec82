import type { DirectionC, MoveC, PositionC } from 'zu_common/scene/component/common';

/** Progress of the movements in one frame. */
export interface Pass {
    /** Simulated time of this pass, and of the previous one. */
    now: number;
    before: number;
    /** `order` of the last entity that was moved. Later ones are still where the previous pass left them. */
    reached: number;
}

/** The running movement of one entity. Its steps can be skipped; reading the position then computes it. */
export class Walk {
    /** Number of the frame in which the next step is due. */
    nextFrame = 0;
    move: MoveC | undefined;
    position: PositionC | undefined;
    direction: DirectionC | undefined;
    /** The entity's terrain id, which depends on the position and is computed with it. */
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

    /** Detaches the components from this movement. Called when it has ended or its components are replaced. */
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

    /** Computes the current position and takes a step in the next pass. Must be called before a movement is changed. */
    wakeUp() {
        this.catchUp();
        this.place?.catchUp();
        this.place = undefined;
        this.nextFrame = 0;
    }

    /** Computes the position at the current time if steps were skipped. */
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
