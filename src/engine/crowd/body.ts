export type Vec3 = readonly [number, number, number];

/** Joints with their parents, parents first. All builds of body share them; a build says where they lie when standing. */
export interface Skeleton {
    joints: { name: string; parent: string | null }[];
    /** A helper takes half of the bend at a joint; the ring of vertices there hangs on it and keeps the joint smooth. */
    helpers: { name: string; joint: string }[];
    builds: Record<string, Record<string, Vec3>>;
}

/** Phones that can't read the poses from a texture have room for so many. */
export const BONE_LIMIT = 24;

/**
 * Some parts come in variants, of which a pose shows one: open and shut eyes, an empty hand or a spoon. There are four
 * slots of them, from 1; what has no slot is always drawn.
 */
const VARIANTS = 8;
export type Shown = [number, number, number, number];
export const showOf = (slot: number, variant: number): number => slot * VARIANTS + variant;

/** Angles in radians about x, y and z for the joints that turn, and how far the whole body is moved. */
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
    /** Goes on from its beginning, so it has the same pose at both ends. */
    loops: boolean;
    /** Poses that are kept for each second; those between are mixed. */
    rate: number;
    /** Sets the pose at a moment of the clip, from 0 to 1. */
    pose(phase: number, pose: Pose): void;
}

/** What people of one trade do, by name. */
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
    /** Three bytes a vertex. */
    colours: Uint8Array;
    /** Two bytes a vertex: its bone, and when it is shown. */
    parts: Uint8Array;
    indices: Uint16Array;
}
