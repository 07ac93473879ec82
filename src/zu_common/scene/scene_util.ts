/*
 * Registers the components, singles and system that a scene needs in its world, and works out
 * where an instance lies, in world coordinates or as an index in a hex grid. The grid lookup
 * builds on the world position, which is summed along the chain of parents. The scene metadata
 * belongs to no world: it is kept in one variable of the module.
 */
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import {
    GridC,
    ListenGrid,
    LocIndexC,
    MoveGrid,
    NodeLib,
    type PnodeInstance,
    PreferbEntytyCreateCmd,
    PreferbEntytyIndex,
    PreferbRule,
    SceneNodeTree,
    type TransformInfo,
} from 'zu_common/scene/component/scene_c';
import { MoveCmdC, PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { AddCmd } from 'zu_common/scene/single/global';
import { SceneSys } from 'zu_common/scene/system/scene_sys';
import { createPreferb } from 'zu_common/scene/util/prefab';
import { Calc } from 'zu_common/util/calc';
import { Entity, type World } from 'zu_utils/util/ecs';

/**
 * Shared by all worlds, and undefined until `loadSceneMetaDataCfg` is called. A later call
 * replaces the value.
 */
let metaData: unknown;

export const SceneUtil = {
    createPreferb,

    /** Adds a scene to a world. The grid "moveGrid" and the components of `initPosition` must exist. */
    init(world: World) {
        // The same object is registered as a single and given to `SceneNodeTree`, so both sides
        // work on one command. Two separate instances would cut that link.
        const created = new PreferbEntytyCreateCmd();
        world.registerComponent(Entity, MoveCmdC, 'moveCmd');
        world.registerComponent(Entity, GridC, 'gridName');
        world.registerComponent(Entity, LocIndexC, 'loc');
        world.registerComponent(Entity, BehaviorC, 'behavior');
        world.registerSingle(new MoveGrid(), 'moveGrid');
        world.registerSingle(new ListenGrid(), 'listenGrid');
        world.registerSingle(new Calc(), 'calc');
        world.registerSingle(new NodeLib(), 'nodeLib');
        world.registerSingle(new PreferbEntytyIndex(), 'entryIndex');
        world.registerSingle(new PreferbRule(), 'rule');
        world.registerSingle(new SpriteCmd(), 'spriteCmd');
        world.registerSingle(created, 'preferbEntytyCreateCmd');
        world.registerSingle(new PreferbEntytyDestroyCmdC(), 'preferbEntytyDestroyCmdC');
        world.registerSingle(new SceneNodeTree(created), 'nodeTree');
        world.registerSingle(new AddCmd(), 'addCmd');
        world.registerSystem('SceneSys', new SceneSys());
    },

    /** Position of an instance in the world. Ignores rotation and scaling of its parents. */
    getRealPositionByPre(instance: PnodeInstance) {
        const place = { x: 0, y: 0, z: 0 };
        // Adds up the offsets from the instance to its root: [1, 0, 2] under a parent at [10, 0,
        // 0] gives x 11, y 0, z 2. A transform without a position adds nothing, but its parents
        // still count.
        for (let at: TransformInfo | undefined = instance.transformInfo; at; at = at.parent) {
            if (!at.position) continue;
            place.x += at.position[0];
            place.y += at.position[1];
            place.z += at.position[2];
        }
        return place;
    },

    // The result is undefined if there is no grid of this name.
    getGrideLocIndexByPre(instance: PnodeInstance, gridName = HexUtil.DEFAULT_GRID_NAME): number | undefined {
        const { x, y, z } = SceneUtil.getRealPositionByPre(instance);
        return HexUtil.getMGrid(gridName)?.rayCasterTerrainIDWithWorldPos(x, y, z);
    },

    loadSceneMetaDataCfg(value: unknown) {
        metaData = value;
    },

    getSceneMetaDataCfg() {
        return metaData;
    },
};
