import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { PersonRig } from 'engine/crowd/person_rig';
import type { ModelObj } from 'zu_babylon/model_obj';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { now } from 'zu_utils/lang/time';
import { isIndoors } from './indoors';
import { Trail } from './trail';

/** Who is shown where. */
export interface Shown {
    uname: string;
    node: TransformNode;
    model?: ModelObj | null;
}

/** Somebody who moves or turns. */
interface Walker extends Shown {
    trail: Trail;
    /** Which way he looks, in radians, and which way he shall look where he stands. */
    heading: number;
    facing?: number;
    /** Where his way leads him, without the lane that he keeps. */
    way: { x: number; z: number };
    /** How much of his own lane and distance he keeps: none of them where he does something. */
    apart: number;
    /** How much of his lane there is room for. */
    room: number;
    speed: number;
    /** What he does once he is there. */
    task?: () => void;
}

/** Farther than anybody walks between two frames: then he is simply there. */
const LEAP = 3;
/** How fast the shown time is led back to that of the simulation. */
const CORRECTION_MILLISECONDS = 270;
const LOST = 250;
const MAX_FRAME_MS = 100;
const TURN_MILLISECONDS = 70;
const APART_MILLISECONDS = 250;
const PACE_MILLISECONDS = 75;
/** People step aside slowly, but come back to their way before a wall. */
const ROOM_MILLISECONDS = [110, 400];
/** On open ground people keep so far from their way, along x and along z. */
const WIDEST_LANE = 1.15;
/** What is left of it in doors, which are one unit wide, and where people stand in line. */
const NARROW = 0.2;
const STANDING = 0.12;
/** Whoever comes that near to the end of his way goes straight there, as does who only moves up in a line. */
const ARRIVAL = [1, 1.5];
const LOOK_AHEAD = 1.1;
/** Those who set out together go so far behind each other, in milliseconds. */
const DELAYS = [380, 720];
/** The clips of walking are made for this speed, in units a second. */
const USUAL_SPEED = 4;
/** Legs that go faster only flicker. */
const FASTEST_STEPS = 2.5;
const WAITING = 'idle';
const WALKING = /^(walk|run|take|escape)$/;

/** Spreads neighbours over the whole range from 0 to 1. */
const spread = (eid: number, by: number) => (eid * by) % 1;
const laneOf = (eid: number, by: number) => (spread(eid, by) * 2 - 1) * WIDEST_LANE;
const delayOf = (eid: number) => DELAYS[0] + spread(eid, 0.7549) * (DELAYS[1] - DELAYS[0]);

const isFree = (x: number, z: number) => {
    const grid = HexUtil.getMGrid();
    return !!grid?.getCellByTerrainID(grid.rayCasterTerrainIDWithWorldPos(x, 0, z));
};

/** How much of a difference is made up for within some time. */
const approach = (passed: number, milliseconds: number) => 1 - Math.exp(-passed / milliseconds);

const turnBetween = (from: number, to: number) => {
    const turn = (to - from) % (2 * Math.PI);
    if (turn > Math.PI) return turn - 2 * Math.PI;
    return turn < -Math.PI ? turn + 2 * Math.PI : turn;
};

/**
 * Shows people between the places where the simulation has them, a moment later. So they go evenly, however its frames
 * fall between the pictures, turn instead of flipping round, and a crowd on one way isn't one body.
 */
export class Walkers {
    /** Where somebody is shown now, for who looks after him. */
    onWalk?: (uname: string, x: number, z: number) => void;
    private readonly walkers = new Map<number, Walker>();
    /** How those stand who have arrived. */
    private readonly rests = new Map<number, Pick<Walker, 'heading' | 'apart' | 'room' | 'way'>>();
    private frameFrom = 0;
    private frameTo = 0;
    private time = 0;
    private last = 0;
    /** How much of their delays people have made up for while the school stands still. */
    private caughtUp = 0;

    constructor(
        private readonly frame: FrameTime,
        private readonly pause: PauseSingle,
    ) {}

    /** The simulation has moved somebody. */
    move(eid: number, who: Shown, [x, , z]: number[]): void {
        this.turnFrame();
        const walker = this.walkerOf(eid, who);
        const { trail } = walker;
        walker.facing = undefined;
        if (trail.distance(x, z) > LEAP * Math.max(1, this.pause.speedRate / 8)) {
            trail.leap(this.frameTo, x, z);
            return;
        }
        trail.stay(this.frameFrom);
        trail.add(this.frameTo, x, z);
    }

    /** Lets somebody look along a direction on the ground once he stands. */
    turn(eid: number, who: Shown, x: number, z: number): void {
        if (x !== 0 || z !== 0) this.walkerOf(eid, who).facing = Math.atan2(x, z);
    }

    /** Lets somebody do something as soon as he is where the simulation has him. */
    act(eid: number, who: Shown, start?: () => void): void {
        this.walkerOf(eid, who).task = start;
    }

    forget(eid: number): void {
        this.walkers.delete(eid);
        this.rests.delete(eid);
    }

    private walkerOf(eid: number, { uname, node, model }: Shown): Walker {
        let walker = this.walkers.get(eid);
        if (!walker) {
            const { x, z } = node.position;
            const rest = this.rests.get(eid) ?? { heading: 0, apart: 0, room: STANDING, way: { x, z } };
            const trail = new Trail(this.frameFrom, rest.way.x, rest.way.z);
            walker = { uname, node, model, trail, speed: 0, ...rest, way: { ...rest.way } };
            this.walkers.set(eid, walker);
        }
        walker.model = model;
        return walker;
    }

