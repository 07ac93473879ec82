import { save_con } from 'app_a/cmd/data_con';
import { registerPersistedStores } from 'app_b/ecs/component/persisted';
import { FirstInitSceneNodeLibCmdC } from 'app_b/ecs/component/school_fun_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { MatchingManage } from 'app_b/scene/manage/preformed_rule_manage';
import { SchoolAddSys } from 'app_b/scene/system/school_add_sys';
import { LineUpSys } from 'app_b/scene/system/school_lineup_sys';
import { SchoolLoadSys } from 'app_b/scene/system/school_load_sys';
import { SchoolLineUpSys } from 'app_b/scene/system/school_scene_sys';
import { ByUsedSys } from 'app_b/scene/system/school_used_sys';
import { characterComponents, functionalSingles, stateSingles } from 'app_b/scene/world_content';
import { makeGridDescription } from 'content/grid/data';
import { prepareSchool } from 'content/school/prepared';
import { loadTables } from 'content/tables/files';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { FrameTime } from 'zu_common/scene/single/global';
import { initPosition } from 'zu_common/scene/util/common_util';
import { appendSystems, calcRun, init } from 'zu_common/scene/util/init_util';
import { Entity } from 'zu_utils/util/ecs';

/** Opens a school with its queues and facilities, but without characters. */
export function openEmptySchool({ prepared = true, seed = 1 } = {}) {
    loadTables();
    MatchingManage.init();
    if (!HexUtil.getMGrid()) HexUtil.createGridFormatByJson(makeGridDescription());
    const world = init();
    save_con.world = world;
    initPosition(world, false, true);
    SceneUtil.init(world);
    for (const [key, Kind] of Object.entries(characterComponents)) world.registerComponent(Entity, Kind, key);
    registerPersistedStores(world);
    if (prepared) prepareSchool(world);
    for (const [key, Kind] of Object.entries({ ...functionalSingles, ...stateSingles })) {
        world.registerSingle(new Kind(), key);
    }
    const frame = world.single(FrameTime);
    world.single(RandomC).seed(seed, frame);
    world.registerSystem('schoolLineUpSys', new SchoolLineUpSys());
    world.registerSystem('schoolLoadSys', new SchoolLoadSys());
    world.registerSystem('schoolAddSys', new SchoolAddSys());
    world.registerSystem('lineupSys', new LineUpSys());
    world.registerSystem('byUsedSys', new ByUsedSys());
    appendSystems(world, '', 'byUsedSys');
    world.single(FirstInitSceneNodeLibCmdC).load();
    return {
        world,
        frame,
        grid: HexUtil.getMGrid()!,
        run(frames: number) {
            frame.maxCount = frame.count + frames;
            calcRun(world);
        },
    };
}
