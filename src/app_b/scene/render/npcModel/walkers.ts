import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { PersonRig } from 'engine/crowd/person_rig';
import type { ModelObj } from 'zu_babylon/model_obj';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { now } from 'zu_utils/lang/time';
import { isIndoors } from './indoors';
import { Trail } from './trail';

/** The node and the model that show a character. */
export interface Shown {
    uname: string;
    node: TransformNode;
    model?: ModelObj | null;
}

/** A character that moves, turns or is about to start an action. */
interface Walker extends Shown {
    trail: Trail;
    /** Current direction, in radians. */
    heading: number;
    /** Direction to turn to while standing, in radians. */
    facing?: number;
    /** Position on the path, without the offset of the lane. */
    pathPoint: { x: number; z: number };
    /** Share of the lane offset and delay that is applied. It falls to 0 while the character performs an action. */
    laneShare: number;
    /** Share of the lane for which there is space. */
    laneSpace: number;
    speed: number;
    /** Called when the character arrives. */
    task?: () => void;
}

/** Maximum distance between simulated positions that is shown as walking, in world units. Grows at high game speeds. */
const LEAP = 3;
/** Time constant for the correction of the displayed time. */
const CORRECTION_MS = 270;
const MAX_LAG_MS = 250;
const MAX_FRAME_MS = 100;
const TURN_MS = 70;
const LANE_SHARE_MS = 250;
const PACE_MS = 75;
/** Time constants for returning to the path, which must be quick in front of a wall, and for stepping aside. */
const LANE_SPACE_MS = [110, 400];
/** Maximum distance of a lane from the path on open ground, along x and along z. */
const WIDEST_LANE = 1.15;
/** Share of the lane that remains indoors and wherever there is little space. */
const NARROW = 0.2;
/** Share of the lane that remains where people stand, for example in a queue. */
const STANDING = 0.12;
/**
 * Distances from the last simulated position between which the lane narrows, so that people arrive close to their path.
 * People who only move up in a queue stay close to their path all the time.
 */
const ARRIVAL = [1, 1.5];
const LOOK_AHEAD = 1.1;
/** Minimum and maximum delay of a character, in simulated milliseconds. Keeps people apart who start together. */
const DELAYS = [380, 720];
/** Speed for which the walking animations are made, in world units per second. */
const USUAL_SPEED = 4;
/** Maximum speed factor of the walking animations. Faster legs would only flicker. */
const FASTEST_STEPS = 2.5;
const WAITING = 'idle';
const WALKING = /^(walk|run|take|escape)$/;

/** Returns a number from 0 to 1 that differs clearly between consecutive entities. */
const spread = (eid: number, by: number) => (eid * by) % 1;
const laneOf = (eid: number, by: number) => (spread(eid, by) * 2 - 1) * WIDEST_LANE;
const delayOf = (eid: number) => DELAYS[0] + spread(eid, 0.7549) * (DELAYS[1] - DELAYS[0]);

const isFree = (x: number, z: number) => {
    const grid = HexUtil.getMGrid();
    return !!grid?.getCellByTerrainID(grid.rayCasterTerrainIDWithWorldPos(x, 0, z));
};

/** Returns the share of a difference that is removed after `passed` milliseconds, for a time constant. */
const approach = (passed: number, milliseconds: number) => 1 - Math.exp(-passed / milliseconds);

const turnBetween = (from: number, to: number) => {
    const turn = (to - from) % (2 * Math.PI);
    if (turn > Math.PI) return turn - 2 * Math.PI;
    return turn < -Math.PI ? turn + 2 * Math.PI : turn;
};

/**
 * Displays people between their simulated positions, with a short delay. They walk evenly at any frame rate, turn
 * gradually, and are spread out when many take the same path.
 */
export class Walkers {
    /** Called with the new displayed position of a character, so that the camera can follow. */
    onWalk?: (uname: string, x: number, z: number) => void;
    private readonly walkers = new Map<number, Walker>();
    /** State of each character when it last stopped. Its next movement starts from this state. */
    private readonly restingStates = new Map<
        number,
        Pick<Walker, 'heading' | 'laneShare' | 'laneSpace' | 'pathPoint'>
    >();
    private frameFrom = 0;
    private frameTo = 0;
    private time = 0;
    private last = 0;
    /** Simulated milliseconds by which delays are shortened. Grows during a pause, and falls afterwards. */
    private caughtUp = 0;

