import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { FrameTime } from 'zu_common/scene/single/global';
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
    /** Set it when a listener must hear of every single step, also of those that no picture shows. */
    everyStep = false;
    /** The next frame in which somebody hears of an entity's steps. Set by who knows the listeners; else all are heard. */
    quietUntil: ((id: number, move: MoveC, frame: FrameTime) => number) | undefined;

    private readonly pass: Pass = { now: 0, before: 0, reached: 0 };
    private marked = 0;

    constructor(
        readonly modifySpeed = true,
        readonly modifyDirection = true,
    ) {}

    @listenModify([Entity, MoveC])
    move({ id, field }: ModifyEvent) {
        const walk = this.dirty.get(id);
        if (!walk) this.dirty.set(id, new Walk(id, ++this.marked, this.pass));
        else if (field === '') walk.rouse();
    }

    @listenModify([Entity, PositionC])
    replaced({ id, field }: ModifyEvent) {
        if (field === '') this.dirty.get(id)?.rouse();
    }

    @listenDestroy([Entity, MoveC])
    halted({ id }: DestroyEvent) {
        this.dirty.get(id)?.rouse();
    }

    @write(FrameTime, [Entity, MoveC], [Entity, PositionC], [Entity, SpeedC], [Entity, DirectionC])
    run(_world: World, stores: MoveStores) {
        if (this.dirty.size === 0) return;
        const [{ data: frame }] = stores;
        const { pass } = this;
        const everybody = frame.seen || this.everyStep;
        pass.before = pass.now;
        pass.now = frame.curTime;
        for (const walk of this.dirty.values()) {
            if (walk.wake > frame.count && !everybody) continue;
            pass.reached = walk.order;
            this.step(walk, stores);
        }
        pass.reached = this.marked;
    }

    private step(walk: Walk, [{ data: frame }, moves, positions, speeds, directions]: MoveStores) {
        const { id } = walk;
        walk.rouse();
        const move = moves.get(id);
        const position = positions.get(id);
        if (!move || !position) {
            this.dirty.delete(id);
            return;
        }
        const speed = speeds.get(id);
        let changed = true;
        if (move.startTime > 0) {
            changed = move.run(this.pass.now, position.kept);
            positions.modifyEvent(id, 'value');
            if (move.startTime === 0) this.finish(id, move, speed);
        } else if (move.arr.length > 0) {
            move.start(this.pass.now, [...position.kept]);
            if (speed && !speed.moving) speed.moving = true;
        } else {
            this.finish(id, move, speed);
        }
        if (changed) this.tellCourse(id, move, speed, directions);

        if (frame.seen || this.everyStep || !this.quietUntil) return;
        // Listeners may have ended the walk or put another component in place.
        if (move.startTime > 0 && moves.get(id) === move && positions.get(id) === position) {
            walk.rest(move, position, this.quietUntil(id, move, frame));
        }
    }

    private finish(id: number, move: MoveC, speed: SpeedC | undefined) {
        this.dirty.delete(id);
        if (speed) speed.moving = false;
        // Who heard of the arrival may have sent the entity on at once.
        if (move.arr.length > 0) this.move({ id, field: 'value' });
    }

    private tellCourse(id: number, move: MoveC, speed: SpeedC | undefined, directions: Multi<DirectionC>) {
        if (this.modifySpeed && speed) speed.value = move.getSpeed2();
        const direction = this.modifyDirection && directions.get(id);
        if (!direction) return;
        direction.value.length = move.cur.end.length;
        move.getDirection(direction.value);
        directions.modifyEvent(id, 'value');
    }
}
