/*
 * Puts contact shadows under characters by drawing instances of one loaded mesh. `Init` has to
 * load that mesh first, and until then `create` returns undefined. `recycle` moves a shadow to a
 * pool, from which `create` takes one before it makes a new instance. Only meshes in the shared
 * mesh list are drawn, so a shadow is inserted there on creation and removed on recycling.
 */
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { createInstanceOf } from 'zu_babylon/render3d/instance_sources';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { NodeTools } from 'zu_babylon/scene_tool';
import type { NextId, Place } from './optimize_node';
import type { SceneMeshesOpt } from './scene_meshes_opt';

const LOAD_TIMEOUT_MS = 10_000;

/** Contact shadow on the ground below a character. All are instances of one mesh. */
export class NpcShadowModel {
    static Orignal?: Mesh;
    _uuid = 0;

    constructor(readonly mesh: InstancedMesh) {}

    /**
     * Loads the mesh of all shadows. Characters created before that get no shadow, so the school waits up to
     * `LOAD_TIMEOUT_MS` for it.
     */
    static Init(scene: SceneStruct): Promise<void> {
        const options = { fileName: 'npc_shadow', path: 'transparent/npc_shadow/' };
        const model = scene.insertMesh('npcshadow', options);
        // The inserted model only supplies the mesh for the instances, so it stays hidden itself.
        model.setEnabled(false);
        return new Promise((resolve) => {
            // Whichever comes first settles the promise, and the later `resolve` does nothing. A
            // load that ends after the timeout still sets `Orignal`, so characters created from
            // then on get a shadow.
            setTimeout(resolve, LOAD_TIMEOUT_MS);
            model.whenLoaded(({ rootImpl }) => {
                const [mesh] = rootImpl!.getChildMeshes() as InstancedMesh[];
                NpcShadowModel.Orignal = mesh.sourceMesh;
                mesh.sourceMesh.material?.freeze();
                resolve();
            });
        });
    }

    setEnabled(isEnabled: boolean): void {
        this.mesh.setEnabled(isEnabled);
    }
}

export class OptimizeNpcShadow {
    readonly npcShadowMap = new Map<string, NpcShadowModel>();
    readonly npcShadowPool: NpcShadowModel[] = [];

    constructor(
        private readonly meshList: SceneMeshesOpt,
        private readonly nextId: NextId,
    ) {}

    create(name: string, uname: string, { parent, position, rotation }: Place): number | undefined {
        const known = this.npcShadowMap.get(uname);
        // A duplicate name gets the number already given, whereas nodes and models return
        // undefined for one.
        if (known) {
            console.error('identical uname NpcShadowModel', known._uuid);
            return known._uuid;
        }
        const source = NpcShadowModel.Orignal;
        if (!source) return undefined;
        const shadow = this.npcShadowPool.pop() ?? new NpcShadowModel(createInstanceOf(source) as InstancedMesh);
        shadow._uuid = this.nextId();
        shadow.mesh.id = name;
        shadow.mesh.parent = parent ?? null;
        if (position) NodeTools.positNode(shadow.mesh, position);
        if (rotation) NodeTools.rotateNode(shadow.mesh, rotation);
        shadow.mesh.isPickable = false;
        // A shadow from the pool may have been disabled during its last use.
        shadow.setEnabled(true);
        this.meshList.insert(shadow.mesh);
        this.npcShadowMap.set(uname, shadow);
        return shadow._uuid;
    }

    find(uname: string): NpcShadowModel | undefined {
        const shadow = this.npcShadowMap.get(uname);
        if (!shadow) console.error(`no find uname: ${uname} npcShadow`);
        return shadow;
    }

    recycle(uname: string): void {
        // Unknown names are normal here and not logged, because `RecyclePool.recycleModel` also
        // passes the names of models and lights.
        const shadow = this.npcShadowMap.get(uname);
        if (!shadow) return;
        this.npcShadowMap.delete(uname);
        // Leaving the mesh list is what stops the drawing, as the mesh isn't disabled here.
        this.meshList.remove(shadow.mesh);
        shadow.mesh.parent = null;
        this.npcShadowPool.push(shadow);
    }
}
