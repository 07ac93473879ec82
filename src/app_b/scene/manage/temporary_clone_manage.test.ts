import { byNamegetRealPre, getSpecifiedList } from 'app_b/utils/school_scene_tool';
import { openSchool } from 'content/school/open';
import { expect, test, vi } from 'vitest';
import { SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { PreferbModelLibs, type ScenePool } from 'zu_common/scene_show/component/scene_show_c';
import { TemporaryModelManage } from './temporary_clone_manage';

const shining = vi.hoisted(() => new Set<unknown>());
vi.mock('../render/utils/highlight', () => ({
    initInstanceMaskColor: (mesh: unknown) => shining.add(mesh),
    endInstanceMaskColor: (mesh: unknown) => shining.delete(mesh),
}));

/** Visible previews of pieces that aren't built. */
const previews = new Set<unknown>();

/** Creates a loaded model. Its only mesh is represented by the name. */
const createModel = (name: string) => {
    const model = {
        rootImpl: { getChildMeshes: () => [name] },
        whenLoaded: (call: (there: unknown) => void) => call(model),
        setEnabled: (isOn: boolean) => void (isOn ? previews.add(model) : previews.delete(model)),
        setPosition() {},
        setRotate() {},
    };
    return model;
};

test('a piece is highlighted while it is chosen, whether it is built or not', async () => {
    const { world } = await openSchool();
    const tree = world.single(SceneNodeTree);
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    world.single(PreferbModelLibs).recyclePool = {
        findModel: (uname: string) => (tree.getPreferObjByName(uname)?.pid ? createModel(uname) : undefined),
        createModelTemp: createModel,
        recycleModelTemp() {},
    } as unknown as ScenePool;
    const seen = { standing: 0, copied: 0, dull: [] as string[] };
    for (const [room, instance] of tree.get()) {
        const list = getSpecifiedList(instance, 'isDecoration');
        const nameOf = ({ nodeName }: (typeof list)[number]) => `${room}$${nodeName}`;
        const built = list.flatMap((piece) => byNamegetRealPre(nameOf(piece)) ?? []);
        const unbuilt = list.filter((piece) => !byNamegetRealPre(nameOf(piece)));
        TemporaryModelManage.initAreaRoomModelList(unbuilt, built, instance);
        for (const piece of list.map(nameOf)) {
            TemporaryModelManage.switchTemporaryModel(room, piece);
            const [shown] = [...shining].map(String);
            if (!shown) seen.dull.push(piece);
            else if (shown.startsWith(piece)) seen.standing++;
            else seen.copied++;
        }
        TemporaryModelManage.stopTwinkle();
        expect([...shining, ...previews]).toEqual([]);
        TemporaryModelManage.recycleModel();
    }
    expect(seen).toEqual({ standing: expect.any(Number), copied: expect.any(Number), dull: [] });
    expect(Math.min(seen.standing, seen.copied)).toBeGreaterThan(5);
});