    constructor(
        private readonly frame: FrameTime,
        private readonly pause: PauseSingle,
    ) {}

    /** Adds a new simulated position of a character. */
    move(eid: number, character: Shown, [x, , z]: number[]): void {
        this.trackFrame();
        const walker = this.walkerOf(eid, character);
        const { trail } = walker;
        walker.facing = undefined;
        if (trail.distance(x, z) > LEAP * Math.max(1, this.pause.speedRate / 8)) {
            trail.leap(this.frameTo, x, z);
            return;
        }
        trail.stay(this.frameFrom);
        trail.add(this.frameTo, x, z);
    }

    /** Turns a character to a direction on the ground once it stands. */
    turn(eid: number, character: Shown, x: number, z: number): void {
        if (x !== 0 || z !== 0) this.walkerOf(eid, character).facing = Math.atan2(x, z);
    }

    /** Calls `start` as soon as the character is displayed where the simulation has it. */
    act(eid: number, character: Shown, start?: () => void): void {
        this.walkerOf(eid, character).task = start;
    }

    forget(eid: number): void {
        this.walkers.delete(eid);
        this.restingStates.delete(eid);
    }

    private walkerOf(eid: number, { uname, node, model }: Shown): Walker {
        let walker = this.walkers.get(eid);
        if (!walker) {
            const { x, z } = node.position;
            const rest = this.restingStates.get(eid) ?? {
                heading: 0,
                laneShare: 0,
                laneSpace: STANDING,
                pathPoint: { x, z },
            };
            const trail = new Trail(this.frameFrom, rest.pathPoint.x, rest.pathPoint.z);
            walker = { uname, node, model, trail, speed: 0, ...rest, pathPoint: { ...rest.pathPoint } };
            this.walkers.set(eid, walker);
        }
        walker.model = model;
        return walker;
    }

    private trackFrame(): void {
        const { curTime } = this.frame;
        if (curTime === this.frameTo) return;
        this.frameFrom = this.frameTo;
        this.frameTo = curTime;
    }

    /** Updates all displayed positions. Called once per frame. */
    show(): void {
        const time = now();
        const passed = Math.min(MAX_FRAME_MS, time - this.last);
        this.last = time;
        if (this.walkers.size === 0) return;
        this.trackFrame();
        this.advanceTime(passed);
        const displayedMs = passed * this.pause.speedRate;
        this.catchUp(displayedMs);
        for (const [eid, walker] of this.walkers)
            this.updateWalker(eid, walker, this.pause.isPause ? 0 : displayedMs, displayedMs);
    }

    /** Removes the delays during a pause, so that people reach their simulated positions: a guide may point there. */
    private catchUp(displayedMs: number): void {
        const change = this.pause.isPause ? displayedMs : -displayedMs / 2;
        this.caughtUp = Math.max(0, Math.min(DELAYS[1], this.caughtUp + change));
    }

    /** Advances the displayed time evenly, and keeps it close to the simulated time. */
    private advanceTime(passed: number): void {
        const { frameFrom, frameTo, pause } = this;
        if (!pause.isPause) this.time += passed * pause.speedRate;
        const behind = (frameFrom + frameTo) / 2 - this.time;
        this.time +=
            Math.abs(behind) > MAX_LAG_MS * pause.speedRate ? behind : behind * approach(passed, CORRECTION_MS);
        this.time = Math.min(this.time, frameTo);
    }

