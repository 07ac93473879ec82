import '@babylonjs/core/Meshes/thinInstanceMesh';
import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';

const FLOATS = 16;

/** So far beyond the picture things are drawn, in units: a camera that moves less needs nothing new. */
const MARGIN = 3;

/** What the camera sees, in its own plane: left, right, low, high. */
type View = [left: number, right: number, low: number, high: number];

/** All things that are drawn from one source and stand still, as one mesh with a fixed list of places. */
class StillKind {
    readonly things = new Set<InstancedMesh>();
    private readonly carrier: Mesh;
    private places = new Float32Array(FLOATS * 8);

    constructor(private readonly source: Mesh) {
        const carrier = new Mesh(`${source.name}_still`, source.getScene());
        source.geometry?.applyToMesh(carrier);
        carrier.material = source.material;
        carrier.sideOrientation = source.sideOrientation;
        carrier.hasVertexAlpha = source.hasVertexAlpha;
        carrier.receiveShadows = source.receiveShadows;
        carrier.isPickable = false;
        // It reaches wherever its things stand, and they are chosen here.
        carrier.alwaysSelectAsActiveMesh = true;
        carrier.doNotSyncBoundingInfo = true;
        carrier.freezeWorldMatrix();
        carrier.thinInstanceSetBuffer('matrix', this.places, FLOATS, false);
        this.carrier = carrier;
    }

    /** Chooses what a view shows. Answers the mesh that draws it, if there is anything. */
    choose(axes: Float32Array, view: View): Mesh | undefined {
        this.makeRoom();
        let count = 0;
        for (const thing of this.things) {
            if (!thing.isEnabled() || !isSeen(thing, axes, view)) continue;
            thing.getWorldMatrix().copyToArray(this.places, count++ * FLOATS);
        }
        if (count === 0) return undefined;
        this.carrier.thinInstanceCount = count;
        this.carrier.thinInstanceBufferUpdated('matrix');
        this.carrier.receiveShadows = this.source.receiveShadows;
        return this.carrier;
    }

    private makeRoom(): void {
        if (this.things.size * FLOATS <= this.places.length) return;
        this.places = new Float32Array(this.things.size * FLOATS * 2);
        this.carrier.thinInstanceSetBuffer('matrix', this.places, FLOATS, false);
    }
}

function isSeen(thing: InstancedMesh, axes: Float32Array, [left, right, low, high]: View): boolean {
    const { centerWorld: c, extendSizeWorld: e } = thing.getBoundingInfo().boundingBox;
    const across = c.x * axes[0] + c.y * axes[1] + c.z * axes[2];
    const wide = e.x * Math.abs(axes[0]) + e.y * Math.abs(axes[1]) + e.z * Math.abs(axes[2]);
    if (across + wide < left || across - wide > right) return false;
    const up = c.x * axes[3] + c.y * axes[4] + c.z * axes[5];
    const tall = e.x * Math.abs(axes[3]) + e.y * Math.abs(axes[4]) + e.z * Math.abs(axes[5]);
    return up + tall >= low && up - tall <= high;
}

/**
 * Draws what never moves. Nothing is worked out for it in a picture like the last one: only when something comes or goes,
 * or the camera has moved on, the lists of places are written anew.
 */
export class StillMeshes {
    /** What draws the things that the camera sees now. */
    readonly carriers: AbstractMesh[] = [];
    private readonly kinds = new Map<Mesh, StillKind>();
    private isDirty = true;
    /** Right and up of the camera, and what it saw when the lists were written. */
    private readonly axes = new Float32Array(6);
    private readonly chosen: View = [0, 0, 0, 0];
    private readonly view: View = [0, 0, 0, 0];

    constructor(private readonly scene: Scene) {}

    add(thing: InstancedMesh): void {
        const { sourceMesh } = thing;
        let kind = this.kinds.get(sourceMesh);
        if (!kind) {
            kind = new StillKind(sourceMesh);
            this.kinds.set(sourceMesh, kind);
        }
        kind.things.add(thing);
        this.isDirty = true;
    }

    /** Answers whether it was one of them. */
    delete(thing: AbstractMesh): boolean {
        const wasThere = this.kinds.get((thing as InstancedMesh).sourceMesh)?.things.delete(thing as InstancedMesh);
        if (wasThere) this.isDirty = true;
        return !!wasThere;
    }

    has(thing: AbstractMesh): boolean {
        return !!this.kinds.get((thing as InstancedMesh).sourceMesh)?.things.has(thing as InstancedMesh);
    }

    /** Answers whether the carriers have changed since the last call. */
    update(): boolean {
        const camera = this.scene.activeCamera;
        if (!camera) return false;
        this.look(camera);
        const { view, chosen } = this;
        const isInside = view[0] >= chosen[0] && view[1] <= chosen[1] && view[2] >= chosen[2] && view[3] <= chosen[3];
        if (isInside && !this.isDirty) return false;
        this.isDirty = false;
        for (let i = 0; i < 4; i++) chosen[i] = view[i] + (i % 2 ? MARGIN : -MARGIN);
        this.carriers.length = 0;
        for (const kind of this.kinds.values()) {
            const carrier = kind.choose(this.axes, chosen);
            if (carrier) this.carriers.push(carrier);
        }
        return true;
    }

    private look(camera: Camera): void {
        const { m } = camera.computeWorldMatrix();
        const { axes, view } = this;
        for (let i = 0; i < 3; i++) {
            axes[i] = m[i];
            axes[3 + i] = m[4 + i];
        }
        const across = m[12] * axes[0] + m[13] * axes[1] + m[14] * axes[2];
        const up = m[12] * axes[3] + m[13] * axes[4] + m[14] * axes[5];
        view[0] = across + (camera.orthoLeft ?? 0);
        view[1] = across + (camera.orthoRight ?? 0);
        view[2] = up + (camera.orthoBottom ?? 0);
        view[3] = up + (camera.orthoTop ?? 0);
    }
}
