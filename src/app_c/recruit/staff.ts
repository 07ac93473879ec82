import { NpcType } from 'app_b/constant/npc_con';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { type Teacher, teacherOf } from 'app_c/appoint/client/appoint_list/teacher';
import { Entity, type World } from 'zu_utils/util/ecs';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/recruit/staff': typeof import('app_c/recruit/staff');
    }
}

/** An employee. Fields that only `Teacher` has are undefined for other staff. */
export interface Staff extends Partial<Teacher> {
    id: number;
    type: number;
    name: string;
    image: string;
    starLevel: number;
    level: number;
    /** Hourly wage. */
    pay: number;
    des: string;
    skillName: string;
    skillInfo: string;
}

function staffOf(world: World, id: number, type: number): Staff | undefined {
    const cfgId = Number.parseInt(world.fetchData(Entity, NpcFreeDataC).get(id)?.getFreeData('cfgId') ?? '', 10);
    const row = getSubjectCfg(type)?.get(cfgId);
    if (!row) return undefined;
    const { name, image, starLevel, pay, des } = row;
    if (type === NpcType.tea) return { ...teacherOf(world, id), pay, des };
    const skill = getSkillCfg().get(row.skill[0]);
    const skills = { skillName: skill?.skillName ?? '无技能', skillInfo: skill?.des ?? '' };
    return { id, type, name, image, starLevel, level: 1, pay, des, ...skills };
}

/** Returns the employees of a type, in the order in which they came. */
export const staffOfType = (world: World, type: number): Staff[] =>
    [...world.fetchData(Entity, NpcTypeC).iter()].flatMap(([id, { ftype }]) =>
        ftype === type ? (staffOf(world, id, type) ?? []) : [],
    );
