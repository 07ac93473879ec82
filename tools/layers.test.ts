import { expect, it } from 'vitest';
import { readModules } from './code/modules';
import { wrongImports } from './layers';

it('allows imports from the same layer and those before it', () => {
    const good = [
        { name: 'zu_gui/a', dependencies: ['zu_utils/b', 'zu_gui/b', 'engine/b', 'yoga-layout/load'] },
        { name: 'app_b/a', dependencies: ['app_c/ecs/b', 'app_c/cfg/b'] },
        { name: 'zu_common/mix_render/a', dependencies: ['zu_babylon/b'] },
    ];
    const bad = [
        { name: 'engine/a', dependencies: ['zu_sys/b'] },
        { name: 'app_b/a', dependencies: ['app_c/main/b'] },
    ];
    expect(wrongImports([...good, ...bad])).toEqual(['engine/a imports zu_sys/b', 'app_b/a imports app_c/main/b']);
});

it('no module of the game imports from a later layer', async () => {
    expect(wrongImports((await readModules([])).values())).toEqual([]);
});
