import { NpcType } from 'app_b/constant/npc_con';
import { NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { StageRewardStartCmdC } from 'app_b/ecs/component/scene_fun_c';
import { ModelObjC } from 'app_b/ecs/component/scene_show_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { ParticleModelManage } from 'app_b/scene/manage/particle_model_manage';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { PreferbModelLibs } from 'zu_common/scene_show/component/scene_show_c';
import { Entity } from 'zu_utils/util/ecs';
import { ModelShowSys } from './model_show_sys';

test('a student who reaches the desk during a celebration sits there afterwards', async () => {
    const { world, run } = await openSchool();
    vi.spyOn(ParticleModelManage, 'showNpcTypeModel').mockReturnValue();
    const time = world.single(TimelineC).schoolTimeInfo;
    const runTo = (second: number) => {
        while (time.sec < second) run(62.5);
    };
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    world.registerSystem('modelShowSys', new ModelShowSys());
    const students = [...world.fetchData(Entity, NpcTypeC).iter()].filter(([, { ftype }]) => ftype === NpcType.stu);
    const shown = new Map<number, string>();
    for (const [eid] of students) {
        const component = Object.create(ModelObjC.prototype) as ModelObjC;
        const model = { animOpt: {} as { animName?: string }, setEnabled() {} };
        Object.assign(component, { model, waitRecovery: new Map() });
        vi.spyOn(component, 'setAnimaInfo').mockImplementation((request) => {
            model.animOpt = request;
            shown.set(eid, request.animName);
        });
        world.fetchData(Entity, ModelObjC).insert(eid, component);
    }
    runTo(226);
    const celebration = world.single(StageRewardStartCmdC);
    celebration.start(true);
    runTo(245);
    celebration.start(false);
    expect(new Set(shown.values())).toEqual(new Set(['sit']));
});
