import { MatchingManage } from 'app_b/scene/manage/preformed_rule_manage';
import type { World } from 'zu_utils/util/ecs';
import { LoadScene } from './cmd_record';
import { SceneMap } from './world_init';

/**
 * Brings the school to where the player left it, ready to live. The tables and the grid have to be there.
 *
 * @param show puts into the world what shows the school, before anything stands in it. Without it the school lives
 * without a screen
 */
export async function startSchool(show?: (world: World) => unknown): Promise<World> {
    const world = await SceneMap.start();
    MatchingManage.init();
    await show?.(world);
    LoadScene.firstLoad(world);
    await LoadScene.nextCmdRecord(world, show !== undefined);
    return world;
}
