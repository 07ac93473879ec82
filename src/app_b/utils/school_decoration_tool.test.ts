/*
 * Checks what unlocking a room or facility requires, and how facility names split. Each test
 * starts from a newly opened school, and the money and unlock conditions are judged against the
 * stores of its world. The facility check takes no world as an argument, so it depends on the
 * setup that runs before each test.
 */
import type { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { CurrencyStoreC, DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import type { FacilitiesCfg } from 'app_c/cfg/facilities/Facilities.struct';
import { beforeEach, expect, it } from 'vitest';
import type { World } from 'zu_utils/util/ecs';
import { openEmptySchool } from './places.fixture';
import * as tool from './school_decoration_tool';

let world: World;
const have = (money: number) => Object.assign(world.single(CurrencyStoreC).info, { add: money, cost: 0 });

beforeEach(() => {
    world = openEmptySchool({ prepared: false }).world;
});

// Coins of 400 fail the price of 500, while exactly 500 is enough. The second result is false for
// cla02 because that room isn't unlocked at the start.
it.each([
    [400, 'school01$cla01', [false, true]],
    [500, 'school01$cla01', [true, true]],
    [500, 'school01$cla02', [true, false]],
])('with %i coins, a room that costs 500 and comes after %s: %j', (money, room, can) => {
    have(money);
    const deblocking = [
        { k: 1, v: 500 },
        { k: 2, v: room },
        { k: 3, v: 'whatever' },
    ];
    const [decoration, currency] = [world.single(DecorationStoreC), world.single(CurrencyStoreC)];
    const conditions = tool.getAreaUnlockBeforeCond({ deblocking } as unknown as RoomPlanCfg, decoration, currency);
    expect([...conditions.values()].map((condition) => condition.can)).toEqual(can);
    expect([1, 2].map((kind) => conditions.get(kind)?.value)).toEqual([500, room]);
    expect(tool.judgeAreaUnlockCondition(conditions)).toBe(can.every((met) => met));
});

it('a facility requires money, but never a licence', () => {
    const condition = [
        { k: 2, v: 1 },
        { k: 1, v: 1000 },
    ];
    const conditions = tool.getDecorationUnlockCondition({ condition } as FacilitiesCfg);
    expect([...conditions.values()].map(({ tex }) => tex)).toEqual(['许可证', '金钱']);
    have(1000);
    expect(tool.judgeDecorationUnlockCondition(conditions)).toEqual({ can: true, des: '' });
    // The conditions hold only the price. The balance is read when they are judged, so the same
    // map now fails.
    have(999);
    expect(tool.judgeDecorationUnlockCondition(conditions)).toEqual({ can: false, des: '金币不足' });
    expect(tool.judgeDecorationUnlockCondition(new Map())).toEqual({ can: true, des: '' });
});

it.each([
    ['school01$cla01', null],
    ['school01$cla01$cla01_desk01', ['school01$cla01', 'cla01_desk01']],
    ['school01$cla01$cla01_table$enter', null],
])('%s has the parts %j', (uname, parts) => {
    const found = tool.decomposeUname(uname);
    expect(found && [found.parent, found.nodeName]).toEqual(parts);
});
