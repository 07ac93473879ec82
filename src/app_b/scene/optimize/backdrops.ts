import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import type { Engine } from '@babylonjs/core/Engines/engine';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Scene } from '@babylonjs/core/scene';
import { nightOf } from 'zu_babylon/look/light';
import { Backdrop } from './backdrop';
import type { StillMeshes } from './still_meshes';

const SOFTWARE = /swiftshader|llvmpipe|software|basic render/i;

const MARGIN = 0.25;
/** Number of frames without a change after which the static meshes are rendered more finely. */
const FRAMES_AT_REST = 8;
/** Screen height in pixels from which on the fine texture would take too long. */
const MAX_FINE_HEIGHT_PX = 1400;

/**
 * Whether WebGL runs without a GPU, but with the extensions that `Backdrop` needs. Each triangle costs time then, so
 * static meshes are rendered into a texture, which later frames reuse.
 */
function isSlow(scene: Scene): boolean {
    const engine = scene.getEngine() as Engine;
    const { renderer } = engine.getGlInfo();
    const { depthTextureExtension, fragmentDepthSupported } = engine.getCaps();
    return SOFTWARE.test(renderer) && depthTextureExtension && !!fragmentDepthSupported;
}

/** Textures of the static meshes: a wide one for a moving camera, and a fine one for a resting camera. */
export class Backdrops {
    private readonly wide: Backdrop;
    private readonly fine: Backdrop;
    private unchangedFrames = 0;
    /** Camera position (x, z), view size and darkness in the last frame. */
    private readonly last = [0, 0, 0, 0];

    static createFor(scene: Scene): Backdrops | undefined {
        return isSlow(scene) ? new Backdrops(scene) : undefined;
    }

    private constructor(private readonly scene: Scene) {
        this.wide = new Backdrop(scene, MARGIN, 1);
        this.fine = new Backdrop(scene, 0, 2);
    }

    /** Returns the mesh that shows the static meshes, or undefined while the texture can't be rendered. */
    choose(camera: FreeCamera, still: StillMeshes): AbstractMesh | undefined {
        const { wide, fine } = this;
        this.unchangedFrames = this.hasChanged(camera) || still.isDirty ? 0 : this.unchangedFrames + 1;
        if (
            still.isDirty ||
            !wide.covers(camera) ||
            (this.unchangedFrames === FRAMES_AT_REST && wide.isCoarseFor(camera))
        ) {
            fine.markOutdated();
            still.update(1 + 2 * MARGIN);
            return wide.draw(camera, still.carriers) ? wide.place(camera) : undefined;
        }
        if (fine.covers(camera)) return fine.place(camera);
        const isWorthIt =
            this.unchangedFrames > FRAMES_AT_REST && this.scene.getEngine().getRenderHeight() < MAX_FINE_HEIGHT_PX;
        return isWorthIt && fine.draw(camera, still.carriers) ? fine.place(camera) : wide.place(camera);
    }

    private hasChanged({ position, orthoTop }: FreeCamera): boolean {
        const { last } = this;
        const now = [position.x, position.z, orthoTop ?? 0, nightOf(this.scene)];
        const isOther = now.some((value, i) => value !== last[i]);
        now.forEach((value, i) => {
            last[i] = value;
        });
        return isOther;
    }
}
