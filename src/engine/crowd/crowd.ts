import { Constants } from '@babylonjs/core/Engines/constants';
import { RawTexture } from '@babylonjs/core/Materials/Textures/rawTexture';
import type { Matrix } from '@babylonjs/core/Maths/math.vector';
import type { Scene } from '@babylonjs/core/scene';
import type { PersonRig } from './person_rig';
import { type PoseClip, type PoseTable, texelsOf } from './pose_table';

const crowds = new WeakMap<Scene, Crowd>();

/** What all people of one scene share: their poses, on the graphics card and here. */
export class Crowd {
    table?: PoseTable;
    texture?: RawTexture;
    /**
     * Whether the graphics card reads the poses itself and draws all people of one looks at once. Some phones can't; there
     * each person is drawn alone, with a pose that is mixed on this side.
     */
    readonly isOnCard: boolean;
    /** Who is drawn alone, by the world matrix with which he is drawn. */
    readonly drawnAlone = new WeakMap<Matrix, PersonRig>();
    /** The clip that each row of the table belongs to. */
    private clipOfRow: PoseClip[] = [];
    private born = 0;

    private constructor(private readonly scene: Scene) {
        const { instancedArrays, maxVertexTextureImageUnits } = scene.getEngine().getCaps();
        this.isOnCard = instancedArrays && maxVertexTextureImageUnits > 0;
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
        if (!this.isOnCard) return;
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

    /** Spreads people evenly over 0 to 1, each far from those before, so that no two do the same at once. */
    nextShare(): number {
        return (this.born++ * 0.618034) % 1;
    }
}
