import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { MoveSys } from 'zu_common/scene/system/move_sys';
import { Entity, type World } from 'zu_utils/util/ecs';
import { appendSystems } from './init_util';

/**
 * Adds movement to a world. `modifySpeed` and `modifyDirection`: whether speed and direction are set from the current
 * leg.
 */
export function initPosition(world: World, modifySpeed = true, modifyDirection = true, dispatcherName = '') {
    world.registerComponent(Entity, PositionC, 'position');
    world.registerComponent(Entity, MoveC, 'move');
    world.registerComponent(Entity, SpeedC, 'speed');
    world.registerComponent(Entity, DirectionC, 'direction');
    world.registerSystem('MoveSys', new MoveSys(modifySpeed, modifyDirection));
    appendSystems(world, dispatcherName, 'MoveSys');
}
