import { TOTAL_COM_NUM } from 'app_b/cfg/school_level/level.struct';
import { CurrencyStoreC, DecorationStoreC, SchoolLevelC } from 'app_b/ecs/component/school_store_c';
import { type Buff, BuffC } from 'app_b/scene/component/buff_c';
import { Office } from 'content/school/office';
import { openSchool } from 'content/school/open';
import { findFacilities } from 'content/school/wishes';
import { expect, test } from 'vitest';
import { readMoney, readResults, readRooms } from './figures';

test('reads money, students and rooms from the school', async () => {
    const { world } = await openSchool();
    // This card pays every hour.
    world.single(BuffC).set(7, [{ money: 12 } as Buff]);
    const money = readMoney();
    expect(money).toMatchObject({ stuNum: 40, stuMax: 40, totalProfit: money.income - money.spend });
    expect(money.stuProfit.map(({ name }) => name)).toEqual(['学费', '毕业补贴', '食堂消费']);

    const rooms = () => new Map(readRooms().map((room) => [room.uname, room]));
    const last = 'school01$cla06';
    expect(rooms().get('school01$cla01')).toMatchObject({ isUnlock: true });
    expect(rooms().get('school01$cla01')!.load).toBeGreaterThan(0);
    expect(rooms().get(last)).toMatchObject({ load: 0, isUnlock: false });
    world.single(CurrencyStoreC).changeMoney(1_000_000);
    expect(rooms().get(last)!.isUnlock).toBe(true);
});

test('a room is complete with three quarters of its facilities', async () => {
    const { world } = await openSchool();
    const office = new Office(world);
    office.acceptGift(10_000_000);
    const room = 'school01$cla01';
    const findMissing = () => findFacilities(world).find(({ uname }) => uname.startsWith(room));
    for (let next = findMissing(); next; next = findMissing()) office.buyFacility(next.uname);
    expect(readRooms().find(({ uname }) => uname === room)!.load).toBe(133);
});

test('a school at the highest level is compared with that level', async () => {
    const { world } = await openSchool();
    const level = world.single(SchoolLevelC);
    level.updateLevel(9);
    const { nextLevelKnow, isHighest } = readResults();
    expect(isHighest).toBe(false);
    level.updateLevel(10);
    world.single(DecorationStoreC).info.completed = TOTAL_COM_NUM;
    expect(readResults()).toMatchObject({ nextLevelKnow, isHighest: true, unlockLoad: 100 });
});
