import { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { CombineStaticManager, type ShapeSource, type SPSMap } from './combine_static_manager';

type Slot = Exclude<keyof SPSMap, 'all'>;
/** A model, how many pieces a school can have of it, and its grades if there aren't three. */
type Piece = [model: string, count: number, grades?: number];

/** What stands in the rooms, by the batch that holds it. */
export const furniture: Record<Slot, [name: string, ...pieces: Piece[]]> = {
    sps_dinghall: ['dinghall', ['cantable', 10]],
    sps_classroom: [
        'class_room',
        ['cladesk', 48],
        ['clatable', 6],
        ['clablackbo', 6],
        ['claaircon', 6],
        ['clatrash', 6],
        ['clawaterdis', 6],
        ['clatv', 6],
        ['claplants', 8],
    ],
    sps_other: [
        'other',
        ['par01_chair', 4, 1],
        ['offdesk', 12],
        ['fintable', 2],
        ['fincomputer', 2],
        ['fintelephone', 2],
    ],
    sps_shop: ['shop', ['shocashier', 1], ['shofridge', 1], ['shooven', 1]],
    sps_wash: ['wash', ['was01_urinal', 6, 1], ['was01_toilets', 8], ['was01_washbasin', 6]],
};

/** The first grade has the plain name. */
const gradesOf = ([model, count, grades = 3]: Piece): [kind: string, count: number][] =>
    Array.from({ length: grades }, (_, i) => [i === 0 ? model : `${model}_${i + 1}`, count]);

async function load(kind: string, count: number, scene: SceneStruct): Promise<ShapeSource> {
    const model = new ModelObj('temp', scene, { fileName: kind, path: 'v2/' });
    model.setEnabled(false);
    await model.loadPromise;
    return [kind, count, model];
}

/** Makes the stock of a batch. It is there only if all of its models are. */
export async function stockFurniture(slot: Slot, scene: SceneStruct): Promise<void> {
    const [name, ...pieces] = furniture[slot];
    const sources = await Promise.all(pieces.flatMap(gradesOf).map(([kind, count]) => load(kind, count, scene)));
    const batch = new CombineStaticManager(name, scene, sources, SceneMeshesOpt.get(scene));
    await batch.ready;
    for (const [, , model] of sources) model.dispose();
    CombineStaticManager.Init(scene)[slot] = batch;
}
