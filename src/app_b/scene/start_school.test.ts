import { TimelineC } from 'app_b/scene/component/timeline_c';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { SceneNodeTree } from 'zu_common/scene/component/scene_c';

vi.mock('app_b/tempdata/bt_data', () => ({ globalBtLibList: [] }));

test('opens', async () => {
    const t = performance.now();
    const { world, run } = await openSchool();
    console.log('open', performance.now() - t);
    console.log(world.fetchData(SceneNodeTree).data.size(), world.fetchData(TimelineC).data.schoolTimeInfo);
    const t2 = performance.now();
    run(45000);
    console.log('day', performance.now() - t2, world.fetchData(TimelineC).data.schoolTimeInfo);
    expect(1).toBe(1);
});
