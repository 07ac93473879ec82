import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { DirectionalLight } from '@babylonjs/core/Lights/directionalLight';
import type { ShadowGenerator } from '@babylonjs/core/Lights/Shadows/shadowGenerator';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';

type Vector = [number, number, number];
/** A place on the ground. */
type Spot = [x: number, z: number];

/** What an orthographic view covers on the ground. */
interface Quad {
    centre: Spot;
    /** Left top, left bottom, right bottom, right top. */
    corners: Spot[];
}

/** People have shadows of their own, and lights cast none. */
const CASTS_NONE = /mod|lightshadow|roleshadow|efflight/;

/** The shadow square reaches so far beyond what the camera sees, that it need not follow each small move. */
const MARGIN = 1.5;

/** Meshes that cast a shadow where the square is, and those that always do. */
const deltaMeshes = new Set<AbstractMesh>();
const mustMeshes = new Set<AbstractMesh>();
let isDirty = false;

/** Keeps the one shadow map over the part of the ground that the camera sees, and draws it only when that changes. */
export const OrthCameraAndDirectLightShadowOptimize = {
    doOptimize(camera: Camera, light: DirectionalLight, _unused: unknown, generator: ShadowGenerator) {
        const [halfWidth, halfHeight] = halfSizes(camera);
        light.autoUpdateExtends = false;
        light.shadowFrustumSize = 2 * Math.max(halfWidth, halfHeight);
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

    /** Meshes have come or gone. */
    dirty() {
        isDirty = true;
    },
};

function follow(camera: Camera, light: DirectionalLight, generator: ShadowGenerator) {
    const seen = cameraQuad(camera);
    const lit = lightQuad(light);
    if (!isDirty && seen.corners.every((corner) => contains(lit, corner))) return;
    isDirty = false;
    const [halfWidth, halfHeight] = halfSizes(camera);
    light.shadowFrustumSize = MARGIN * Math.hypot(halfWidth, halfHeight) * 2;
    const [x, z] = seen.centre;
    const holder = light.parent as TransformNode | null;
    holder?.setAbsolutePosition(light.position.clone().set(x, 0, z));
    holder?.computeWorldMatrix(true);
    const map = generator.getShadowMap();
    if (!map) return;
    const square = lightQuad(light);
    map.renderList = [...mustMeshes, ...[...deltaMeshes].filter((mesh) => touches(square, mesh))];
    map.refreshRate = 0;
}

function halfSizes({ orthoLeft, orthoRight, orthoTop, orthoBottom }: Camera): [number, number] {
    return [((orthoRight ?? 0) - (orthoLeft ?? 0)) / 2, ((orthoTop ?? 0) - (orthoBottom ?? 0)) / 2];
}

function cameraQuad(camera: Camera): Quad {
    const { m } = camera.computeWorldMatrix();
    const [halfWidth, halfHeight] = halfSizes(camera);
    const axis = (row: number): Vector => [m[row * 4], m[row * 4 + 1], m[row * 4 + 2]];
    return project(axis(3), axis(0), axis(1), axis(2), halfWidth, halfHeight);
}

/** The square lies across the light, with two of its sides level. */
function lightQuad(light: DirectionalLight): Quad {
    const { m } = light.computeWorldMatrix(true);
    const { x, y, z } = light.direction;
    const turn = (k: number) => x * m[k] + y * m[4 + k] + z * m[8 + k];
    const ahead: Vector = [turn(0), turn(1), turn(2)];
    const level = Math.hypot(ahead[0], ahead[2]);
    const right: Vector = level > 0 ? [ahead[2] / level, 0, -ahead[0] / level] : [1, 0, 0];
    const length = Math.hypot(...ahead);
    const up: Vector = [
        (ahead[1] * right[2]) / length,
        (ahead[2] * right[0] - ahead[0] * right[2]) / length,
        (-ahead[1] * right[0]) / length,
    ];
    const half = light.shadowFrustumSize / 2;
    return project([m[12], m[13], m[14]], right, up, ahead, half, half);
}

/** Throws a rectangle onto the ground. One that is seen edge-on stays where it is. */
function project(
    centre: Vector,
    right: Vector,
    up: Vector,
    ahead: Vector,
    halfWidth: number,
    halfHeight: number,
): Quad {
    const at = (across: number, along: number): Spot => {
        const [x, y, z] = centre.map((value, k) => value + across * right[k] + along * up[k]);
        const way = ahead[1] === 0 ? 0 : -y / ahead[1];
        return [x + way * ahead[0], z + way * ahead[2]];
    };
    return {
        centre: at(0, 0),
        corners: [
            at(-halfWidth, halfHeight),
            at(-halfWidth, -halfHeight),
            at(halfWidth, -halfHeight),
            at(halfWidth, halfHeight),
        ],
    };
}

/** A point on the border is outside. */
function contains({ corners }: Quad, [x, z]: Spot): boolean {
    const sides = corners.map(([x0, z0], i) => {
        const [x1, z1] = corners[(i + 1) % corners.length];
        return (x1 - x0) * (z - z0) - (z1 - z0) * (x - x0);
    });
    return sides.every((side) => side > 0) || sides.every((side) => side < 0);
}

/** Whether a corner of the mesh's footprint lies within the bounds of the square. */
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
