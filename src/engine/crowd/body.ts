export type Vec3 = readonly [number, number, number];

/**
 * Hierarchy of joints, parents first. All body builds share it; `builds` has the positions of the joints in the
 * standing pose.
 */
export interface Skeleton {
    joints: { name: string; parent: string | null }[];
    /**
     * A helper bone takes half of a joint's rotation. The vertices at the joint are bound to the helper, so that the
     * bend is smooth.
     */
    helpers: { name: string; joint: string }[];
    builds: Record<string, Record<string, Vec3>>;
}

/** Maximum number of bones: without a pose texture, the whole pose must fit into the shader's uniforms. */
export const BONE_LIMIT = 24;

/**
 * Maximum number of variants per slot. A pose shows one variant of each slot, such as open or shut eyes, an empty hand
 * or a spoon. There are four slots, numbered from 1; vertices without a slot (0) are always drawn.
 */
const VARIANTS = 8;
export type Shown = [number, number, number, number];
/** Combines a slot and a variant into one number. */
export const showOf = (slot: number, variant: number): number => slot * VARIANTS + variant;

/** Rotation of joints in radians about x, y and z (`turns`), and translation of the whole body (`moved`). */
export interface Pose {
    moved: [number, number, number];
    turns: Record<string, Vec3>;
    /** The variant that each slot shows. */
    shown: Shown;
}

export const show = (pose: Pose, ...parts: number[]): void => {
    for (const part of parts) pose.shown[Math.floor(part / VARIANTS) - 1] = part % VARIANTS;
};

export interface Clip {
    seconds: number;
    /** Whether the clip repeats. Its first and last pose must then be equal. */
    loops: boolean;
    /** Stored poses per second. The poses between them are interpolated. */
    rate: number;
    /** Writes the pose at `phase`, which runs from 0 to 1. */
    pose(phase: number, pose: Pose): void;
}

/** Clips by name for one trade, such as teachers or cooks. */
export interface Movements {
    build: string;
    clips: Record<string, Clip>;
}

/** One person's mesh in the standing pose. */
export interface Figure {
    /** The model's name, such as "mod_student01". */
    id: string;
    build: string;
    moves: string;
    positions: Float32Array;
    normals: Float32Array;
    /** Red, green and blue byte of each vertex. */
    colours: Uint8Array;
    /** Two bytes per vertex: its bone, and with which variant it is shown (see `showOf`). */
    parts: Uint8Array;
    indices: Uint16Array;
}
