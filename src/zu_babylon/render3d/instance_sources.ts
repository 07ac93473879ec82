import { Constants } from '@babylonjs/core/Engines/constants';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene as StockScene } from '@babylonjs/core/scene';
import { Scene } from './scene';

interface Source {
    mesh: Mesh;
    ready: Promise<unknown>;
}

const sources = new WeakMap<StockScene, Map<string, Source>>();

/**
 * Marks a source as loading until it has a geometry. Otherwise, a frame rendered before that could leave the source
 * marked as active, and the engine would never draw its instances.
 */
function keepBackUntilReady({ mesh, ready }: Source): Source {
    mesh.delayLoadState = Constants.DELAYLOADSTATE_LOADING;
    const show = () => {
        mesh.delayLoadState = Constants.DELAYLOADSTATE_LOADED;
    };
    return { mesh, ready: ready.then(show) };
}

/** Returns the hidden source mesh of all instances with this id in a scene. Creates it if it doesn't exist. */
export const instanceSource = (scene: StockScene, instanceID: string, make: () => Source): Source => {
    let ofScene = sources.get(scene);
    if (!ofScene) {
        ofScene = new Map();
        sources.set(scene, ofScene);
    }
    let source = ofScene.get(instanceID);
    if (!source) {
        source = keepBackUntilReady(make());
        source.mesh.metadata = { ...source.mesh.metadata, instanceID };
        source.mesh.setEnabled(false);
        ofScene.set(instanceID, source);
        Scene.ZURecordInstancedSource?.(source.mesh, scene);
    }
    return source;
};

export const createInstanceOf = (source: Mesh): AbstractMesh =>
    Scene.ZUCreateInstancedMesh?.(source, source.getScene()) ??
    source.createInstance(`${source.name}-instance-${source.instances.length}`);

/** Called when a mesh has lost its last instance. Disposes the mesh if `instanceSource` has created it. */
export const releaseSource = (mesh: Mesh): void => {
    const ofScene = sources.get(mesh.getScene());
    const instanceID = mesh.metadata?.instanceID;
    if (ofScene?.get(instanceID)?.mesh !== mesh) return;
    ofScene.delete(instanceID);
    mesh.dispose();
};
