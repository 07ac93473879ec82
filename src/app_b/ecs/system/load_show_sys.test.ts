import { LastLoadSceneModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { openSchool } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { Entity, type World } from 'zu_utils/util/ecs';
import { LoadShowSys } from './load_show_sys';
import { ModelShowSys } from './model_show_sys';

vi.mock('app_b/scene/manage/recruit_npc_manage', () => ({ RecruitNpcManage: { initLoadTips() {} } }));

beforeEach(() => {
    let recFlag = 0;
    vi.spyOn(ParticleModelManage, 'recoveryPoolUsedModel').mockImplementation((modelName) => {
        recFlag++;
        return { modelName, recFlag, model: {} as never };
    });
});

/** Shows a school as at the end of its start, when the replay is over. */
function show(world: World) {
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    world.registerSystem('loadShowSys', new LoadShowSys());
    world.registerSystem('modelShowSys', new ModelShowSys());
    world.single(LastLoadSceneModelCmdC).load();
}

/** Returns the lasting effects in the school, without those of events: a restart ends them. */
function seeEffects(world: World) {
    const index = world.single(PreferbEntytyIndex);
    return [...world.fetchData(Entity, ModelObjC).iter()]
        .flatMap(([eid, { waitRecovery }]) =>
            [...waitRecovery.keys()].map((name) => [name, index.getUnameByEntry(eid)]),
        )
        .filter(([name]) => !/songqian|dianji|tishi/.test(name!))
        .map((effect) => effect.join(' '))
        .sort();
}

test.each([
    ['a lesson', 240, ['eff_bar01', 'eff_blackbo01', 'eff_book01', 'eff_computer01', 'eff_tv01']],
    ['a break', 290, ['eff_computer01', 'eff_cook']],
    ['lunch', 380, ['eff_food']],
])('a school that opens during %s shows the same effects as before', async (_time, second, names) => {
    const live = async (isWatched: boolean) => {
        const { world, run } = await openSchool();
        if (isWatched) show(world);
        while (world.single(TimelineC).schoolTimeInfo.sec < second) run(62);
        if (!isWatched) show(world);
        return seeEffects(world);
    };
    const effects = await live(true);
    expect(new Set(effects.map((effect) => effect.split(' ')[0]))).toEqual(new Set(names));
    expect(await live(false)).toEqual(effects);
});

test.each([
    ['by day', 198, 'open'],
    ['at night', 700, 'close'],
    ['after midnight', 720 + 30, 'close'],
])('a school that opens %s has its doors as before', async (_time, second, movement) => {
    const { world, run } = await openSchool();
    run((second - 197) * 62.5);
    const move = vi.spyOn(ModelObjC.prototype, 'setAnimaInfo').mockReturnValue();
    show(world);
    const doors = move.mock.calls.flatMap(([{ animName }]) => (/open|close/.test(animName) ? [animName] : []));
    expect(new Set(doors)).toEqual(new Set([movement]));
    move.mockRestore();
});
