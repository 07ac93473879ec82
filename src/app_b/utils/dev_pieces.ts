import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { SchoolScene } from 'app_b/constant/scene_data';
import { SPSInit } from 'app_b/scene/optimize_init';
import { EModAction } from 'app_b/scene/render/model/figures';
import { CombineStaticManager } from 'app_b/scene/render/sps/combine_static_manager';

let stocked: Promise<void> | undefined;

/** Puts a piece of furniture somewhere in the school, to look at it. Its `recycle` takes it away again. */
export async function putPiece(kind = 'cladesk_2', x = 14, z = 14, turn = 0) {
    stocked ??= SPSInit();
    await stocked;
    const piece = CombineStaticManager.get(kind, 0, SchoolScene.sceneStruct!);
    piece?.rdRotation(0, turn, 0);
    piece?.rdPosition(x, 0, z);
    return piece;
}

/** The same with a person, who goes on doing one thing, or with a part of a room. */
export function putFigure(name = 'mod_student01', x = 14, z = 14, action = 'idle') {
    const place = new TransformNode(`${name}_place`, SchoolScene.sceneStruct!.impl);
    place.position.set(x, 0, z);
    const figure = SchoolScene.recycle?.renderModelManage.getRenderModel(name, place);
    figure?.rdAnimation(EModAction.indexOf(action));
    return figure;
}
