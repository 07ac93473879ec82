import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { Office } from 'content/school/office';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { addMissingMoney } from './guides';

vi.mock('app_a/util/open', () => ({ popTip() {} }));

test('desks and money are still there after a restart if a guide has helped to pay', async () => {
    const school = await openSchool({ begin: beginNewSchool });
    const office = new Office(school.world);
    const purse = school.world.single(CurrencyStoreC);
    purse.changeMoney(purse.hasCurrency() - 10, false);
    school.run(63);
    pauseFrameTime(true);
    const desks = ['school01$cla01$cla01_desk01', 'school01$cla01$cla01_desk02', 'school01$cla01$cla01_desk03'];
    addMissingMoney(100);
    // Adds missing money during each purchase, like the page of a room in the first guide.
    const page = school.world.fetchSingle(DecorationStoreC)!;
    page.addModifyListener(() => void addMissingMoney(100));
    for (const desk of desks) office.buyFacility(desk);
    const stands = (world = school.world) =>
        desks.map((desk) => world.single(DecorationStoreC).getUnlockList().includes(desk));
    const money = purse.hasCurrency();
    expect(stands()).toEqual([true, true, true]);
    await new Promise((done) => setTimeout(done));
    const { world } = await openSchool({ save: school.save, begin: beginNewSchool });
    expect([...stands(world), world.single(CurrencyStoreC).hasCurrency()]).toEqual([true, true, true, money]);
});
