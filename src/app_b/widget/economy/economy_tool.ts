import { floatOperation } from 'app_a/util/tool';
import {
    BASE_consumer,
    BASE_extra,
    BASE_finish,
    BASE_stuSubsidy,
    BASE_tuiuion,
    isRegularFlag,
} from 'app_b/cfg/basics/basics.struct';
import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getAllRoomPlanCfg } from 'app_b/ecs/utils/cfg_tool';
import type { BuffC } from 'app_b/scene/component/buff_c';
import type { EconomyC, EconomyInfo, Income, RegularIncome } from 'app_b/scene/component/school_c';
import { addAmounts, calculationAllEconomyInfo, calculationItemEconomyInfo } from 'app_b/utils/school_decoration_tool';

/** Keys of the cards that pay every hour. */
const INCOME_CARDS = [7, 8];

const add = (a: number, b: number) => floatOperation(a, b, 'add');

const noIncome = (): Income => ({
    regular: { schSubsidy: 0, stuSubsidy: 0 },
    random: { consumer: 0, extra: 0, finish: 0, tuition: 0 },
});

const basicEconomy = (): EconomyInfo => ({
    income: {
        regular: { schSubsidy: 0, stuSubsidy: BASE_stuSubsidy },
        random: { consumer: BASE_consumer, extra: BASE_extra, finish: BASE_finish, tuition: BASE_tuiuion },
    },
    spend: { random: 0, regular: 0 },
});

/** Returns the income from the facilities of each room in `RoomPlanCfg`; 0 for a room that isn't built. */
export const incomeByRoom = () =>
    calculationItemEconomyInfo(new Map([...getAllRoomPlanCfg().values()].map(({ uname }) => [uname, noIncome()])));

/** Computes all incomes and wages, which aren't saved. */
export function initSchoolEconomyInfo(economy: EconomyC, decoration: DecorationStoreC, roster: NpcStoreC) {
    economy.set(calculationAllEconomyInfo(basicEconomy(), decoration, roster), incomeByRoom());
}

/** Computes only the wages. Called after the whole staff has been created. */
export function updateSchoolEconomyInfo(economy: EconomyC, decoration: DecorationStoreC, roster: NpcStoreC) {
    calculationAllEconomyInfo(economy.getAllEconomyInfo(), decoration, roster, true);
}

/** Adds amounts to the incomes, by kind. Listeners are notified once, not for each amount. */
export function addIcome(amounts: ReadonlyMap<string, number>, economy: EconomyC) {
    if (amounts.size === 1) {
        for (const [key, amount] of amounts) economy.economyInfoUpdata(amount, isRegularFlag(key), key);
        return;
    }
    const { income } = economy.getAllEconomyInfo();
    addAmounts(income, amounts);
    economy.economyInfoReplace(income);
}

export const getIncome = (economy: EconomyC): RegularIncome => economy.getAllEconomyInfo().income.regular;

export function getHourlyIncome(economy: EconomyC): number {
    const { schSubsidy, stuSubsidy } = getIncome(economy);
    return add(schSubsidy, stuSubsidy);
}

export const getHourlySpend = (economy: EconomyC): number => economy.getAllEconomyInfo().spend.regular;

export const getTotalIncome = (economy: EconomyC): number =>
    floatOperation(getHourlyIncome(economy), getHourlySpend(economy), 'sub');

export const getAllHourlyIncome = (economy: EconomyC, buffs: BuffC): number =>
    INCOME_CARDS.reduce((sum, card) => add(sum, buffs.get(card)?.[0]?.money ?? 0), getHourlyIncome(economy));

/** Returns the incomes per event, such as a meal, by the names that players see. */
export function getRandomIncome(economy: EconomyC): Map<string, number> {
    const { tuition, finish, consumer, extra } = economy.getAllEconomyInfo().income.random;
    return new Map([
        ['学费', tuition],
        ['毕业补贴', finish],
        ['食堂消费', consumer],
        ['超市购物', extra],
    ]);
}

/** Books the income and the wages of one hour. */
export function guideHourlyRevenue([currency, economy]: [CurrencyStoreC, EconomyC]) {
    currency.changeMoney(getHourlyIncome(economy));
    currency.changeMoney(getHourlySpend(economy), false);
}
