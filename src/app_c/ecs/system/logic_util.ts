import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import { index, table } from 'app_b/ecs/utils/cfg_tool';
import { DecPropTypeCfg } from 'app_c/cfg/decPropType/DecPropType.struct';
import { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { lotteryGeneralRewardCfg, lotteryRewardCfg } from 'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.struct';
import { TaskCfg } from 'app_c/cfg/task/task.struct';

const recruits = () => index(RecruitCfg, 'npcType', '_recruitCfg_npcType');

/** Builds indexes before the school's world starts, so that they don't delay a frame later. */
export async function initCfg() {
    getDecPropTypeCfg();
    recruits();
}

const facilities = () => table(FacilitiesCfg);

/** Table look-ups for the rules of school management. */
export const LogicExtC = {
    getAllFacilitiesCfg: facilities,
    getAreaFacilitiesListCfg: (room: string) => [...facilities().values()].filter((row) => row.room === room),
    getDecPropTypeCfg: () => index(DecPropTypeCfg, 'prop', '_decPropTypeCfg_prop'),
    getTaskCfg: (id: number) => table(TaskCfg).get(id),
    getRecruitCfg: (npcType: number) => recruits()?.get(npcType),
    getCardLevelCfg: () => table(CardLevelCfg),
    getCardCfg: (id: number) => table(CardCfg).get(id),
    getLotteryGeneralRewardConfigCfg: () => table(lotteryGeneralRewardCfg),
    getLotteryRewardConfigCfg: () => table(lotteryRewardCfg),
    getBuffCfg: () => table(BuffCfg),
};

export const {
    getAllFacilitiesCfg,
    getAreaFacilitiesListCfg,
    getDecPropTypeCfg,
    getTaskCfg,
    getRecruitCfg,
    getCardLevelCfg,
    getCardCfg,
    getLotteryGeneralRewardConfigCfg,
    getLotteryRewardConfigCfg,
    getBuffCfg,
} = LogicExtC;
