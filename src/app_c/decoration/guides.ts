import { save_con } from 'app_a/cmd/data_con';
import { popTip } from 'app_a/util/open';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { logGift } from 'app_b/scene/system/school_purse_sys';
import { isUnderWay } from 'app_b/utils/guide_tool';

// State of the guides for new players, and the coins that they add.

export const guide = () => save_con.world.single(NewBieStepStorC);
export const isLedToExam = () => isUnderWay(guide().middleEaxmStep);
export const isLedToLibrary = () => isUnderWay(guide().libraryStep);
/** Whether the player may only do what the first guide or the exam guide says. Other guides don't count. */
export const isGuided = () => guide().isNewbie || isLedToExam();

/** Adds coins without a command. Logs the new balance, so that a replay has the coins too. */
export function giveCoins(count: number) {
    const { world } = save_con;
    world.single(CurrencyStoreC).changeMoney(count);
    logGift(world);
}

/** Adds the coins that the player lacks for something that a guide asks for. Returns whether any were missing. */
export function addMissingMoney(price: number): boolean {
    const missing = Math.ceil(price - save_con.world.single(CurrencyStoreC).hasCurrency());
    if (missing <= 0) return false;
    giveCoins(missing);
    popTip('app_a-widget-tips-tips', { text: `国家补贴 +${missing}` });
    return true;
}
