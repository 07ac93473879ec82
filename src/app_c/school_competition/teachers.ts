import { NpcType } from 'app_b/constant/npc_con';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { staffOfType } from 'app_c/recruit/staff';
import { Entity, type World } from 'zu_utils/util/ecs';

/** A teacher as the competition shows them. */
export interface TeacherCard {
    /** Entity id of the character. For a teacher of another school, the position in the team, from 1. */
    id: number;
    name: string;
    image: string;
    /** Level. The card shows as many stars, at most five. */
    level: number;
    /** "Chinese", "Math", or empty for a teacher without a class. */
    subject: string;
    isMaster: boolean;
    /** Number of the classroom. */
    classIdx?: string;
    skillInfo: string;
    state?: string;
}

/** Returns the school's teachers in the order in which they came. `level` is the star level of the table row. */
export function teachersOf(world: World): TeacherCard[] {
    const records = world.fetchData(Entity, NpcFreeDataC);
    const rows = getSubjectCfg(NpcType.tea);
    return staffOfType(world, NpcType.tea).map(({ id, name, image, subject = '', isMaster, classIdx, skillInfo }) => {
        const row = rows.get(Number.parseInt(records.get(id)?.getFreeData('cfgId') ?? '', 10));
        return {
            id,
            name,
            image,
            level: row?.starLevel ?? 1,
            subject,
            isMaster: !!isMaster,
            classIdx: subject && classIdx,
            skillInfo,
        };
    });
}
