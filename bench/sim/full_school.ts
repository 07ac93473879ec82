import { NpcType } from 'app_b/constant/npc_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { precomputePaths } from 'app_b/scene/start_school';
import { areaLockSuccess } from 'app_b/utils/school_scene_tool';
import { openSchool } from 'content/school/open';
import { NodeLib } from 'zu_common/scene/component/scene_c';
import { PreferbEntytyDestroyCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { Entity } from 'zu_utils/util/ecs';

const PLACES = 48;
const BESIDE_THE_BUS = [10, 0, 32];

/** Opens the prepared school with a sixth classroom and a student for each desk. */
export async function openFullSchool(seed: number) {
    const school = await openSchool({ seed });
    const { world } = school;
    const decoration = world.single(DecorationStoreC);
    const loading = world.single(SceneDataUpdateLoadCmdC);
    const room = 'school01$cla06';
    const stores = [decoration, world.single(PreferbEntytyDestroyCmdC), loading, world.single(EconomyC)];
    areaLockSuccess(room, stores as Parameters<typeof areaLockSuccess>[1], [world.single(NodeLib)]);
    for (let i = 1; i <= 8; i++) {
        const desk = `${room}$cla04_desk0${i}`;
        decoration.facilitiesLockSuccess(desk, 'cladesk', 1);
        loading.updataPre(desk, 'cladesk');
    }
    const types = [...world.fetchData(Entity, NpcTypeC).iter().values()];
    const creation = world.single(NpcCreateCmdC);
    for (let idx = types.filter(({ ftype }) => ftype === NpcType.stu).length + 1; idx <= PLACES; idx++) {
        creation.createNpc('go_school', NpcType.stu, BESIDE_THE_BUS, `school01$p_mod_student07${idx}`, true);
    }
    precomputePaths(world);
    return school;
}
