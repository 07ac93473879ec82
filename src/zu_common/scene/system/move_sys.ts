import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { FrameTime } from 'zu_common/scene/single/global';
import { reportFault } from 'zu_common/scene/util/fault';
import { type Pass, Walk } from 'zu_common/scene/util/walk';
import {
    type DestroyEvent,
    Entity,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    type Multi,
    type Single,
    type World,
    write,
} from 'zu_utils/util/ecs';

type MoveStores = [Single<FrameTime>, Multi<MoveC>, Multi<PositionC>, Multi<SpeedC>, Multi<DirectionC>];

/** Moves entities along the legs of their paths, in the order in which the entities started. */
export class MoveSys {
    /** Active movements by entity id. */
    dirty = new Map<number, Walk>();
    /** The movements of `dirty`, in the order in which they started. Finished ones are removed at the end of `run`. */
    private readonly walks: Walk[] = [];
    /** Whether listeners are notified of every step, also in frames that aren't rendered. */
    everyStep = false;
    /**
     * Returns the next frame in which a listener needs the entity's position. Until then, `run` skips the entity in
     * frames that aren't rendered. With `eachLeg`, listeners also need the start of each leg, where speed and direction
     * change. Set by `SceneSys`; no step is skipped without this function.
     */
    nextObservedFrame: ((id: number, move: MoveC, frame: FrameTime, eachLeg: boolean) => number) | undefined;

    private readonly pass: Pass = { now: 0, before: 0, reached: 0 };
    private lastOrder = 0;

    constructor(
        readonly modifySpeed = true,
        readonly modifyDirection = true,
    ) {}

    @listenModify([Entity, MoveC])
    move({ id, field }: ModifyEvent) {
        const walk = this.dirty.get(id);
        if (!walk) this.mark(id);
        else if (field === '') walk.leave();
    }

    @listenModify([Entity, PositionC])
    replaced({ id, field }: ModifyEvent) {
        if (field === '') this.dirty.get(id)?.leave();
    }

    @listenDestroy([Entity, MoveC])
    moveDestroyed({ id }: DestroyEvent) {
        this.dirty.get(id)?.leave();
    }

    @listenDestroy([Entity, PositionC])
    positionDestroyed({ id }: DestroyEvent) {
        this.dirty.get(id)?.leave();
    }

    @write(FrameTime, [Entity, MoveC], [Entity, PositionC], [Entity, SpeedC], [Entity, DirectionC])
    run(_world: World, stores: MoveStores) {
        if (this.dirty.size === 0) return;
        const [{ data: frame }] = stores;
        const { pass } = this;
        const stepsAll = frame.isRendered || this.everyStep;
        pass.before = pass.now;
        pass.now = frame.curTime;
        pass.reached = 0;
        const { walks } = this;
        // Movements that a listener starts during this loop are appended, and take their first step in the same frame.
        for (let i = 0; i < walks.length; i++) {
            const walk = walks[i];
            if (walk.nextFrame > frame.count && !stepsAll) continue;
            if (walk.place) walk.wakeUp();
            pass.reached = walk.order;
            try {
                this.step(walk, stores);
                if (stepsAll) walk.nextFrame = 0;
                else this.scheduleNextStep(walk, stores);
            } catch (error) {
                // An error in a listener must not stop the other entities.
                reportFault(`walk of entity ${walk.id}`, error);
            }
        }
        pass.reached = this.lastOrder;
        if (this.dirty.size < walks.length) this.sweep();
    }

    /**
     * Copies the running movements, which then continue in both worlds. The copy has no `nextObservedFrame`, so it
     * skips no steps.
     */
    clone() {
        const copy = new MoveSys(this.modifySpeed, this.modifyDirection);
        copy.everyStep = this.everyStep;
        Object.assign(copy.pass, this.pass);
        for (const { id, turned } of this.dirty.values()) copy.mark(id).turned = turned;
        return copy;
    }

    private mark(id: number): Walk {
        const walk = new Walk(id, ++this.lastOrder, this.pass);
        this.dirty.set(id, walk);
        this.walks.push(walk);
        return walk;
    }

    private sweep() {
        let kept = 0;
        for (const walk of this.walks) if (this.dirty.get(walk.id) === walk) this.walks[kept++] = walk;
        this.walks.length = kept;
    }

    private step(walk: Walk, [, moves, positions, speeds, directions]: MoveStores) {
        const { id } = walk;
        if (!walk.move) {
            const direction = this.modifyDirection ? directions.get(id) : undefined;
            walk.join(moves.get(id), positions.get(id), direction);
        }
        const { move, position } = walk;
        if (!move || !position) {
            this.dirty.delete(id);
            return;
        }
        walk.markComputed();
        let changed = true;
        if (move.startTime > 0) {
            changed = move.run(this.pass.now, position.stored) || walk.turned;
            walk.turned = false;
            positions.modifyEvent(id, 'value');
            if (move.startTime === 0) this.finish(walk, move, speeds);
        } else if (move.legs.length > 0) {
            move.start(this.pass.now, [...position.stored]);
            const speed = speeds.get(id);
            if (speed && !speed.moving) speed.moving = true;
        } else {
            this.finish(walk, move, speeds);
        }
        if (changed) this.updateSpeedAndDirection(id, move, speeds, directions);
    }

    /** Lets `run` skip the steps that no listener needs. */
    private scheduleNextStep(walk: Walk, [{ data: frame }, , , , directions]: MoveStores) {
        // The movement may have ended, or a listener may have replaced a component.
        if (!this.nextObservedFrame || !walk.move || walk.move.startTime === 0) return;
        const eachLeg = this.modifySpeed || (this.modifyDirection && directions.modifyListners.length > 0);
        walk.nextFrame = this.nextObservedFrame(walk.id, walk.move, frame, eachLeg);
    }

    private finish(walk: Walk, move: MoveC, speeds: Multi<SpeedC>) {
        const { id } = walk;
        walk.leave();
        this.dirty.delete(id);
        const speed = speeds.get(id);
        if (speed) speed.moving = false;
        // A listener of the arrival may have added new legs.
        if (move.legs.length > 0 && !this.dirty.has(id)) this.mark(id);
    }

    private updateSpeedAndDirection(id: number, move: MoveC, speeds: Multi<SpeedC>, directions: Multi<DirectionC>) {
        const speed = this.modifySpeed && speeds.get(id);
        if (speed) speed.value = move.getSpeed2();
        const direction = this.modifyDirection && directions.get(id);
        if (!direction) return;
        direction.follow(move);
        directions.modifyEvent(id, 'value');
    }
}
