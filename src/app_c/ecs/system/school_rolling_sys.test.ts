import { CardCmdSingle, DoubleProfitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { AdBuffC, BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { getAllHourlyIncome, getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { type Device, openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import type { Widget } from 'zu_gui/widget/widget';
import { RollType, SchoolRollingSys } from './school_rolling_sys';

/** Opens a school and records the updates that the displays of its money and income receive. */
async function watch(save?: Device) {
    const { world, save: kept, run: pass } = await openSchool({ save });
    const sys = new SchoolRollingSys();
    world.registerSystem('schoolRollingSys', sys);
    const runner = world.getRunner('schoolRollingSys')!;
    const money: number[] = [];
    const income: number[] = [];
    const currency = world.single(CurrencyStoreC);
    const moneyDisplay = {
        rollPaint: (value: number) => void money.push(Math.floor(value)),
        setGold: () => void money.push(currency.hasCurrency()),
    };
    const incomeDisplay = {
        rollPaint: (value: number) => void income.push(value),
        incomeUpdata: () => void income.push(Number.NaN),
    };
    sys.addWiatUpdateView(RollType.Money, [moneyDisplay as unknown as Widget]);
    sys.addWiatUpdateView(RollType.Income, [incomeDisplay as unknown as Widget]);
    const run = (frames: number) => {
        for (let i = 0; i < frames; i++) runner();
    };
    return { world, save: kept, pass, currency, money, income, run, start: currency.hasCurrency() };
}

test('money counts up in 120 frames and falls at once', async () => {
    const { currency, money, run, start } = await watch();
    currency.changeMoney(120);
    run(130);
    expect(money).toHaveLength(120);
    expect([money[0], money[1], money.at(-1)]).toEqual([start + 1, start + 2, start + 120]);

    money.length = 0;
    currency.changeMoney(1200);
    run(60);
    currency.changeMoney(1200, false);
    run(60);
    expect(money.at(-1)).toBe(start + 120);
    expect(money).toHaveLength(61);
});

test('more money during a count continues from the shown amount', async () => {
    const { currency, money, run, start } = await watch();
    currency.changeMoney(120);
    run(60);
    currency.changeMoney(60);
    run(1);
    expect(money.at(-1)).toBe(start + 61);
    run(119);
    expect(money.at(-1)).toBe(start + 180);
    run(5);
    expect(money).toHaveLength(180);
});

test('shows the new balance at once while the clock is paused', async () => {
    const { world, currency, money, run, start } = await watch();
    const clock = world.single(PauseSingle);
    currency.changeMoney(120);
    run(60);
    clock.pause(1);
    expect(money.at(-1)).toBe(start + 120);
    currency.changeMoney(300);
    expect(money.at(-1)).toBe(start + 420);
    clock.unpause(2);
    currency.changeMoney(120);
    run(1);
    expect(money.at(-1)).toBe(start + 421);
});

test('an ad adds the gross income to the shown income until it ends', async () => {
    const { world, income, run } = await watch();
    const economy = world.single(EconomyC);
    economy.economyInfoUpdata(0, true);
    const gross = getAllHourlyIncome(economy, world.single(BuffC));
    const ad = world.single(AdBuffC);
    income.length = 0;
    ad.state = true;
    run(121);
    expect(income.at(-1)).toBeCloseTo(2 * gross - getHourlySpend(economy));
    ad.state = false;
    run(5);
    expect(income.at(-1)).toBeNaN();
});

test('shows the doubled income after a restart too, and that of a new card at once', async () => {
    const before = await watch();
    before.world.single(DoubleProfitCmdC).trigger();
    // Long enough for the school to be saved.
    before.pass(62.5 * 60);
    const { world, income, run } = await watch(before.save);
    const economy = world.single(EconomyC);
    const gross = () => getAllHourlyIncome(economy, world.single(BuffC));
    const old = gross();
    for (const change of [
        () => economy.economyInfoUpdata(10, true, 'schSubsidy'),
        () => {
            world.single(CardCmdSingle).info = { aid: 20_500, num: 3 };
        },
    ]) {
        change();
        run(121);
        expect(income.at(-1)).toBeCloseTo(2 * gross() - getHourlySpend(economy));
    }
    expect(gross()).toBe(old + 14);
});
