/*
 * Checks the limit on short effects of one name: at normal speed 52 requests give 52 effects, at
 * speed 60 they stop at 16. A fake render pool counts what is handed out.
 */
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import { openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import { RecoveryPool } from './particle_model_manage';

test('all expressions are shown, unless time runs faster', async () => {
    const { world } = await openSchool();
    const shown = new Map<number, object>();
    const getRenderModel = () => {
        const rdIndex = shown.size + 1;
        shown.set(rdIndex, { rdIndex });
        return { rdIndex };
    };
    // Must be replaced before the pool below is constructed, because the constructor reads it once
    // into a field.
    RecoveryPool.getRecyclePool = () =>
        ({ renderModelManage: { modelsOf: () => shown, getRenderModel } }) as unknown as RecyclePool;
    const faces = new RecoveryPool('eff_biaoqing', true);
    const counts = [1, 60].map((speed) => {
        world.single(PauseSingle).speedRate = speed;
        shown.clear();
        for (let i = 0; i < 52; i++) faces.used(undefined);
        return shown.size;
    });
    expect(counts).toEqual([52, 16]);
});
