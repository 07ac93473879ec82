export type Vec3 = readonly [number, number, number];

/** Joints with their parents, parents first. All builds of body share them; a build says where they lie when standing. */
export interface Skeleton {
    joints: { name: string; parent: string | null }[];
    /** A helper takes half of the bend at a joint; the ring of vertices there hangs on it and keeps the joint smooth. */
    helpers: { name: string; joint: string }[];
    builds: Record<string, Record<string, Vec3>>;
}

/** Angles in radians about x, y and z for the joints that turn, and how far the whole body is moved. */
export interface Pose {
    moved: [number, number, number];
    turns: Record<string, Vec3>;
}

export interface Clip {
    name: string;
    seconds: number;
    /** Sets the pose at a moment of the clip, from 0 to 1. A clip that loops has the same pose at both ends. */
    pose(phase: number, pose: Pose): void;
}

/** Parts in slot 0 are always drawn, those in slots 1 to 3 only on people who wear that variant. */
export const partOf = (slot: number, variant: number): number => slot * 32 + variant;

/** One mesh for all people of one hair style, in the standing pose. */
export interface Figure {
    name: string;
    build: string;
    positions: Float32Array;
    normals: Float32Array;
    indices: Uint16Array;
    /** Four bytes a vertex: bone, part, colour column, baked shade. */
    parts: Uint8Array;
}

export interface Person {
    /** The model's name, such as "mod_student01". */
    id: string;
    figure: string;
    /** A colour like "3E7BE6" for each column. */
    outfit: string[];
    /** The variants worn in slots 1, 2 and 3; 0 is none. */
    wears: [number, number, number];
}
