import '@babylonjs/core/Meshes/thinInstanceMesh';
import type { Matrix } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { Geometry } from '@babylonjs/core/Meshes/geometry';
import { Mesh } from '@babylonjs/core/Meshes/mesh';

const FLOATS = 16;

/** Rectangle in the camera's plane. Its limits are positions along `axes`, in world units. */
export interface View {
    /** The camera's right and up vectors. */
    axes: Float32Array;
    left: number;
    right: number;
    low: number;
    high: number;
}

/** World matrix of an instance, with the centre and half the size of its bounding box. */
interface Place {
    matrix: Matrix;
    middle: [x: number, y: number, z: number];
    half: [x: number, y: number, z: number];
}

/** Shares the source's vertex buffers with the carrier, which gets its own instance buffers. */
function shareVertices({ geometry }: Mesh, carrier: Mesh): void {
    const own = new Geometry(`${carrier.name}_geometry`, carrier.getScene());
    for (const [kind, buffer] of Object.entries(geometry?.getVertexBuffers() ?? {})) {
        if (!kind.startsWith('world')) own.setVerticesBuffer(buffer, geometry!.getTotalVertices());
    }
    own.setIndices(geometry?.getIndices() ?? []);
    own.applyToMesh(carrier);
}

function boxAt(matrix: Matrix, { geometry }: Mesh): Place {
    const { minimum: low, maximum: high } = geometry!.extend;
    const { m } = matrix;
    const centre = [(low.x + high.x) / 2, (low.y + high.y) / 2, (low.z + high.z) / 2];
    const size = [(high.x - low.x) / 2, (high.y - low.y) / 2, (high.z - low.z) / 2];
    const along = (axis: number) => {
        const turned = centre.reduce((sum, value, i) => sum + value * m[i * 4 + axis], m[12 + axis]);
        return [turned, size.reduce((sum, value, i) => sum + value * Math.abs(m[i * 4 + axis]), 0)];
    };
    const [x, y, z] = [along(0), along(1), along(2)];
    return { matrix, middle: [x[0], y[0], z[0]], half: [x[1], y[1], z[1]] };
}

function isSeen({ middle: c, half: e }: Place, { axes: a, left, right, low, high }: View): boolean {
    const across = c[0] * a[0] + c[1] * a[1] + c[2] * a[2];
    const wide = e[0] * Math.abs(a[0]) + e[1] * Math.abs(a[1]) + e[2] * Math.abs(a[2]);
    if (across + wide < left || across - wide > right) return false;
    const up = c[0] * a[3] + c[1] * a[4] + c[2] * a[5];
    const tall = e[0] * Math.abs(a[3]) + e[1] * Math.abs(a[4]) + e[2] * Math.abs(a[5]);
    return up + tall >= low && up - tall <= high;
}

/** Static meshes of the same shape, drawn in one call. Only the instances in view are drawn. */
export class StillKind {
    private readonly places = new Map<AbstractMesh, Place[]>();
    private readonly carrier: Mesh;
    private matrices = new Float32Array(FLOATS * 8);
    /** The array that the GPU buffer was created for. */
    private uploaded?: Float32Array;

    constructor(private readonly source: Mesh) {
        const carrier = new Mesh(`${source.name}_still`, source.getScene());
        shareVertices(source, carrier);
        carrier.material = source.material;
        carrier.sideOrientation = source.sideOrientation;
        carrier.hasVertexAlpha = source.hasVertexAlpha;
        carrier.isPickable = false;
        // The 3D engine must not cull the mesh as a whole: `choose` selects its instances.
        carrier.alwaysSelectAsActiveMesh = true;
        carrier.doNotSyncBoundingInfo = true;
        carrier.freezeWorldMatrix();
        this.carrier = carrier;
    }

    add(mesh: AbstractMesh): void {
        const world = mesh.computeWorldMatrix(true).clone();
        const own = mesh instanceof Mesh && mesh.hasThinInstances ? mesh.thinInstanceGetWorldMatrices() : undefined;
        const matrices = own?.map((matrix) => matrix.multiply(world)) ?? [world];
        this.places.set(
            mesh,
            matrices.map((matrix) => boxAt(matrix, this.source)),
        );
    }

    has(mesh: AbstractMesh): boolean {
        return this.places.has(mesh);
    }

    delete(mesh: AbstractMesh): boolean {
        return this.places.delete(mesh);
    }

    /** Selects the instances in view. Returns the mesh that draws them, or undefined if there are none. */
    choose(view: View): Mesh | undefined {
        let count = 0;
        for (const [mesh, places] of this.places) {
            if (!mesh.isEnabled()) continue;
            for (const place of places) {
                if (!isSeen(place, view)) continue;
                this.ensureCapacity(count);
                place.matrix.copyToArray(this.matrices, count++ * FLOATS);
            }
        }
        if (count === 0) return undefined;
        const { carrier } = this;
        if (this.matrices !== this.uploaded) {
            this.uploaded = this.matrices;
            carrier.thinInstanceSetBuffer('matrix', this.matrices, FLOATS, false);
        }
        carrier.thinInstanceCount = count;
        carrier.thinInstanceBufferUpdated('matrix');
        carrier.receiveShadows = this.source.receiveShadows;
        return carrier;
    }

    private ensureCapacity(count: number): void {
        if ((count + 1) * FLOATS <= this.matrices.length) return;
        const larger = new Float32Array(this.matrices.length * 2);
        larger.set(this.matrices);
        this.matrices = larger;
    }
}
