import { Quaternion, Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import { Crowd, NO_CLIP } from './crowd';
import { mixPose, POSE_VALUES } from './pose_table';

const FADE_MILLISECONDS = 150;
const pose = new Float32Array(POSE_VALUES);

/** Follows the bone of its name; what hangs on it is in the hand, on the head, and so on. */
export class BoneNode extends TransformNode {
    constructor(name: string, rig: PersonRig) {
        super(name, rig.getScene());
        this.parent = rig;
        this.rotationQuaternion = new Quaternion();
    }
}

/**
 * The node between a person's root and figure. Animations drive its one number `crowdRow`, a row of the pose table with
 * a fraction, so speed, loops and ends are those of any animation group. A change of clip fades from the pose that was.
 */
export class PersonRig extends TransformNode {
    private readonly crowd = Crowd.of(this.getScene());
    private readonly anim = new Vector4(0, 0, 0, 0);
    private readonly dress = new Vector4(0, 0, 0, 0);
    private row = 0;
    private clip = NO_CLIP;
    private fadeFrom = 0;
    private fadeLeft = 0;
    private readonly boneNodes: BoneNode[] = [];

    get crowdRow(): number {
        return this.row;
    }

    set crowdRow(row: number) {
        const clip = this.crowd.clipAt(row);
        if (clip !== this.clip) {
            if (this.clip !== NO_CLIP) {
                this.fadeFrom = Math.round(this.row);
                this.fadeLeft = 1;
            }
            this.clip = clip;
        }
        this.row = row;
        const whole = row | 0;
        if (this.fadeLeft > 0) {
            this.fadeLeft = Math.max(0, this.fadeLeft - this.getScene().deltaTime / FADE_MILLISECONDS);
            this.setRows(this.fadeFrom, Math.round(row), 1 - this.fadeLeft);
        } else {
            this.setRows(whole, whole === row ? whole : whole + 1, row - whole);
        }
        for (const node of this.boneNodes) if (node.getChildren().length) this.place(node);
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

    /** The outfit's row in the pose table, and the variants worn in slots 1, 2 and 3. */
    set look(look: readonly number[]) {
        this.dress.set(look[0], look[1], look[2], look[3]);
    }

    /** Lets this rig dress and move an instance of a figure. */
    wear(figure: AbstractMesh): void {
        figure.instancedBuffers.crowdAnim = this.anim;
        figure.instancedBuffers.crowdLook = this.dress;
    }

    /** The node that follows a bone, for example "hold", the right hand. */
    boneNode(bone: string): BoneNode {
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

    /** An animation marks its target each frame; a new row moves no node, so matrices stay as they are. */
    override markAsDirty(property?: string): Node {
        return property === 'crowdRow' ? this : super.markAsDirty(property);
    }

    /** Another person of the same looks. The figure and what this one carries stay here. */
    override clone(name: string, parent: Node | null): PersonRig {
        const copy = new PersonRig(name, this.getScene());
        copy.id = name;
        copy.parent = parent;
        copy.position.copyFrom(this.position);
        copy.scaling.copyFrom(this.scaling);
        copy.rotation.copyFrom(this.rotation);
        copy.rotationQuaternion = this.rotationQuaternion?.clone() ?? null;
        copy.metadata = this.metadata;
        copy.dress.copyFrom(this.dress);
        return copy;
    }
}
