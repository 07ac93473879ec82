import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { PersonRig } from 'engine/crowd/person_rig';
import type { ModelObj } from 'zu_babylon/model_obj';
import type { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { now } from 'zu_utils/lang/time';
import { isIndoors } from './indoors';

/** Somebody who moves or turns. */
interface Walker {
    uname: string;
    node: TransformNode;
    model?: ModelObj | null;
    from: [x: number, y: number, z: number];
    to: [x: number, y: number, z: number];
    /** Which way he looks, and shall look, in radians. */
    heading: number;
    course: number;
    isMoving: boolean;
    /** How much of his own lane he keeps to: none of it where he stands or sits. */
    apart: number;
}

/** Farther than anybody walks between two pictures: then he is simply there. */
const LEAP = 3;
/** How fast the shown time is led back to that of the simulation, as a share of the difference in each picture. */
const CORRECTION = 0.06;
const LOST = 250;
const TURN_MILLISECONDS = 70;
const STEP_ASIDE_MILLISECONDS = 250;
/** Doors are one unit wide. */
const WIDEST_LANE = 0.24;
const LONGEST_LEAD = 0.35;
/** The clips of walking are made for this speed, in units a second. */
const USUAL_SPEED = 4;
/** Legs that go faster only flicker. */
const FASTEST_STEPS = 2.5;
const WAITING = 'idle';
const WALKING = /^(walk|run|take|escape)$/;
const LONGEST_PICTURE = 100;

/** How far somebody goes beside and ahead of the others on the same way, so that many can share it. */
const laneOf = (eid: number) => (((eid * 0.618) % 1) * 2 - 1) * WIDEST_LANE;
const leadOf = (eid: number) => (((eid * 0.7549) % 1) * 2 - 1) * LONGEST_LEAD;

/** How much of a difference is made up for within some time. */
const approach = (passed: number, milliseconds: number) => 1 - Math.exp(-passed / milliseconds);

const turnBetween = (from: number, to: number) => {
    const turn = (to - from) % (2 * Math.PI);
    if (turn > Math.PI) return turn - 2 * Math.PI;
    return turn < -Math.PI ? turn + 2 * Math.PI : turn;
};

/**
 * Shows people between the places where the simulation has them, one frame behind it. So they go evenly, however its
 * frames fall between the pictures, and turn instead of flipping round.
 */
export class Walkers {
    /** Where somebody is shown now, for who looks after him. */
    onWalk?: (uname: string, x: number, z: number) => void;
    private readonly walkers = new Map<number, Walker>();
    /** How those stand who have arrived. */
    private readonly rests = new Map<number, Pick<Walker, 'heading' | 'apart'>>();
    private frameFrom = 0;
    private frameTo = 0;
    private time = 0;
    private last = 0;

    constructor(
        private readonly frame: FrameTime,
        private readonly pause: PauseSingle,
    ) {}

    /** The simulation has moved somebody. */
    move(eid: number, uname: string, node: TransformNode, model: ModelObj | null | undefined, place: number[]): void {
        this.turnFrame();
        const walker = this.walkerOf(eid, uname, node, model);
        const [x, y, z] = place;
        const leaps = Math.hypot(x - walker.to[0], z - walker.to[2]) > LEAP * Math.max(1, this.pause.speedRate / 8);
        walker.to[0] = x;
        walker.to[1] = y;
        walker.to[2] = z;
        if (leaps) {
            walker.from[0] = x;
            walker.from[1] = y;
            walker.from[2] = z;
        }
        walker.isMoving = true;
    }

    /** Lets somebody look along a direction on the ground. */
    turn(
        eid: number,
        uname: string,
        node: TransformNode,
        model: ModelObj | null | undefined,
        x: number,
        z: number,
        atOnce = false,
    ): void {
        if (x === 0 && z === 0) return;
        const walker = this.walkerOf(eid, uname, node, model);
        walker.course = Math.atan2(x, z);
        if (atOnce) walker.heading = walker.course;
    }

    /** Somebody does something else than before, and may have to come closer for it. */
    settle(eid: number, uname: string, node: TransformNode, model: ModelObj | null | undefined): void {
        this.walkerOf(eid, uname, node, model);
    }

    forget(eid: number): void {
        this.walkers.delete(eid);
        this.rests.delete(eid);
    }

    private walkerOf(eid: number, uname: string, node: TransformNode, model: ModelObj | null | undefined): Walker {
        let walker = this.walkers.get(eid);
        if (!walker) {
            const { heading, apart } = this.rests.get(eid) ?? { heading: 0, apart: 0 };
            const [aside, ahead] = [laneOf(eid) * apart, leadOf(eid) * apart];
            const [sin, cos] = [Math.sin(heading), Math.cos(heading)];
            const { x, y, z } = node.position;
            const place = [x - cos * aside - sin * ahead, y, z + sin * aside - cos * ahead] as const;
            walker = {
                uname,
                node,
                model,
                from: [...place],
                to: [...place],
                heading,
                course: heading,
                apart,
                isMoving: false,
            };
            this.walkers.set(eid, walker);
        }
        walker.model = model;
        return walker;
    }

    /** Where everybody was going is where he comes from now. */
    private turnFrame(): void {
        const { curTime } = this.frame;
        if (curTime === this.frameTo) return;
        this.frameFrom = this.frameTo;
        this.frameTo = curTime;
        for (const walker of this.walkers.values()) {
            const { from, to } = walker;
            from[0] = to[0];
            from[1] = to[1];
            from[2] = to[2];
            walker.isMoving = false;
        }
    }

    /** Once for each picture. */
    show(): void {
        const time = now();
        const passed = Math.min(LONGEST_PICTURE, time - this.last);
        this.last = time;
        if (this.walkers.size === 0) return;
        // Those who have arrived hear of nothing more: their last step ends with the next frame.
        this.turnFrame();
        const share = this.follow(passed);
        for (const [eid, walker] of this.walkers) this.showOne(eid, walker, share, passed);
    }

    /** How far the picture is between the last two frames of the simulation. */
    private follow(passed: number): number {
        const { frameFrom, frameTo } = this;
        const span = frameTo - frameFrom;
        if (!this.pause.isPause) this.time += passed * this.pause.speedRate;
        const behind = frameTo - span / 2 - this.time;
        this.time += Math.abs(behind) > LOST * this.pause.speedRate ? behind : behind * CORRECTION;
        this.time = Math.min(this.time, frameTo);
        return span > 0 ? Math.min(1, Math.max(0, (this.time - frameFrom) / span)) : 1;
    }

    private showOne(eid: number, walker: Walker, share: number, passed: number): void {
        const { node, from, to, model } = walker;
        const time = passed * this.pause.speedRate;
        const turn = turnBetween(walker.heading, walker.course);
        const isTurned = Math.abs(turn) < 0.01;
        walker.heading = isTurned ? walker.course : walker.heading + turn * approach(time, TURN_MILLISECONDS);
        const [sin, cos] = [Math.sin(walker.heading), Math.cos(walker.heading)];

        // In a line nobody stands right behind the other; who does something is where he does it.
        const wanted = walker.isMoving || !model?.animation || model.animation.name === WAITING ? 1 : 0;
        const isInPlace = Math.abs(wanted - walker.apart) < 0.02;
        walker.apart = isInPlace
            ? wanted
            : walker.apart + (wanted - walker.apart) * approach(time, STEP_ASIDE_MILLISECONDS);
        const [aside, ahead] = [laneOf(eid) * walker.apart, leadOf(eid) * walker.apart];
        const x = from[0] + (to[0] - from[0]) * share + cos * aside + sin * ahead;
        const z = from[2] + (to[2] - from[2]) * share - sin * aside + cos * ahead;
        node.position.set(x, from[1] + (to[1] - from[1]) * share, z);

        const root = model?.isLoaded ? model.rootImpl : undefined;
        if (root) this.dress(walker, root, x, z);
        this.onWalk?.(walker.uname, x, z);
        const hasArrived = !walker.isMoving && isInPlace && from[0] === to[0] && from[2] === to[2];
        if (!hasArrived || !isTurned || !root) return;
        this.rests.set(eid, { heading: walker.heading, apart: walker.apart });
        this.walkers.delete(eid);
    }

    private dress({ heading, model, from, to }: Walker, root: TransformNode, x: number, z: number): void {
        root.rotationQuaternion?.set(0, Math.sin(heading / 2), 0, Math.cos(heading / 2));
        const rig = root.getChildren()[0];
        if (rig instanceof PersonRig) rig.indoors = isIndoors(x, z);
        const { animation } = model!;
        if (!animation || !WALKING.test(animation.name)) return;
        const seconds = (this.frameTo - this.frameFrom) / 1000;
        const speed = seconds > 0 ? Math.hypot(to[0] - from[0], to[2] - from[2]) / seconds : 0;
        const pace = this.pause.isPause ? 0 : Math.min(FASTEST_STEPS, (speed / USUAL_SPEED) * this.pause.speedRate);
        if (Math.abs(animation.speedRatio - pace) > 0.05) animation.speedRatio = pace;
    }
}