    private updateWalker(eid: number, walker: Walker, simulatedMs: number, displayedMs: number): void {
        const { pathPoint, trail, model, node } = walker;
        const [oldX, oldZ] = [pathPoint.x, pathPoint.z];
        const delay = Math.max(0, delayOf(eid) * walker.laneShare - this.caughtUp);
        const isOnWay = trail.find(this.time - delay, pathPoint);
        const [dx, dz] = [pathPoint.x - oldX, pathPoint.z - oldZ];
        const isMoving = Math.abs(dx) + Math.abs(dz) > 0.0001;
        if (!isOnWay && walker.task) {
            walker.task();
            walker.task = undefined;
        }

        const course = isMoving ? Math.atan2(dx, dz) : (walker.facing ?? walker.heading);
        const turn = turnBetween(walker.heading, course);
        const isTurned = Math.abs(turn) < 0.01;
        walker.heading = isTurned ? course : walker.heading + turn * approach(simulatedMs, TURN_MS);

        // Idle people stay in their lanes; those who perform an action stand exactly at their simulated position.
        const wanted = isOnWay || !model?.animation || model.animation.name === WAITING ? 1 : 0;
        const [laneX, laneZ] = [laneOf(eid, 0.618), laneOf(eid, 0.4142)];
        const room = isOnWay ? this.roomFor(walker, laneX, laneZ) : STANDING;
        walker.laneSpace +=
            (room - walker.laneSpace) * approach(simulatedMs, LANE_SPACE_MS[room < walker.laneSpace ? 0 : 1]);
        const isInPlace = Math.abs(wanted - walker.laneShare) < 0.02 && Math.abs(room - walker.laneSpace) < 0.02;
        walker.laneShare += (wanted - walker.laneShare) * approach(simulatedMs, LANE_SHARE_MS);
        const aside = walker.laneSpace * walker.laneShare;
        const x = pathPoint.x + laneX * aside;
        const z = pathPoint.z + laneZ * aside;
        node.position.x = x;
        node.position.z = z;

        const root = model?.isLoaded ? model.rootImpl : undefined;
        if (root) {
            this.updateModel(walker, root, x, z);
            if (displayedMs > 0) this.updatePace(walker, (Math.hypot(dx, dz) / displayedMs) * 1000, displayedMs);
        }
        this.onWalk?.(walker.uname, x, z);
        if (isOnWay || isMoving || !isInPlace || !isTurned || !root) return;
        this.restingStates.set(eid, {
            heading: walker.heading,
            laneShare: walker.laneShare,
            laneSpace: walker.laneSpace,
            pathPoint,
        });
        this.walkers.delete(eid);
    }

    /** Returns the share of its lane that a character can keep, here and a little further on. */
    private roomFor({ pathPoint, trail, heading }: Walker, laneX: number, laneZ: number): number {
        if (isIndoors(pathPoint.x, pathPoint.z)) return NARROW;
        const [aheadX, aheadZ] = [
            pathPoint.x + Math.sin(heading) * LOOK_AHEAD,
            pathPoint.z + Math.cos(heading) * LOOK_AHEAD,
        ];
        let room = Math.min(1, (trail.distance(pathPoint.x, pathPoint.z) - ARRIVAL[0]) / (ARRIVAL[1] - ARRIVAL[0]));
        while (
            room > NARROW &&
            !(
                isFree(pathPoint.x + laneX * room, pathPoint.z + laneZ * room) &&
                isFree(aheadX + laneX * room, aheadZ + laneZ * room)
            )
        ) {
            room -= 0.25;
        }
        return Math.max(room, NARROW);
    }

    private updateModel({ heading }: Walker, root: TransformNode, x: number, z: number): void {
        root.rotationQuaternion?.set(0, Math.sin(heading / 2), 0, Math.cos(heading / 2));
        const rig = root.getChildren()[0];
        if (rig instanceof PersonRig) rig.indoors = isIndoors(x, z);
    }

    /** Adapts the speed of the walking animation to that of the character. */
    private updatePace(walker: Walker, speed: number, displayedMs: number): void {
        walker.speed += (speed - walker.speed) * approach(displayedMs, PACE_MS);
        const { animation } = walker.model!;
        if (!animation || !WALKING.test(animation.name)) return;
        const steps = Math.min(FASTEST_STEPS, (walker.speed / USUAL_SPEED) * this.pause.speedRate);
        if (Math.abs(animation.speedRatio - steps) > 0.08) animation.speedRatio = steps;
    }
}
