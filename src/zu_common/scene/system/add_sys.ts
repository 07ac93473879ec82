/*
 * Turns each record of a written `AddCmd` into a new entity with the components that its fields
 * call for. `setup` must have fetched the stores before the first command arrives. For each
 * record, the position, direction and speed are handled first and the behaviour last, in two
 * methods that a derived system can override or extend.
 */
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { AddCmd, type EntityRecord } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, type World } from 'zu_utils/util/ecs';

/** Creates entities from records. A game derives its own system from this class to read further fields. */
export class AddSys {
    declare protected positions: Multi<PositionC>;
    declare protected directions: Multi<DirectionC>;
    declare protected speeds: Multi<SpeedC>;
    declare protected moves: Multi<MoveC>;
    declare protected behaviors: Multi<BehaviorC>;

    /** Fetches the stores. A store that the world lacks is undefined, so no record may need it. */
    setup(world: World) {
        this.positions = world.fetchComponent(Entity, PositionC) as Multi<PositionC>;
        this.directions = world.fetchComponent(Entity, DirectionC) as Multi<DirectionC>;
        this.speeds = world.fetchComponent(Entity, SpeedC) as Multi<SpeedC>;
        this.moves = world.fetchComponent(Entity, MoveC) as Multi<MoveC>;
        this.behaviors = world.fetchComponent(Entity, BehaviorC) as Multi<BehaviorC>;
    }

    @listenModify(AddCmd)
    @read(AddCmd)
    listen(_event: ModifyEvent, [{ data: command }]: [Single<AddCmd>], world: World) {
        for (const record of command.value ?? []) {
            const entity = world.createEntity(Entity);
            this.init_entity(world, entity, record);
            this.init_entity_behavior(world, entity, record);
        }
    }

    init_entity(_world: World, entity: number, { position, direction, speed }: EntityRecord) {
        // Without a position, the direction and the speed are ignored as well. The behaviour is
        // still added.
        if (!position) return;
        // The arrays are copied, so that the component doesn't share them with the record, which
        // stays in the command.
        this.positions.insert(entity, PositionC.create([...position]));
        if (direction) this.directions.insert(entity, DirectionC.create([...direction]));
        // The negated comparison also rejects NaN, which `speed < 0` would let through. A speed of
        // 0 is accepted and gets a `MoveC` too.
        if (speed === undefined || !(speed >= 0)) return;
        this.speeds.insert(entity, SpeedC.create(speed));
        this.moves.insert(entity, MoveC.create());
    }

    init_entity_behavior(_world: World, entity: number, { behavior }: EntityRecord) {
        if (!behavior) return;
        const component = BehaviorC.create();
        this.behaviors.insert(entity, component);
        // Written only after the insertion: `BehaviorSys` reacts to the modification and looks the
        // component up by its entity.
        component.value = behavior;
    }
}
