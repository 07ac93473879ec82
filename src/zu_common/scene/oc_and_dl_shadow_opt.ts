import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { DirectionalLight } from '@babylonjs/core/Lights/directionalLight';
import type { ShadowGenerator } from '@babylonjs/core/Lights/Shadows/shadowGenerator';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';

type Vector = [number, number, number];
type GroundPoint = [x: number, z: number];

/** A rectangle that was projected onto the ground. */
class Quad {
    readonly centre: GroundPoint = [0, 0];
    /** Top left, bottom left, bottom right, top right. */
    readonly corners: GroundPoint[] = [
        [0, 0],
        [0, 0],
        [0, 0],
        [0, 0],
    ];
}

/** Meshes without a shadow in the shadow map: characters have their own, and lights cast none. */
const CASTS_NONE = /mod|lightshadow|roleshadow|efflight/;

/**
 * Size of the shadow square relative to the diagonal of the view. Larger than the view, so that it needn't follow each
 * small camera movement.
 */
const MARGIN = 1.5;

/** Meshes that cast a shadow while they are in the shadow square. */
const deltaMeshes = new Set<AbstractMesh>();
/** Meshes that always cast a shadow. */
const mustMeshes = new Set<AbstractMesh>();
let isDirty = false;

/** The area of the ground that the camera sees. */
const viewArea = new Quad();
/** The area of the ground that the shadow square covers. */
const shadowArea = new Quad();

// Input of `project`: centre and axes of a rectangle, and the direction in which it is projected onto the ground.
const middle: Vector = [0, 0, 0];
const right: Vector = [0, 0, 0];
const up: Vector = [0, 0, 0];
const ahead: Vector = [0, 0, 0];

/**
 * Keeps the shadow map over the part of the ground that the camera sees, and renders it only when this part is no
 * longer covered or after a call of `dirty`.
 */
export const OrthCameraAndDirectLightShadowOptimize = {
    doOptimize(camera: Camera, light: DirectionalLight, _unused: unknown, generator: ShadowGenerator) {
        light.autoUpdateExtends = false;
        light.shadowFrustumSize = 2 * Math.max(halfWidthOf(camera), halfHeightOf(camera));
        camera.getScene().onBeforeRenderObservable.add(() => follow(camera, light, generator));
    },

    addDeltaMesh(mesh: AbstractMesh) {
        if (!CASTS_NONE.test(mesh.id)) deltaMeshes.add(mesh);
    },

    addMustMesh(mesh: AbstractMesh) {
        if (!CASTS_NONE.test(mesh.id)) mustMeshes.add(mesh);
    },

    removeMesh(mesh: AbstractMesh) {
        deltaMeshes.delete(mesh);
        mustMeshes.delete(mesh);
    },

    /** Must be called after meshes were added or removed. */
    dirty() {
        isDirty = true;
    },
};

function follow(camera: Camera, light: DirectionalLight, generator: ShadowGenerator) {
    projectCamera(camera);
    projectLight(light);
    if (!isDirty && isViewCovered()) return;
    isDirty = false;
    light.shadowFrustumSize = MARGIN * Math.hypot(halfWidthOf(camera), halfHeightOf(camera)) * 2;
    const [x, z] = viewArea.centre;
    const holder = light.parent as TransformNode | null;
    holder?.setAbsolutePosition(light.position.clone().set(x, 0, z));
    holder?.computeWorldMatrix(true);
    const map = generator.getShadowMap();
    if (!map) return;
    projectLight(light);
    map.renderList = [...mustMeshes, ...[...deltaMeshes].filter((mesh) => touches(shadowArea, mesh))];
    map.refreshRate = 0;
}

function halfWidthOf({ orthoLeft, orthoRight }: Camera): number {
    return ((orthoRight ?? 0) - (orthoLeft ?? 0)) / 2;
}

