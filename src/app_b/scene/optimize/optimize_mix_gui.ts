import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { SceneMeshesOpt } from './scene_meshes_opt';

const LABEL = 'app_c-mix_gui-mix_gui';

/** A piece of GUI on a plane in the scene. */
export interface Label {
    meshObj?: AbstractMesh | null;
}

interface LabelOptions {
    mname: string;
    width: number;
    height: number;
    scene: SceneStruct['impl'];
    distanceCamera: number;
}

/** Creates labels. Implemented by `MixGUIBabylon`. */
export interface LabelMaker<L extends Label = Label> {
    createMixComponent(mesh: LabelOptions, widget: { wname: string; prop: object }): L;
}

export class OptimizeMixGUI {
    count = 0;
    recycleCount = 0;

    constructor(
        private readonly scene: SceneStruct,
        private readonly meshList: SceneMeshesOpt,
    ) {}

    create<L extends Label>(maker: LabelMaker<L>, name: string, distanceCamera: number, type: string, prop: object): L {
        const mesh = { mname: name, width: 1, height: 1, scene: this.scene.impl, distanceCamera };
        const label = maker.createMixComponent(mesh, { wname: LABEL, prop: Object.assign(prop, { type }) });
        this.meshList.insert(label.meshObj ?? undefined);
        this.count++;
        return label;
    }

    hide({ meshObj }: Label): void {
        if (!meshObj) {
            console.error('mixComponent mesh error: => cancelUseMixgui');
            return;
        }
        meshObj.setEnabled(false);
        this.meshList.remove(meshObj);
        this.recycleCount++;
    }

    show({ meshObj }: Label): void {
        if (!meshObj) {
            console.error('mixComponent mesh error: => repeatMixgui');
            return;
        }
        meshObj.setEnabled(true);
        this.meshList.insert(meshObj);
    }
}
