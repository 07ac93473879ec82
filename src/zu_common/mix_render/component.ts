import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import type { Scene } from '@babylonjs/core/scene';
import type { Widget } from 'zu_gui/widget/widget';
import { ATLAS_SIZE, type WidgetAtlas } from './atlas';
import type { Rect } from './shelves';

export interface MeshOptions {
    mname: string;
    width: number;
    height: number;
    scene?: Scene;
    layerMask?: number;
    renderingGroupId?: number;
    billboardMode?: number;
    /** Above 0 the plane keeps its size on the screen: that is the distance at which it has its own. */
    distanceCamera?: number;
}

export interface WidgetOptions {
    wname: string;
    prop: { width: number; height: number; [name: string]: unknown };
}

export interface Placing {
    position?: readonly number[];
    rotation?: readonly number[];
    scaling?: readonly number[];
    parent?: Node | null;
}

const partOfAtlas = ({ x, y, w, h }: Rect) =>
    new Vector4(x / ATLAS_SIZE, 1 - (y + h) / ATLAS_SIZE, w / ATLAS_SIZE, h / ATLAS_SIZE);

/** One widget that hangs in a scene, or a copy that shows another's. */
export class MixComponent {
    meshObj?: AbstractMesh;
    uiObj?: Widget;
    mapbox?: Rect;
    orignal?: MixComponent;
    private readonly clones: MixComponent[] = [];

    constructor(
        private readonly atlas: WidgetAtlas,
        private readonly plane: Mesh,
        options: MeshOptions,
        private readonly look: { uvc: Vector4; mmcolor: Color3 } = {
            uvc: new Vector4(0, 0, 0, 0),
            mmcolor: Color3.Black(),
        },
    ) {
        this.meshObj = this.createMesh(options);
    }

    get isActive(): boolean {
        return this.meshObj !== undefined;
    }

    private createMesh(options: MeshOptions): AbstractMesh {
        const { mname, width, height, layerMask, renderingGroupId, billboardMode, distanceCamera = 0 } = options;
        const mesh = this.plane.createInstance(mname);
        mesh.instancedBuffers.uvc = this.look.uvc;
        mesh.instancedBuffers.mmcolor = this.look.mmcolor;
        mesh.scaling.set(width, height, 1);
        mesh.isPickable = false;
        mesh.billboardMode = billboardMode || TransformNode.BILLBOARDMODE_ALL;
        if (layerMask !== undefined) mesh.layerMask = layerMask;
        if (renderingGroupId !== undefined) mesh.renderingGroupId = renderingGroupId;
        if (distanceCamera > 0) this.keepSize(mesh, width, height, distanceCamera);
        return mesh;
    }

    private keepSize(mesh: AbstractMesh, width: number, height: number, distance: number): void {
        const { onBeforeRenderObservable } = mesh.getScene();
        const observer = onBeforeRenderObservable.add(({ activeCamera }) => {
            const away = activeCamera ? mesh.getAbsolutePosition().subtract(activeCamera.globalPosition).length() : 0;
            const factor = away / distance || 1;
            mesh.scaling.set(factor * width, factor * height, factor);
        });
        mesh.onDisposeObservable.addOnce(() => onBeforeRenderObservable.remove(observer));
    }

    /** Puts a widget onto the plane; false when there is none of that name or no room for it. */
    show({ wname, prop }: WidgetOptions): boolean {
        const added = this.atlas.add(wname, prop);
        if (!added) return false;
        this.uiObj = added.widget;
        this.mapbox = added.rect;
        this.look.uvc.copyFrom(partOfAtlas(added.rect));
        return true;
    }

    /** Another plane that shows the same part of the atlas. */
    clone(options: MeshOptions): MixComponent {
        const copy = new MixComponent(this.atlas, this.plane, options, this.look);
        copy.orignal = this;
        this.clones.push(copy);
        return copy;
    }

    updateUI(props: Record<string, unknown>): void {
        this.uiObj?.updateProps(props);
        this.uiObj?.paint();
    }

    updateMesh({ position, rotation, scaling, parent }: Placing): void {
        const mesh = this.meshObj;
        if (!mesh) return;
        if (position) mesh.position.fromArray(position);
        if (rotation) mesh.rotation.fromArray(rotation);
        if (scaling) mesh.scaling.fromArray(scaling);
        if (parent) mesh.parent = parent;
    }

    destroy(): void {
        if (!this.meshObj) return;
        for (const copy of [...this.clones].reverse()) copy.destroy();
        const siblings = this.orignal?.clones;
        siblings?.splice(siblings.indexOf(this), 1);
        if (this.uiObj && this.mapbox) this.atlas.remove(this.uiObj, this.mapbox);
        this.uiObj = undefined;
        this.mapbox = undefined;
        this.meshObj.dispose(true, false);
        this.meshObj = undefined;
    }
}