    private turnFrame(): void {
        const { curTime } = this.frame;
        if (curTime === this.frameTo) return;
        this.frameFrom = this.frameTo;
        this.frameTo = curTime;
    }

    /** Once for each picture. */
    show(): void {
        const time = now();
        const passed = Math.min(MAX_FRAME_MS, time - this.last);
        this.last = time;
        if (this.walkers.size === 0) return;
        this.turnFrame();
        this.follow(passed);
        const shown = passed * this.pause.speedRate;
        this.catchUp(shown);
        for (const [eid, walker] of this.walkers) this.showOne(eid, walker, this.pause.isPause ? 0 : shown, shown);
    }

    /** When the school stands still, everybody comes to where it has him: a guide may point there. */
    private catchUp(shown: number): void {
        const change = this.pause.isPause ? shown : -shown / 2;
        this.caughtUp = Math.max(0, Math.min(DELAYS[1], this.caughtUp + change));
    }

    /** Leads the shown time evenly through the last frames of the simulation. */
    private follow(passed: number): void {
        const { frameFrom, frameTo, pause } = this;
        if (!pause.isPause) this.time += passed * pause.speedRate;
        const behind = (frameFrom + frameTo) / 2 - this.time;
        this.time +=
            Math.abs(behind) > LOST * pause.speedRate ? behind : behind * approach(passed, CORRECTION_MILLISECONDS);
        this.time = Math.min(this.time, frameTo);
    }

    private showOne(eid: number, walker: Walker, lived: number, shown: number): void {
        const { way, trail, model, node } = walker;
        const [oldX, oldZ] = [way.x, way.z];
        const delay = Math.max(0, delayOf(eid) * walker.apart - this.caughtUp);
        const isOnWay = trail.find(this.time - delay, way);
        const [dx, dz] = [way.x - oldX, way.z - oldZ];
        const isMoving = Math.abs(dx) + Math.abs(dz) > 0.0001;
        if (!isOnWay && walker.task) {
            walker.task();
            walker.task = undefined;
        }

        const course = isMoving ? Math.atan2(dx, dz) : (walker.facing ?? walker.heading);
        const turn = turnBetween(walker.heading, course);
        const isTurned = Math.abs(turn) < 0.01;
        walker.heading = isTurned ? course : walker.heading + turn * approach(lived, TURN_MILLISECONDS);

        // In a line nobody stands right behind the other; who does something is where he does it.
        const wanted = isOnWay || !model?.animation || model.animation.name === WAITING ? 1 : 0;
        const [laneX, laneZ] = [laneOf(eid, 0.618), laneOf(eid, 0.4142)];
        const room = isOnWay ? this.roomFor(walker, laneX, laneZ) : STANDING;
        walker.room += (room - walker.room) * approach(lived, ROOM_MILLISECONDS[room < walker.room ? 0 : 1]);
        const isInPlace = Math.abs(wanted - walker.apart) < 0.02 && Math.abs(room - walker.room) < 0.02;
        walker.apart += (wanted - walker.apart) * approach(lived, APART_MILLISECONDS);
        const aside = walker.room * walker.apart;
        const x = way.x + laneX * aside;
        const z = way.z + laneZ * aside;
        node.position.x = x;
        node.position.z = z;

        const root = model?.isLoaded ? model.rootImpl : undefined;
        if (root) {
            this.dress(walker, root, x, z);
            if (shown > 0) this.pace(walker, (Math.hypot(dx, dz) / shown) * 1000, shown);
        }
        this.onWalk?.(walker.uname, x, z);
        if (isOnWay || isMoving || !isInPlace || !isTurned || !root) return;
        this.rests.set(eid, { heading: walker.heading, apart: walker.apart, room: walker.room, way });
        this.walkers.delete(eid);
    }

    /** How much of his lane somebody can keep, here and a little further on. */
    private roomFor({ way, trail, heading }: Walker, laneX: number, laneZ: number): number {
        if (isIndoors(way.x, way.z)) return NARROW;
        const [aheadX, aheadZ] = [way.x + Math.sin(heading) * LOOK_AHEAD, way.z + Math.cos(heading) * LOOK_AHEAD];
        let room = Math.min(1, (trail.distance(way.x, way.z) - ARRIVAL[0]) / (ARRIVAL[1] - ARRIVAL[0]));
        while (
            room > NARROW &&
            !(
                isFree(way.x + laneX * room, way.z + laneZ * room) &&
                isFree(aheadX + laneX * room, aheadZ + laneZ * room)
            )
        ) {
            room -= 0.25;
        }
        return Math.max(room, NARROW);
    }

    private dress({ heading }: Walker, root: TransformNode, x: number, z: number): void {
        root.rotationQuaternion?.set(0, Math.sin(heading / 2), 0, Math.cos(heading / 2));
        const rig = root.getChildren()[0];
        if (rig instanceof PersonRig) rig.indoors = isIndoors(x, z);
    }

    /** Feet go as fast as the ground. */
    private pace(walker: Walker, speed: number, shown: number): void {
        walker.speed += (speed - walker.speed) * approach(shown, PACE_MILLISECONDS);
        const { animation } = walker.model!;
        if (!animation || !WALKING.test(animation.name)) return;
        const steps = Math.min(FASTEST_STEPS, (walker.speed / USUAL_SPEED) * this.pause.speedRate);
        if (Math.abs(animation.speedRatio - steps) > 0.08) animation.speedRatio = steps;
    }
}
