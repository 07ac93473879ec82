import { save_con } from 'app_a/cmd/data_con';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity } from 'zu_utils/util/ecs';

/** Returns the wages per game hour. Staff who haven't been created yet don't count. */
export function setNpcTotalSalary(roster: ReadonlyMap<string, number>): number {
    const world = save_con.world;
    const index = world?.fetchSingle(PreferbEntytyIndex)?.data;
    const freeData = world?.fetchComponent(Entity, NpcFreeDataC);
    let sum = 0;
    for (const [uname, type] of roster) {
        const cfgId = freeData?.get(index?.getEntryByUname(uname) ?? 0)?.getFreeData('cfgId');
        if (cfgId) sum += getSubjectCfg(type)?.get(Number.parseInt(cfgId, 10))?.pay ?? 0;
    }
    return sum;
}
