import type { Effect } from '@babylonjs/core/Materials/effect';
import { Quaternion, Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import { BONE_LIMIT } from './body';
import { Crowd } from './crowd';
import { mixPose, POSE_VALUES, type PoseClip, shownAt } from './pose_table';

const FADE_MS = 150;
const pose = new Float32Array(POSE_VALUES);
const poseUniforms = new Float32Array((BONE_LIMIT * 2 + 1) * 4);

/** Node that follows the bone of the same name. Its children, such as a carried object, move with the bone. */
export class BoneNode extends TransformNode {
    constructor(name: string, rig: PersonRig) {
        super(name, rig.getScene());
        this.parent = rig;
        this.rotationQuaternion = new Quaternion();
    }
}

/**
 * Node between a person's root and mesh. Animation groups drive its property `crowdRow`, a row of the pose table with a
 * fraction, so speed, loops and end events work as for any model. A change of clip fades from the previous pose.
 */
export class PersonRig extends TransformNode {
    private readonly crowd = Crowd.of(this.getScene());
    private readonly anim = new Vector4(0, 0, 0, 0);
    /** Offset into looping clips, from 0 to 1. */
    private readonly phaseOffset = this.crowd.nextPhaseOffset();
    private row = 0;
    private clip?: PoseClip;
    private fadeFrom = 0;
    private fadeLeft = 0;
    private readonly boneNodes: BoneNode[] = [];

    get crowdRow(): number {
        return this.row;
    }

    set crowdRow(row: number) {
        const clip = this.crowd.clipAt(row);
        if (clip !== this.clip) {
            if (this.clip) {
                this.fadeFrom = Math.round(this.shownRow(this.row));
                this.fadeLeft = 1;
            }
            this.clip = clip;
        }
        this.row = row;
        this.showRow(this.shownRow(row));
        for (const node of this.boneNodes) if (node.getChildren().length) this.place(node);
    }

    /** Shows the pose of a row, interpolated if `shown` has a fraction. During a fade, `shown` is rounded instead. */
    showRow(shown: number): void {
        const whole = shown | 0;
        if (this.fadeLeft > 0) {
            this.fadeLeft = Math.max(0, this.fadeLeft - this.getScene().deltaTime / FADE_MS);
            this.setRows(this.fadeFrom, Math.round(shown), 1 - this.fadeLeft);
        } else {
            this.setRows(whole, whole === shown ? whole : whole + 1, shown - whole);
        }
    }

    private shownRow(row: number): number {
        const { clip } = this;
        if (!clip?.loops) return row;
        const span = clip.count - 1;
        return clip.first + ((row - clip.first + this.phaseOffset * span) % span);
    }

    private setRows(a: number, b: number, share: number): void {
        this.anim.x = a;
        this.anim.y = b;
        this.anim.z = share;
    }

    /** Whether lamps light this person by night. */
    set indoors(indoors: boolean) {
        this.anim.w = indoors ? 1 : 0;
    }

    /** Makes an instance of a person's mesh show the pose of this rig. */
    bindMesh(figure: AbstractMesh): void {
        if (this.crowd.hasGpuPoses) figure.instancedBuffers.crowdAnim = this.anim;
        else this.crowd.drawnSeparately.set(figure.getWorldMatrix(), this);
    }

    /** Sends the interpolated pose to the shader, for people that are drawn separately. */
    sendPose(effect: Effect): void {
        const { table } = this.crowd;
        if (!table) return;
        const { x, y, z, w } = this.anim;
        table.bones.forEach((_, bone) => {
            poseUniforms.set(mixPose(table, bone, x, y, z, pose), bone * POSE_VALUES);
        });
        poseUniforms.set(shownAt(table, z < 0.5 ? x : y), BONE_LIMIT * POSE_VALUES);
        effect.setFloat4('crowdAnim', x, y, z, w);
        effect.setFloatArray4('crowdPose', poseUniforms);
    }

    /** Returns the node that follows a bone, such as "holdR" (right hand). Undefined if the table has no such bone. */
    boneNode(bone: string): BoneNode | undefined {
        if (this.crowd.table?.bones.includes(bone) === false) return undefined;
        const known = this.boneNodes.find((node) => node.name === bone);
        if (known) return known;
        const node = new BoneNode(bone, this);
        this.boneNodes.push(node);
        this.place(node);
        return node;
    }

    private place(node: BoneNode): void {
        const { table } = this.crowd;
        const bone = table?.bones.indexOf(node.name) ?? -1;
        if (!table || bone < 0) return;
        mixPose(table, bone, this.anim.x, this.anim.y, this.anim.z, pose);
        node.rotationQuaternion!.set(pose[0], pose[1], pose[2], pose[3]);
        node.position.set(pose[4], pose[5], pose[6]);
    }

    /** Ignores `crowdRow`, which animations set: it doesn't move the rig, so the world matrix stays valid. */
    override markAsDirty(property?: string): Node {
        return property === 'crowdRow' ? this : super.markAsDirty(property);
    }

    /** Copies the rig without the mesh and the carried objects. */
    override clone(name: string, parent: Node | null): PersonRig {
        const copy = new PersonRig(name, this.getScene());
        copy.id = name;
        copy.parent = parent;
        copy.position.copyFrom(this.position);
        copy.scaling.copyFrom(this.scaling);
        copy.rotation.copyFrom(this.rotation);
        copy.rotationQuaternion = this.rotationQuaternion?.clone() ?? null;
        copy.metadata = this.metadata;
        return copy;
    }
}
