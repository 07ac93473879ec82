import { Constants } from '@babylonjs/core/Engines/constants';
import { RawTexture } from '@babylonjs/core/Materials/Textures/rawTexture';
import type { Matrix } from '@babylonjs/core/Maths/math.vector';
import type { Scene } from '@babylonjs/core/scene';
import type { PersonRig } from './person_rig';
import { type PoseClip, type PoseTable, texelsOf } from './pose_table';

const crowds = new WeakMap<Scene, Crowd>();

/** Pose table that all people of a scene share, in memory and, if `hasGpuPoses`, as a texture. */
export class Crowd {
    table?: PoseTable;
    texture?: RawTexture;
    /**
     * Whether the vertex shader reads the poses from a texture, so that all people with the same looks are drawn in one
     * call. If false, each person is drawn separately, with a pose interpolated on the CPU.
     */
    readonly hasGpuPoses: boolean;
    /** Rigs of the people that are drawn separately. The key is the world matrix of their mesh. */
    readonly drawnSeparately = new WeakMap<Matrix, PersonRig>();
    /** The clip that each row of the table belongs to. */
    private clipOfRow: PoseClip[] = [];
    private created = 0;

    private constructor(private readonly scene: Scene) {
        const { instancedArrays, maxVertexTextureImageUnits } = scene.getEngine().getCaps();
        this.hasGpuPoses = instancedArrays && maxVertexTextureImageUnits > 0;
    }

    static of(scene: Scene): Crowd {
        let crowd = crowds.get(scene);
        if (!crowd) {
            crowd = new Crowd(scene);
            crowds.set(scene, crowd);
        }
        return crowd;
    }

    usePoses(table: PoseTable): void {
        this.table = table;
        this.clipOfRow = new Array(table.rows);
        for (const clip of table.clips) this.clipOfRow.fill(clip, clip.first, clip.first + clip.count);
        this.texture?.dispose();
        this.texture = undefined;
        if (!this.hasGpuPoses) return;
        const texture = RawTexture.CreateRGBATexture(
            table.texels,
            texelsOf(table.bones.length),
            table.rows,
            this.scene,
            false,
            false,
            Constants.TEXTURE_NEAREST_SAMPLINGMODE,
        );
        texture.wrapU = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        texture.wrapV = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        this.texture = texture;
    }

    clipAt(row: number): PoseClip | undefined {
        return this.clipOfRow[row | 0];
    }

    /**
     * Returns an offset into looping clips, from 0 to 1. Successive offsets are far apart, so that people don't move in
     * step.
     */
    nextPhaseOffset(): number {
        return (this.created++ * 0.618034) % 1;
    }
}
