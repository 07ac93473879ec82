import { NpcType } from 'app_b/constant/npc_con';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { RedPointState } from 'app_b/ecs/component/school_show_c';
import { TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { beginUnguided } from 'content/school/fresh';
import { Office } from 'content/school/office';
import { openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { RedPointSys } from './red_point_sys';

test('shows badges for missing staff, open posts and awards, and removes them afterwards', async () => {
    const { world } = await openSchool();
    world.registerSystem('redPointSys', new RedPointSys());
    const badges = () => Object.fromEntries(world.single(RedPointState).getRedPoint());
    world.single(LoginMainEndCmdC).state = true;
    expect(badges()).toEqual({ task: false, tea: false, chef: false, fin: false, appo: false });

    const office = new Office(world);
    const [teacher] = [...world.single(NpcStoreC).map].find(([, type]) => type === NpcType.tea)!;
    office.dismiss(teacher);
    expect(badges()).toMatchObject({ tea: true, appo: true });

    // The prepared school has done the first task long ago.
    world.single(TaskStoreC).setNextTask(1);
    world.single(NpcStoreC).notice();
    expect(badges().task).toBe(true);
    office.claimTask();
    expect([world.single(TaskStoreC).getCurrentTask(), badges().task]).toEqual([2, false]);
});

test('shows no badge for a post whose room isn’t built', async () => {
    const { world } = await openSchool({ begin: beginUnguided });
    world.registerSystem('redPointSys', new RedPointSys());
    world.single(LoginMainEndCmdC).state = true;
    expect(world.single(RedPointState).getRedPoint().get('chef')).toBe(false);
});
