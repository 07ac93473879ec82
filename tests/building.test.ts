import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

afterAll(closeBrowser);

const ROOM = 'school01$gam01';

/** Buys a room without taps: writes the same command as the room's dialog. */
const buy = (room: string) => {
    const { save_con } = _$zu.require('app_a/cmd/data_con');
    const { AreaRoomUnlockCmd } = _$zu.require('app_b/ecs/component/school_cmd_c');
    const { CurrencyStoreC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { ParticleModelManage } = _$zu.require('app_b/scene/manage/particle_model_manage');
    save_con.world.single(CurrencyStoreC).changeMoney(100_000);
    const { id, pos } = ParticleModelManage.recoveryPoolModelByParent('eff_tips01', `${room}lock`);
    save_con.world.single(AreaRoomUnlockCmd).info = { areaPrefix: `${room}lock`, rayId: id, pos };
};

const look = (room: string) => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { byNamegetRealPre } = _$zu.require('app_b/utils/school_scene_tool');
    const { recycle, sceneStruct } = SchoolScene;
    return {
        stands: Boolean(byNamegetRealPre(room)),
        locked: Boolean(byNamegetRealPre(`${room}lock`)),
        builders: recycle.renderModelManage.modelsOf('eff_building01').size,
        names: sceneStruct.impl.meshes.filter(({ name }: { name: string }) => name === 'building_name').length,
    };
};

it('a paid room is built visibly, and then replaces its sign', async () => {
    const { page, errors, close } = await openSchool();
    const before = await page.evaluate(look, ROOM);
    expect(before).toMatchObject({ stands: false, locked: true, builders: 0 });
    await page.evaluate(buy, ROOM);
    const building = { stands: false, locked: true, builders: 1, names: before.names - 1 };
    expect(await page.evaluate(look, ROOM)).toEqual(building);
    await expect
        .poll(() => page.evaluate(look, ROOM), { timeout: 20_000 })
        .toEqual({ ...building, stands: true, locked: false, builders: 0 });
    expect(errors).toEqual([]);
    await close();
}, 120_000);
