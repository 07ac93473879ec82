import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { SchoolScene } from 'app_b/constant/scene_data';
import { SPSInit } from 'app_b/scene/optimize_init';
import { EModAction } from 'app_b/scene/render/model/figures';
import { CombineStaticManager } from 'app_b/scene/render/sps/combine_static_manager';

let stocked: Promise<void> | undefined;

/** Places a piece of furniture in the school to inspect it. `recycle()` of the result removes it. */
export async function putPiece(kind = 'cladesk_2', x = 14, z = 14, turn = 0) {
    stocked ??= SPSInit();
    await stocked;
    const piece = CombineStaticManager.get(kind, 0, SchoolScene.sceneStruct!);
    piece?.rdRotation(0, turn, 0);
    piece?.rdPosition(x, 0, z);
    return piece;
}

/** Places a character with a looping animation, or a part of a room, in the school to inspect it. */
export function putFigure(name = 'mod_student01', x = 14, z = 14, action = 'idle') {
    const place = new TransformNode(`${name}_place`, SchoolScene.sceneStruct!.impl);
    place.position.set(x, 0, z);
    const figure = SchoolScene.recycle?.renderModelManage.getRenderModel(name, place);
    figure?.rdAnimation(EModAction.indexOf(action));
    return figure;
}
