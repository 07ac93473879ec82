import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { floatOperation } from 'app_a/util/tool';
import { REWARD_MAX, REWARD_MIN } from 'app_b/cfg/basics/basics.struct';
import { SendMoneyState } from 'app_b/ecs/component/school_show_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { setNextShowTime } from 'app_b/scene/system/advertisement_npc_sys';
import { getHourlyIncome } from 'app_b/widget/economy/economy_tool';
import { ZUSYS } from 'zu_sys/index';
import { reach } from 'zu_utils/util/reach';

const MODULE = 'app_b/scene/manage/dialog_box_manage';
const FIRST_GIFT = 300;

/** Amount that the sponsor offers on this visit; 0 until the player opens the offer. */
export let rewardNum = 0;
export const getRewardNum = () => rewardNum;

const visit = () => save_con.world.single(SendMoneyState);

function workOutGift(): number {
    const economy = save_con.world.single(EconomyC);
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('获取当前收益', economy);
    if (save_con.world.single(NewBieStepStorC).isNewbie) {
        reach('app_c/newbie/client/dialogues_sys/dialogues_util')?.clickedEscapeStu();
        return FIRST_GIFT;
    }
    const hours = Math.floor(REWARD_MIN + Math.random() * (REWARD_MAX - REWARD_MIN));
    return floatOperation(getHourlyIncome(economy), hours, 'mul');
}

/** Opens and ends the sponsor's offer of money. */
export const DialogBoxManage = {
    openDialogbox(): void {
        if (!visit().state) return;
        rewardNum ||= workOutGift();
        popNew('app_c-dialog_box-dialog_box', { reward: rewardNum, type: 'npc' });
    },

    /** Ends the offer, and schedules the sponsor's next visit. */
    updateNextAdNpcTime(): void {
        rewardNum = 0;
        visit().state = false;
        setNextShowTime();
    },
};
