import { TimelineC } from 'app_b/scene/component/timeline_c';
import { WorldBase } from 'app_b/scene/world_base_regist';
import { makeGridDescription } from 'content/grid/data';
import { loadTables } from 'content/tables/files';
import { expect, test } from 'vitest';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import { FrameTime } from 'zu_common/scene/single/global';
import { calcRun } from 'zu_common/scene/util/init_util';

test('a world runs without a save, a player or a screen', async () => {
    loadTables();
    HexUtil.createGridFormatByJson(makeGridDescription());
    const world = await WorldBase.start();
    const frame = world.single(FrameTime);
    frame.maxCount = 45_000;
    calcRun(world);
    expect(WorldBase.frameInterval).toBe(16);
    expect(world.single(TimelineC).schoolTimeInfo.sec).toBe(720);
});
