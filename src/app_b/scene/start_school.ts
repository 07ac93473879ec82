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
    /** Puts into the world what shows the school, before anything stands in it. Without it there is no screen. */
    show?: (world: World) => unknown;
    /** Makes the school of a player who has none. */
    begin?: (world: World) => void;
}

/** The school of a player who has none. It has to be the same until there is a snapshot. */
const firstSchool = () => (ZUSYS.Env.get('new_school') ? beginNewSchool : prepareSchool);

/** Brings the school to where the player left it, ready to live. The tables and the grid have to be there. */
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
 * To all lines, areas and whatever stands in the school, so that nobody waits when a bell sends everybody off. `defer`
 * can leave each piece of the work for later.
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
