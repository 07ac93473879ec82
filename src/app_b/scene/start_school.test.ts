/*
 * Opens whole schools with `openSchool` and checks what must hold for a start: which keys and
 * systems the world has, how a broken rule fails, where rooms stand, when a new player begins, and
 * that the seed decides the outcome. Each test opens its own world. `ruleSystems` and
 * `LevelSys.prototype` outlive a test, though, so the test that changes them must restore them.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { save_con } from 'app_a/cmd/data_con';
import { InitbehaviorListenList } from 'app_b/constant/behavior_con';
import { SceneDataUpdateLoadCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { getGameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { PositionC } from 'zu_common/scene/component/common';
import { SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity } from 'zu_utils/util/ecs';
import { LevelSys } from './system/school_level_sys';
import { liveSystems, ruleSystems } from './world_content';
import { beginNewSchool } from './world_init';

test('all keys that saves, logs and behaviour trees contain are registered, and systems run in order', async () => {
    const { world } = await openSchool();
    const keys = [...save_con.NEED_SAVE_LIST, ...save_con.NEED_SAVE_CMD, ...InitbehaviorListenList];
    expect(keys.filter((key) => !world.fetchByKey(key))).toEqual([]);
    const steps = ['TimeoutSys', 'MoveSys', 'BehaviorSys', 'byUsedSys', 'timeSys', 'npcDormancySys', 'RestoreSys'];
    expect((world.getDispatcher('') as { names?: string[] }).names).toEqual([...steps, 'CmdRecordSys']);
    // Drops systems that are in neither table. The check below compares relative order only: a
    // table entry that isn't registered is skipped, not reported.
    const registered = [...world.sys.keys()].filter((key) => key in ruleSystems || key in liveSystems);
    const order = [...Object.keys(ruleSystems), ...Object.keys(liveSystems)];
    expect(registered).toEqual(order.filter((key) => registered.includes(key)));
});

test('no school opens without one of its rules', async () => {
    const { levelSys } = ruleSystems;
    // The part before `@` is the export, the rest its module. The first place names a module that
    // can't be found, the second a missing export of a real one.
    for (const place of [
        'LevelSys@app_b/scene/system/nowhere',
        'Nobody@app_b/scene/system/school_level_sys',
    ] as const) {
        ruleSystems.levelSys = place;
        await expect(openSchool()).rejects.toThrow(/nowhere|Nobody/);
    }
    // Without this step, the next opening would fail on `Nobody` and not on the `setup` that
    // throws.
    ruleSystems.levelSys = levelSys;
    const setup = vi.spyOn(LevelSys.prototype, 'setup').mockImplementation(() => {
        throw new Error('no table');
    });
    await expect(openSchool()).rejects.toThrow('no table');
    setup.mockRestore();
});

test('saved rooms stand in their places, and new ones can be added', async () => {
    const { world } = await openSchool();
    const tree = world.single(SceneNodeTree);
    const placeOf = (uname: string) => {
        const instance = tree.getPreferObjByName(uname);
        return instance && [instance.pid ?? instance.node?.pid, SceneUtil.getRealPositionByPre(instance)];
    };
    expect(placeOf('school01$cla02')).toEqual(['cla01', { x: 38, y: 0, z: 5 }]);
    expect(placeOf('school01$cla01$cla01_desk01')?.[0]).toBe('cladesk_2');
    expect(placeOf('school01$cla06')).toBeUndefined();
    const update = world.single(SceneDataUpdateLoadCmdC);
    update.updataPre('school01$cla06', 'cla04');
    update.updataList(new Map([['school01$cla06$cla04_desk01', 'cladesk']]));
    expect(placeOf('school01$cla06')).toEqual(['cla04', { x: 6, y: 0, z: -19 }]);
    expect(placeOf('school01$cla06$cla04_desk01')?.[0]).toBe('cladesk');
});

test('a new player begins at sixteen past seven', async () => {
    const { world, run } = await openSchool({ begin: beginNewSchool });
    const time = world.single(TimelineC).schoolTimeInfo;
    expect([time.ter, time.day, getGameTime(time.sec)]).toEqual([1, 1, '07:16']);
    run(1);
    expect(world.single(FrameTime).count).toBe(13626);
});

test('the same seed gives the same school, including its money and all positions', async () => {
    const live = async (seed: number) => {
        const { world, run } = await openSchool({ seed });
        run(15_000);
        // Entity ids are included, so the same objects created in another order count as a
        // difference.
        const places = [...world.fetchData(Entity, PositionC).iter()].map(([eid, { value }]) => [eid, ...value]);
        return JSON.stringify([world.single(CurrencyStoreC).info, places]);
    };
    const first = await live(5);
    expect(await live(5)).toBe(first);
    // Guards against a seed that is ignored, which the comparison above wouldn't notice.
    expect(await live(6)).not.toBe(first);
}, 30_000);

test('a school can be garbage-collected when the next one opens', async () => {
    setFlagsFromString('--expose-gc');
    // V8 adds `gc` only to contexts created after the flag is set, so it is taken from a new one.
    const tidy = runInNewContext('gc') as () => void;
    // The world stays inside the callback, because a variable of the test would keep it alive.
    const past = await openSchool().then(({ world }) => new WeakRef(world));
    await openSchool();
    // `deref` keeps its target alive until the current job ends, so each attempt collects first,
    // and a failed one is repeated in a later job.
    await expect
        .poll(() => {
            tidy();
            return past.deref();
        })
        .toBeUndefined();
});
