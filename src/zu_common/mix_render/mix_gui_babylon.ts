import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector4 } from '@babylonjs/core/Maths/math.vector';
import { CreatePlane } from '@babylonjs/core/Meshes/Builders/planeBuilder';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { Document } from 'zu_gui/engine/document';
import { lookup } from 'zu_gui/widget/widget';
import { WidgetAtlas } from './atlas';
import { type MeshOptions, MixComponent, type WidgetOptions } from './component';
import { createLabelMaterial } from './label_material';

/** Widgets that hang in a scene. All of them share one texture, one material and one plane. */
export class MixGUIBabylon {
    static atlas?: WidgetAtlas;
    readonly components: MixComponent[] = [];
    readonly orignalPlane: Mesh;

    /** Makes the atlas, once the GUI and the 3D engine are there. */
    static Init(root?: Document): void {
        MixGUIBabylon.atlas ??= new WidgetAtlas(SceneManagerData.engine, root);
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

    createMixComponent(mesh: MeshOptions, widget: WidgetOptions): MixComponent {
        const component = new MixComponent(MixGUIBabylon.atlas!, this.orignalPlane, mesh);
        if (!component.show(widget)) {
            // In a crowd that says more than there is room for, some things go unsaid.
            if (!lookup(widget.wname)) console.error(`no label "${widget.wname}": nobody knows the widget`);
            component.destroy();
        }
        this.components.push(component);
        return component;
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
