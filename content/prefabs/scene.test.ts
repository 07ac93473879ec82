import { registerPersistedStores } from 'app_b/ecs/component/persisted';
import { UseDirectionC } from 'app_b/ecs/component/scene_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { School } from 'content/check/school';
import { readSources } from 'content/check/sources';
import { makeGridDescription } from 'content/grid/data';
import { models } from 'content/models/all';
import { openSchool } from 'content/school/open';
import { prepareSchool } from 'content/school/prepared';
import { loadTables } from 'content/tables/files';
import { directions, usePlaces } from 'content/tables/queues';
import { expect, test } from 'vitest';
import { NodeLib, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { SceneUtil } from 'zu_common/scene/scene_util';
import { makeScene } from 'zu_common/scene/util/scene.fixture';
import { makePrefabTable, modelIds } from './table';

test('the scene places the whole prepared school, and all places of use can be reached', () => {
    loadTables();
    const { world, grid, idAt } = makeScene(makeGridDescription());
    registerPersistedStores(world);
    prepareSchool(world);
    world.single(NodeLib).nodeMap = makePrefabTable();
    const command = world.single(SpriteCmd);
    command.value = { pid: 'school01', uname: 'school01' };
    const { nodeTree } = world.single(DecorationStoreC).info;
    for (const [uname, pid] of nodeTree) command.value = { pid, uname };

    const tree = world.single(SceneNodeTree);
    const { nodes } = new School(readSources());
    for (const [uname, instance] of tree.get()) {
        const { x, z } = SceneUtil.getRealPositionByPre(instance);
        expect([uname, x, z]).toEqual([uname, ...nodes.get(uname)!.at]);
    }
    for (const uname of nodeTree.keys()) expect(tree.getPreferObjByName(uname)?.uname).toBe(uname);

    const gate = idAt(19, 24);
    const standing = usePlaces.filter(({ uname }) => tree.getPreferObjByName(uname));
    expect(standing.length).toBeGreaterThan(100);
    for (const { uname } of standing) {
        const { x, z } = SceneUtil.getRealPositionByPre(tree.getPreferObjByName(uname)!);
        const path = grid.astarPositions(gate, idAt(x, z), 512);
        expect([uname, path.length > 1, path[path.length - 1]?.[0], path[path.length - 1]?.[2]]).toEqual([
            uname,
            true,
            x,
            z,
        ]);
    }
});

test('characters face the right way while they use a facility', async () => {
    const { world } = await openSchool();
    const tree = world.single(SceneNodeTree);
    const standing = usePlaces.filter(({ uname }) => tree.getPreferObjByName(uname));
    const facings = standing.map(({ uname }) => [uname, world.single(UseDirectionC).get(uname)]);
    expect(facings).toEqual(standing.map(({ uname, face }) => [uname, directions[face]]));
    expect(standing.map(({ uname }) => uname)).toContain('school01$fin01$lineup_byused02');
});

test('every piece and every room has a model', () => {
    // Leaves out people, lights and shadows, which are neither pieces nor rooms.
    const shapes = modelIds().filter((id) => !/^(mod|m|npc)_/.test(id));
    expect(shapes.filter((id) => !(id in models))).toEqual([]);
});
