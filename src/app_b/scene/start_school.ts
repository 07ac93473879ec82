import { MatchingManage } from 'app_b/scene/manage/preformed_rule_manage';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { World } from 'zu_utils/util/ecs';
import { LoadScene } from './cmd_record';
import { SceneMap } from './world_init';

interface Start {
    /** Puts into the world what shows the school, before anything stands in it. Without it there is no screen. */
    show?: (world: World) => unknown;
    /** Makes the school of a player who has none. */
    begin?: (world: World) => void;
}

/** Brings the school to where the player left it, ready to live. The tables and the grid have to be there. */
export async function startSchool({ show, begin }: Start = {}): Promise<World> {
    const world = await SceneMap.start(begin);
    MatchingManage.init();
    await show?.(world);
    LoadScene.firstLoad(world);
    await LoadScene.nextCmdRecord(world, show !== undefined);
    if (show) prepareWays();
    return world;
}

/** So that nobody waits for the ways when a bell sends everybody off. */
function prepareWays() {
    const grid = HexUtil.getMGrid();
    const goals = grid?.list.filter(({ attrKeys }) => attrKeys.length > 0) ?? [];
    grid?.preparePaths(goals.map(({ terrainID }) => terrainID));
}
