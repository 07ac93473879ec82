import { MatchingManage } from 'app_b/scene/manage/preformed_rule_manage';
import { installHooks } from 'app_b/utils/dev_test_tool';
import { prepareSchool } from 'content/school/prepared';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { ZUSYS } from 'zu_sys/index';
import type { World } from 'zu_utils/util/ecs';
import { LoadScene } from './cmd_record';
import { beginNewSchool, SceneMap } from './world_init';

interface Start {
    /**
     * Prepares the world for a screen, before the school's objects are created. Without this function, the school runs
     * without a screen.
     */
    show?: (world: World) => unknown;
    /** Creates the school of a new player. */
    begin?: (world: World) => void;
}

/**
 * Returns the function that creates a new player's school. It must create the same school at every start until there is
 * a snapshot.
 */
const firstSchool = () => (ZUSYS.Env.get('new_school') ? beginNewSchool : prepareSchool);

/** Restores the school as the player left it. The tables and the grid must be loaded. */
export async function startSchool({ show, begin = firstSchool() }: Start = {}): Promise<World> {
    const world = await SceneMap.start(begin);
    MatchingManage.init();
    await show?.(world);
    LoadScene.firstLoad(world);
    await LoadScene.nextCmdRecord(world, show !== undefined);
    installHooks();
    return world;
}

/**
 * Computes the paths to all queues, areas and objects in advance, because many characters start to walk at the same
 * time when a bell rings. `defer` can postpone each step.
 */
export function precomputePaths(world: World, defer = (work: () => void) => work()) {
    const grid = HexUtil.getMGrid();
    const marked = grid?.list.filter(({ attrKeys }) => attrKeys.length > 0).map(({ terrainID }) => terrainID) ?? [];
    const standing = [...world.single(SceneNodeTree).get().values()].map((node) =>
        SceneUtil.getGrideLocIndexByPre(node),
    );
    for (const goal of [...marked, ...standing]) {
        if (goal !== undefined) defer(() => grid?.preparePaths([goal]));
    }
}
