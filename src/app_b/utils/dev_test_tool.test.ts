/*
 * Opens a school without and then with debug mode and runs the commands through the global object,
 * as the console does. The order matters: installed commands stay on the global object, so their
 * absence has to be checked first.
 */
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { MoveCmdC } from 'zu_common/scene/component/scene_cmd_c';
import { PauseSingle } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { Entity } from 'zu_utils/util/ecs';

const call = (name: string, ...args: unknown[]) =>
    (globalThis as unknown as Record<string, (...args: unknown[]) => void>)[name](...args);

test('the console has commands for the school in debug mode only', async () => {
    await openSchool();
    expect(globalThis).not.toHaveProperty('addMoney');
    ZUSYS.Env.set('debug', true);
    const { world: school } = await openSchool();

    const { info } = school.single(CurrencyStoreC);
    // A copy is needed because changeMoney alters `info` itself. The first call adds the default
    // 100000 to `add`, the second adds 500 to `cost`.
    const before = { ...info };
    call('addMoney');
    call('addMoney', 500, 0, false);
    expect(info).toEqual({ add: before.add + 100_000, cost: before.cost + 500 });
    // Passing undefined selects the default rate, so the speed goes to 8 and back to 1.
    for (const rate of [8, undefined]) call('speed', rate);
    expect(school.single(PauseSingle).speedRate).toBe(1);
    const [[eid, move]] = school.fetchData(Entity, MoveCmdC).iter();
    // Without a place, the command uses its default target, 15092.
    call('ci', eid);
    expect(move.targetLoc).toBe(15092);
});
