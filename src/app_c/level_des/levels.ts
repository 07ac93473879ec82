import { save_con } from 'app_a/cmd/data_con';
import { getMap } from 'app_a/util/cfg_map';
import { school_levelCfg } from 'app_b/cfg/school_level/level.struct';
import { SchoolLevelC } from 'app_b/ecs/component/school_store_c';

export const getLevels = () => getMap(school_levelCfg);

/** Returns the school's level, and its name at that level. */
export function readLevel() {
    const level = save_con.world.single(SchoolLevelC).get();
    return { level, name: getLevels()?.get(level)?.nickname ?? '' };
}
