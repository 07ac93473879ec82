import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { ATLAS_SIZE, type WidgetAtlas } from './atlas';
import type { ComponentSteps, MeshOptions } from './component';
import type { Rect } from './shelves';

const partOfAtlas = ({ x, y, w, h }: Rect) =>
    new Vector4(x / ATLAS_SIZE, 1 - (y + h) / ATLAS_SIZE, w / ATLAS_SIZE, h / ATLAS_SIZE);

/** Makes a plane show `rect` of the atlas, with unchanged colours. */
export function showPart({ instancedBuffers }: AbstractMesh, rect: Rect): void {
    instancedBuffers.uvc = partOfAtlas(rect);
    instancedBuffers.mmcolor = Color3.Black();
}

function keepSize(mesh: AbstractMesh, width: number, height: number, distance: number): void {
    const { onBeforeRenderObservable } = mesh.getScene();
    const observer = onBeforeRenderObservable.add(({ activeCamera }) => {
        const away = activeCamera ? mesh.getAbsolutePosition().subtract(activeCamera.globalPosition).length() : 0;
        const factor = away / distance || 1;
        mesh.scaling.set(factor * width, factor * height, factor);
    });
    mesh.onDisposeObservable.addOnce(() => onBeforeRenderObservable.remove(observer));
}

function createPlane(options: MeshOptions): AbstractMesh {
    const { mname, width, height, layerMask, renderingGroupId, billboardMode, distanceCamera = 0 } = options;
    const mesh = options.OrignalPlane!.createInstance(mname);
    mesh.scaling.set(width, height, 1);
    mesh.isPickable = false;
    mesh.billboardMode = billboardMode || TransformNode.BILLBOARDMODE_ALL;
    if (layerMask !== undefined) mesh.layerMask = layerMask;
    if (renderingGroupId !== undefined) mesh.renderingGroupId = renderingGroupId;
    if (distanceCamera > 0) keepSize(mesh, width, height, distanceCamera);
    return mesh;
}

/** Implements components: their widgets are in the atlas, and each plane shows the part with its widget. */
export const atlasSteps = (atlas: WidgetAtlas): ComponentSteps => ({
    UIFactory: ({ wname, prop }) => atlas.add(wname, prop),
    MeshFactory: createPlane,

    UIUpdate({ uiObj }, props) {
        uiObj?.updateProps(props);
        uiObj?.paint();
    },

    MeshUpdate({ meshObj }, { position, rotation, scaling, parent }) {
        const mesh = meshObj!;
        if (position) mesh.position.fromArray(position);
        if (rotation) mesh.rotation.fromArray(rotation);
        if (scaling) mesh.scaling.fromArray(scaling);
        if (parent) mesh.parent = parent;
    },

    UIDestroy({ uiObj, mapbox }) {
        if (uiObj) atlas.remove(uiObj, mapbox);
    },

    MeshDestroy({ meshObj }) {
        meshObj?.dispose(true, false);
    },

    Clone({ meshObj }, options) {
        if (!meshObj) return undefined;
        const copy = createPlane({ ...options, OrignalPlane: (meshObj as InstancedMesh).sourceMesh });
        const { uvc, mmcolor } = meshObj.instancedBuffers;
        Object.assign(copy.instancedBuffers, { uvc, mmcolor });
        return copy;
    },
});