function halfHeightOf({ orthoTop, orthoBottom }: Camera): number {
    return ((orthoTop ?? 0) - (orthoBottom ?? 0)) / 2;
}

function projectCamera(camera: Camera) {
    const { m } = camera.computeWorldMatrix();
    for (let k = 0; k < 3; k++) {
        right[k] = m[k];
        up[k] = m[4 + k];
        ahead[k] = m[8 + k];
        middle[k] = m[12 + k];
    }
    project(halfWidthOf(camera), halfHeightOf(camera), viewArea);
}

/**
 * Projects the shadow square onto the ground. The square is perpendicular to the light, and two of its sides are
 * horizontal.
 */
function projectLight(light: DirectionalLight) {
    const { m } = light.computeWorldMatrix(true);
    const { x, y, z } = light.direction;
    for (let k = 0; k < 3; k++) {
        ahead[k] = x * m[k] + y * m[4 + k] + z * m[8 + k];
        middle[k] = m[12 + k];
    }
    const level = Math.sqrt(ahead[0] ** 2 + ahead[2] ** 2);
    right[0] = level > 0 ? ahead[2] / level : 1;
    right[1] = 0;
    right[2] = level > 0 ? -ahead[0] / level : 0;
    const length = Math.sqrt(level ** 2 + ahead[1] ** 2);
    up[0] = (ahead[1] * right[2]) / length;
    up[1] = (ahead[2] * right[0] - ahead[0] * right[2]) / length;
    up[2] = (-ahead[1] * right[0]) / length;
    const half = light.shadowFrustumSize / 2;
    project(half, half, shadowArea);
}

function project(halfWidth: number, halfHeight: number, { centre, corners }: Quad) {
    projectPoint(0, 0, centre);
    projectPoint(-halfWidth, halfHeight, corners[0]);
    projectPoint(-halfWidth, -halfHeight, corners[1]);
    projectPoint(halfWidth, -halfHeight, corners[2]);
    projectPoint(halfWidth, halfHeight, corners[3]);
}

/** Projects a point of the rectangle onto the ground along `ahead`, or vertically if `ahead` is horizontal. */
function projectPoint(across: number, along: number, out: GroundPoint) {
    const height = middle[1] + across * right[1] + along * up[1];
    const distance = ahead[1] === 0 ? 0 : -height / ahead[1];
    out[0] = middle[0] + across * right[0] + along * up[0] + distance * ahead[0];
    out[1] = middle[2] + across * right[2] + along * up[2] + distance * ahead[2];
}

/** Whether the shadow square covers all the ground that the camera sees. */
function isViewCovered(): boolean {
    for (const corner of viewArea.corners) if (!contains(shadowArea, corner)) return false;
    return true;
}

/** Whether a point lies inside the area. A point on the border counts as outside. */
function contains({ corners }: Quad, point: GroundPoint): boolean {
    let turns = 0;
    for (let i = 0; i < 4; i++) {
        const from = corners[i];
        const to = corners[(i + 1) % 4];
        turns += Math.sign((to[0] - from[0]) * (point[1] - from[1]) - (to[1] - from[1]) * (point[0] - from[0]));
    }
    return Math.abs(turns) === 4;
}

/** Whether a corner of the mesh's footprint lies in the bounding box of the area. True for a mesh without bounds. */
function touches({ corners }: Quad, mesh: AbstractMesh): boolean {
    if (!mesh.hasBoundingInfo) return true;
    const { centerWorld, extendSizeWorld } = mesh.getBoundingInfo().boundingBox;
    const within = (values: number[], value: number) => value >= Math.min(...values) && value <= Math.max(...values);
    const reaches = (k: 0 | 1, centre: number, extent: number) => {
        const values = corners.map((corner) => corner[k]);
        return within(values, centre - extent) || within(values, centre + extent);
    };
    return reaches(0, centerWorld.x, extendSizeWorld.x) && reaches(1, centerWorld.z, extendSizeWorld.z);
}
