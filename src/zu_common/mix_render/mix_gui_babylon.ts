import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector4 } from '@babylonjs/core/Maths/math.vector';
import { CreatePlane } from '@babylonjs/core/Meshes/Builders/planeBuilder';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { Document } from 'zu_gui/engine/document';
import { setDefaultFont } from 'zu_gui/main';
import { WidgetAtlas } from './atlas';
import { type MeshOptions, MixComponent, type WidgetOptions } from './component';
import { createLabelMaterial } from './label_material';
import { atlasSteps, showPart } from './steps';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_common/mix_render/mix_gui_babylon': typeof import('zu_common/mix_render/mix_gui_babylon');
    }
}

/** Texture coordinates of the four corners of a plane. */
export class UVData {
    constructor(readonly uvs: readonly number[]) {}

    toArray(array: number[] | Float32Array, offset = 0): void {
        for (let i = 0; i < 8; i++) array[offset + i] = this.uvs[i];
    }
}

/** Shows widgets in a 3D scene. All of them share one texture, one material and one source mesh. */
export class MixGUIBabylon {
    static atlas?: WidgetAtlas;
    readonly components: MixComponent[] = [];
    readonly orignalPlane: Mesh;

    /** Replaced by the game, which has its own fonts. */
    static setDefaultFont = (document: Document): void => {
        console.warn('请重载实现，默认样式的设置');
        setDefaultFont(document);
    };

    /** Creates the atlas. The 3D engine must exist. */
    static Init(root?: Document): void {
        if (MixGUIBabylon.atlas) return;
        MixGUIBabylon.atlas = new WidgetAtlas(SceneManagerData.engine, MixGUIBabylon.setDefaultFont, root);
        MixGUIBabylon.MixComponentInit();
    }

    /** Sets the static functions of `MixComponent`, so that it uses the atlas. They can be replaced afterwards. */
    static MixComponentInit(): void {
        Object.assign(MixComponent, atlasSteps(MixGUIBabylon.atlas!));
    }

    constructor({ impl: scene }: SceneStruct) {
        if (!MixGUIBabylon.atlas) throw new Error('MixGUIBabylon.Init has to run before the first label');
        const plane = CreatePlane('OrignalPlane', { size: 1 }, scene);
        plane.registerInstancedBuffer('uvc', 4);
        plane.registerInstancedBuffer('mmcolor', 3);
        plane.instancedBuffers.uvc = new Vector4(0, 0, 1, 1);
        plane.instancedBuffers.mmcolor = Color3.White();
        plane.material = createLabelMaterial(scene, MixGUIBabylon.atlas.textureFor(scene));
        plane.setEnabled(false);
        this.orignalPlane = plane;
    }

    /** Returns an inactive component if no widget has this name or the atlas is full. */
    createMixComponent(mesh: MeshOptions, widget: WidgetOptions): MixComponent {
        mesh.OrignalPlane = this.orignalPlane;
        const component = MixComponent.Create(mesh, widget);
        if (!component.isActive) {
            console.error(`no label "${widget.wname}": there is no widget with this name`);
            return component;
        }
        const { width, height } = widget.prop;
        component.mapbox = MixGUIBabylon.atlas!.place(component.uiObj!, width, height);
        if (!component.mapbox) {
            component.destroy();
            return component;
        }
        showPart(component.meshObj!, component.mapbox);
        this.components.push(component);
        return component;
    }

    /** Creates another plane that shows the same widget. The plane is destroyed together with `component`. */
    clone(component: MixComponent, mesh: MeshOptions): MixComponent {
        return component.clone(mesh);
    }

    /** Copies the source mesh of a plane from the options `from` to the options `to`. */
    assignMeshInitData(from: MeshOptions, to: MeshOptions): void {
        to.OrignalPlane = from.OrignalPlane;
    }

    remove(component: MixComponent): void {
        const at = this.components.indexOf(component);
        if (at >= 0) this.components.splice(at, 1);
        component.destroy();
    }

    destroy(): void {
        for (const component of this.components.splice(0).reverse()) component.destroy();
        this.orignalPlane.material?.dispose();
        this.orignalPlane.dispose();
    }
}
