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

/** Leads the entities along their legs, in the order in which they set out. */
export class MoveSys {
    /** Whose movement needs attention. */
    dirty = new Map<number, Walk>();
    /** The same in the order of marking, with those that are over until the pass ends. */
    private readonly walks: Walk[] = [];
    /** Set it when a listener must hear of every single step, also of those that no picture shows. */
    everyStep = false;
    /**
     * The next frame in which somebody hears of an entity's steps, or of its legs if these matter. Set by who knows the
     * listeners; else all are heard.
     */
    quietUntil: ((id: number, move: MoveC, frame: FrameTime, eachLeg: boolean) => number) | undefined;

    private readonly pass: Pass = { now: 0, before: 0, reached: 0 };
    private marked = 0;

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
        const everybody = frame.seen || this.everyStep;
        pass.before = pass.now;
        pass.now = frame.curTime;
        pass.reached = 0;
        const { walks } = this;
        // Whoever is marked meanwhile has his turn in the same pass.
        for (let i = 0; i < walks.length; i++) {
            const walk = walks[i];
            if (walk.wake > frame.count && !everybody) continue;
            if (walk.place) walk.rouse();
            pass.reached = walk.order;
            try {
                this.step(walk, stores);
                if (everybody) walk.wake = 0;
                else this.rest(walk, stores);
            } catch (error) {
                // What a listener can't bear of one walker must not stop the others.
                reportFault(`walk of entity ${walk.id}`, error);
            }
        }
        pass.reached = this.marked;
        if (this.dirty.size < walks.length) this.sweep();
    }

    /** Whoever is under way goes on in both worlds. The clone tells of every step: it knows nobody who listens. */
    clone() {
        const copy = new MoveSys(this.modifySpeed, this.modifyDirection);
        copy.everyStep = this.everyStep;
        Object.assign(copy.pass, this.pass);
        for (const { id, turned } of this.dirty.values()) copy.mark(id).turned = turned;
        return copy;
    }

    private mark(id: number): Walk {
        const walk = new Walk(id, ++this.marked, this.pass);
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
        walk.arrive();
        let changed = true;
        if (move.startTime > 0) {
            changed = move.run(this.pass.now, position.kept) || walk.turned;
            walk.turned = false;
            positions.modifyEvent(id, 'value');
            if (move.startTime === 0) this.finish(walk, move, speeds);
        } else if (move.legs.length > 0) {
            move.start(this.pass.now, [...position.kept]);
            const speed = speeds.get(id);
            if (speed && !speed.moving) speed.moving = true;
        } else {
            this.finish(walk, move, speeds);
        }
        if (changed) this.tellCourse(id, move, speeds, directions);
    }

    /** Nobody need hear of the steps until the walk comes to another place. */
    private rest(walk: Walk, [{ data: frame }, , , , directions]: MoveStores) {
        // A listener may have ended the walk, or put another component in place.
        if (!this.quietUntil || !walk.move || walk.move.startTime === 0) return;
        const eachLeg = this.modifySpeed || (this.modifyDirection && directions.modifyListners.length > 0);
        walk.wake = this.quietUntil(walk.id, walk.move, frame, eachLeg);
    }

    private finish(walk: Walk, move: MoveC, speeds: Multi<SpeedC>) {
        const { id } = walk;
        walk.leave();
        this.dirty.delete(id);
        const speed = speeds.get(id);
        if (speed) speed.moving = false;
        // Who heard of the arrival may have sent the entity on at once.
        if (move.legs.length > 0 && !this.dirty.has(id)) this.mark(id);
    }

    private tellCourse(id: number, move: MoveC, speeds: Multi<SpeedC>, directions: Multi<DirectionC>) {
        const speed = this.modifySpeed && speeds.get(id);
        if (speed) speed.value = move.getSpeed2();
        const direction = this.modifyDirection && directions.get(id);
        if (!direction) return;
        direction.follow(move);
        directions.modifyEvent(id, 'value');
    }
}
