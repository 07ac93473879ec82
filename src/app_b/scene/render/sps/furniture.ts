import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { CombineStaticManager, type SPSMap } from './combine_static_manager';

type Slot = Exclude<keyof SPSMap, 'all' | 'materail'>;
/** A model, the number of pieces per grade, and the number of grades (3 by default). */
type Piece = [model: string, count: number, grades?: number];

/** Name and pieces of each batch. Only developers use the batches (see `SPSInit`): new furniture needn't be listed. */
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
    sps_wash: ['wash', ['was01_urinal', 6, 1], ['was01_toilets', 8, 4], ['was01_washbasin', 6, 4]],
};

/** Papers and other things on desks. Each is one mesh of an effect. */
const parts: Record<string, [effect: string, mesh: number]> = {
    RenderShijuan: ['eff_book02', 0],
    RenderBook1Item1: ['eff_book01', 0],
    RenderBook1Item2: ['eff_book01', 1],
    RenderBook1Item3: ['eff_book01', 2],
    RenderBook1Item4: ['eff_book01', 3],
};
/** Positions of `RenderBook1Item1` to `RenderBook1Item4` relative to their desk. */
export const ItemLocal = [
    [0.36, 0.73, 0],
    [0.371, 0.81, -0.012],
    [-0.478, 0.73, -0.029],
    [-0.056, 0.75, 0.259],
];
const DESKS = 48;

/** Returns the kinds of a piece, one per grade. The first grade has the model's plain name. */
const gradesOf = ([model, count, grades = 3]: Piece): [kind: string, count: number][] =>
    Array.from({ length: grades }, (_, i) => [i === 0 ? model : `${model}_${i + 1}`, count]);

/** Number of pieces in a batch, by kind. Includes kinds that `furniture` doesn't list, for other batches. */
export const counts = new Map<string, number>([
    ...Object.values(furniture).flatMap(([, ...pieces]) => pieces.flatMap(gradesOf)),
    ['par01_chair_2', 4],
    ['par01_chair_3', 4],
    ['window', 6],
    ...Object.keys(parts).map((kind): [string, number] => [kind, DESKS]),
]);

/** Loads the model of a kind, hidden, and returns it with the node from which the pieces are copied. */
async function load(kind: string, scene: SceneStruct): Promise<{ model: ModelObj; source: TransformNode }> {
    const [effect, mesh] = parts[kind] ?? [];
    const file = effect ? { fileName: effect, path: `${effect}/`, isEffect: true } : { fileName: kind, path: 'v2/' };
    const model = new ModelObj('temp', scene, file);
    model.setEnabled(false);
    await new Promise((done) => model.whenLoaded(done));
    const root = model.rootImpl!;
    const meshes = root.getChildMeshes();
    // Copies inherit this setting, so that a tap on furniture counts for the room.
    for (const one of meshes) one.isPickable = false;
    // The owner of a copy adds `ItemLocal` itself.
    if (mesh !== undefined) meshes[mesh].position.setAll(0);
    return { model, source: mesh === undefined ? root : meshes[mesh] };
}

/** Creates a batch, once the models of all its kinds are loaded. */
export async function createBatch(name: string, scene: SceneStruct, kinds: string[]): Promise<CombineStaticManager> {
    const loaded = await Promise.all(kinds.map((kind) => load(kind, scene)));
    const batch = new CombineStaticManager(
        name,
        scene,
        kinds,
        kinds.map((kind) => counts.get(kind)!),
        loaded.map(({ source }) => source),
        SceneMeshesOpt.get(scene),
    );
    for (const { model } of loaded) model.dispose();
    return batch;
}

/** Creates one of the batches in `furniture`. */
export async function stockFurniture(slot: Slot, scene: SceneStruct): Promise<void> {
    const [name, ...pieces] = furniture[slot];
    const kinds = pieces.flatMap(gradesOf).map(([kind]) => kind);
    CombineStaticManager.Init(scene)[slot] = await createBatch(name, scene, kinds);
}
