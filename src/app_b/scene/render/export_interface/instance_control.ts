/*
 * Gives instances of certain meshes their own shader attributes, chosen by the `instanceID` in the
 * metadata of the source. `Init` fills two maps and installs two hooks on `Scene`: one prepares a
 * source mesh, the other creates an instance of it. Icons get a cell of the atlas, which starts at
 * `EMPTY_CELL` and is set later through `a_offset`, and rings come from `CircleProgress`.
 */
import { Vector2 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene as StockScene } from '@babylonjs/core/scene';
import { registerMaterial } from 'zu_babylon/look/materials';
import { Scene } from 'zu_babylon/render3d/scene';
import { createIconMaterial } from '../utils/icon_material';
import { CircleProgress } from './circle_progress';
import { cellOffset, EMPTY_CELL } from './icon_cells';

/** Ids of meshes whose instances have attributes of their own. */
export const EnumInstanceID = {
    eff_icon_fang: 'eff_icon_fang',
    eff_tishi_qipao: 'eff_tishi_qipao',
    eff_dianji_kuang: 'eff_dianji_kuang',
    eff_icon_yuan: 'eff_icon_yuan',
    eff_tips01: 'eff_tips01',
    progress: 'progress',
} as const;

export const EnumMaterial = { eff_icon_mat: 'eff_icon_mat' } as const;

type Record = (source: Mesh) => void;
type Create = (source: Mesh, scene: StockScene) => AbstractMesh;

const idOf = ({ metadata }: Mesh): string => metadata?.instanceID ?? '';

/** Creates instances with attributes of their own: the icon of a sign, the filled part of a ring. */
export const SceneInstanceControl = {
    RecordMap: new Map<string, Record>(),
    FactoryMap: new Map<string, Create>(),

    Init() {
        const { RecordMap, FactoryMap, RecordSource, CreateInstance } = SceneInstanceControl;
        for (const id of Object.values(EnumInstanceID)) {
            const isRing = id === EnumInstanceID.progress;
            // Rings need no preparation, because `CircleProgress` has a source mesh of its own.
            if (!isRing) RecordMap.set(id, SceneInstanceControl.record_icon);
            FactoryMap.set(id, isRing ? SceneInstanceControl.create_progess : SceneInstanceControl.create_icon);
        }
        registerMaterial(EnumMaterial.eff_icon_mat, createIconMaterial);
        // The hooks are passed as plain functions, so they refer to `SceneInstanceControl` by name
        // instead of `this`.
        Scene.ZURecordInstancedSource = RecordSource;
        Scene.ZUCreateInstancedMesh = CreateInstance;
    },

    RecordSource(source: Mesh) {
        SceneInstanceControl.RecordMap.get(idOf(source))?.(source);
    },

    CreateInstance(source: Mesh, scene: StockScene): AbstractMesh {
        const create = SceneInstanceControl.FactoryMap.get(idOf(source));
        // Meshes without a registered id become ordinary instances; the fourth one of `lamp` is
        // called `lamp_3`.
        return create?.(source, scene) ?? source.createInstance(`${source.name}_${source.instances.length}`);
    },

    record_icon(source: Mesh) {
        source.registerInstancedBuffer('a_offset', 2);
        // Cell 63 is in column 7 of row 7, which gives (0.875, 0).
        source.instancedBuffers.a_offset = Vector2.FromArray(cellOffset(EMPTY_CELL));
        source.setEnabled(false);
    },

    create_icon(source: Mesh): AbstractMesh {
        const icon = source.createInstance(String(source.instances.length));
        // A new vector for each icon, since effects change it in place.
        icon.instancedBuffers.a_offset = Vector2.FromArray(cellOffset(EMPTY_CELL));
        return icon;
    },

    create_progess: (source: Mesh, scene: StockScene): AbstractMesh =>
        CircleProgress.create(String(source.instances.length), scene),
};
