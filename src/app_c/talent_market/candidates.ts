import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { firstStars, getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { Entity, type World } from 'zu_utils/util/ecs';

/** Names of the types of staff in the market. */
const TITLES: Record<number, string> = { [NpcType.tea]: '老师', [NpcType.fin]: '会计', [NpcType.che]: '厨师' };

export const titleOf = (npcType: number) => TITLES[npcType] ?? '';

/** A person that the school can hire. */
export interface Candidate {
    id: number;
    name: string;
    image: string;
    pay: number;
    /** The price of hiring. */
    needMoney: number;
    des: string;
    /** Number of stars. */
    level: number;
    type: string;
    skill: string;
    chinese?: number;
    math?: number;
}

function candidateOf(npcType: number, id: number): Candidate | undefined {
    const row = getSubjectCfg(npcType)?.get(id);
    if (!row) return undefined;
    const { name, image, pay, needMoney, des } = row;
    const skill = getSkillCfg().get(row.skill[0])?.des ?? '没有任何技能';
    const common = { id, name, image, pay, needMoney, des, level: firstStars(row), type: titleOf(npcType), skill };
    return 'know' in row ? { ...common, chinese: row.know, math: row.admin } : common;
}

export const candidateIds = (world: World, npcType: number) => world.single(RecruitListStoreC).info.get(npcType) ?? [];

export const candidatesOf = (world: World, npcType: number): Candidate[] =>
    candidateIds(world, npcType).flatMap((id) => candidateOf(npcType, id) ?? []);

/** Returns the index of the candidate that a guide tells the player to hire. */
export const guidedChoice = (npcType: number, count: number) => Math.min(npcType === NpcType.tea ? 1 : 0, count - 1);

/** Offers the candidates of a new school, because the guides talk about them. Leaves out those already hired. */
export function offerInitialCandidates(world: World, npcType: number) {
    const lists = world.single(RecruitListStoreC);
    const people = [...world.fetchData(Entity, NpcFreeDataC).iter().values()];
    const hired = new Set(people.map((one) => Number(one.getFreeData('cfgId'))));
    const ids = new RecruitListStoreC().info.get(npcType)?.filter((id) => !hired.has(id)) ?? [];
    if (ids.length && ids.join() !== lists.info.get(npcType)?.join()) lists.setInfo(npcType, ids);
}
