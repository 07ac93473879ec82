import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { index, table } from 'app_b/ecs/utils/cfg_tool';
import { DecPropTypeCfg } from 'app_c/cfg/decPropType/DecPropType.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { lotteryGeneralRewardCfg, lotteryRewardCfg } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { TaskCfg } from 'app_c/cfg/task/task.struct';

const recruits = () => index(RecruitCfg, 'npcType', '_recruitCfg_npcType');

/** Builds the indexes before the school's world starts, so that no frame has to. */
export async function initCfg() {
    getDecPropTypeCfg();
    recruits();
}

export const getAllFacilitiesCfg = () => table(FacilitiesCfg);
export const getAreaFacilitiesListCfg = (room: string) =>
    [...getAllFacilitiesCfg().values()].filter((row) => row.room === room);
export const getDecPropTypeCfg = () => index(DecPropTypeCfg, 'prop', '_decPropTypeCfg_prop');
export const getTaskCfg = (id: number) => table(TaskCfg).get(id);
export const getRecruitCfg = (npcType: number) => recruits()?.get(npcType);
export const getCardLevelCfg = () => table(CardLevelCfg);
export const getCardCfg = (id: number) => table(CardCfg).get(id);
export const getLotteryGeneralRewardConfigCfg = () => table(lotteryGeneralRewardCfg);
export const getLotteryRewardConfigCfg = () => table(lotteryRewardCfg);
export const getBuffCfg = () => table(BuffCfg);
