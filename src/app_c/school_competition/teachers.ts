import { NpcType } from 'app_b/constant/npc_con';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { staffOfType } from 'app_c/recruit/staff';
import { Entity, type World } from 'zu_utils/util/ecs';

/** A teacher as the competition sees one. */
export interface TeacherCard {
    /** The character, or a number of its own for somebody of another school. */
    id: number;
    name: string;
    image: string;
    /** Stars. */
    level: number;
    /** "Chinese", "Math", or empty for who teaches no class. */
    subject: string;
    isMaster: boolean;
    /** The digit of the classroom. */
    classIdx?: string;
    skillInfo: string;
    state?: string;
}

/** All teachers of the school, in the order in which they came. They compete as they were when they were hired. */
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
