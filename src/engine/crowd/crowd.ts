import { Constants } from '@babylonjs/core/Engines/constants';
import { RawTexture } from '@babylonjs/core/Materials/Textures/rawTexture';
import type { Scene } from '@babylonjs/core/scene';
import { type PoseTable, TEXELS_PER_BONE } from './pose_table';

export const NO_CLIP = -1;

const crowds = new WeakMap<Scene, Crowd>();

/** What all people of one scene share: their poses, on the graphics card and here. */
export class Crowd {
    table?: PoseTable;
    texture?: RawTexture;
    /** Which clip each row of the table belongs to. */
    private clipOfRow = new Uint16Array(0);

    private constructor(private readonly scene: Scene) {}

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
        this.clipOfRow = new Uint16Array(table.poseRows);
        table.clips.forEach((clip, i) => {
            this.clipOfRow.fill(i, clip.first, clip.first + clip.count);
        });
        this.texture?.dispose();
        const texture = RawTexture.CreateRGBATexture(
            table.texels,
            table.bones.length * TEXELS_PER_BONE,
            table.poseRows + table.outfitRows,
            this.scene,
            false,
            false,
            Constants.TEXTURE_NEAREST_SAMPLINGMODE,
        );
        texture.wrapU = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        texture.wrapV = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        this.texture = texture;
    }

    clipAt(row: number): number {
        return this.clipOfRow[row | 0] ?? NO_CLIP;
    }
}
