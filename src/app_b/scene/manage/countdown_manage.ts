import { save_con } from 'app_a/cmd/data_con';
import { formatTime } from 'app_a/util/tool';
import { AUTO_LIMIT } from 'app_b/cfg/basics/basics.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { DoubleProfitBuffC, FlyersC } from 'app_b/ecs/component/school_store_c';
import { findScreen } from 'app_b/widget/utils/open_screen';

interface Clock {
    setTime(text: string): void;
}

function show(screen: string, seconds: number) {
    findScreen<Clock>(screen)?.setTime(seconds > 0 ? formatTime(seconds) : '');
}

/** Shows remaining times on the open screens. Each flag is set while its time has to be updated every game second. */
export const CountDownManage = {
    adBuff: false,
    onCooling: false,
    flyersAutoIncreace: false,

    refreshBuffTime() {
        const buff = save_con.world.single(DoubleProfitBuffC);
        show('app_c-ad-ad', buff.lastTime);
        if (buff.lastTime > 0) return;
        CountDownManage.adBuff = false;
        CountDownManage.onCooling = true;
        if (buff.state) buff.state = false;
    },

    refreshCoolingTime() {
        const { coolingTime } = save_con.world.single(DoubleProfitBuffC);
        const dialog = findScreen<Clock & { props?: { type?: string } }>('app_c-dialog_box-dialog_box');
        if (dialog?.props?.type === 'doub') dialog.setTime(coolingTime > 0 ? formatTime(coolingTime) : '');
        if (coolingTime <= 0) CountDownManage.onCooling = false;
    },

    refreshFlyersTime() {
        const { autoIncreaceTime, totalNum } = save_con.world.single(FlyersC);
        const text = totalNum >= AUTO_LIMIT ? '' : formatTime(Math.max(autoIncreaceTime, 0));
        findScreen<Clock>('app_c-ad-flyers-flyers')?.setTime(text);
        if (autoIncreaceTime <= 0) CountDownManage.flyersAutoIncreace = false;
    },

    /** Shows the time until the list of the talent market expires. */
    refreshMarketTime() {
        const screen = 'app_c-talent_market-client-market_list-market_list';
        const market = findScreen<Clock & { props?: { npcType?: number } }>(screen);
        if (market)
            show(screen, save_con.world.single(RecruitListStoreC).time.get(market.props?.npcType ?? NpcType.tea) ?? 0);
    },
};
