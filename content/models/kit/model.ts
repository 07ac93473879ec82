import type { Emitter } from 'zu_babylon/look/particles';
import type { Shape } from './shape';
import type { Vec } from './vector';

/**
 * Names of the scene's shared materials: solid, soft dark on the ground, light that adds up, the same only by night, and
 * the pictures of the icon atlas. PICTURE is a plain one whose picture the game puts in.
 */
export type Material = 'BASE' | 'PAD' | 'GLOW' | 'NIGHT' | 'eff_icon_mat' | 'PICTURE';

/** How surroundings darken a shape. */
export interface Shading {
    /** How far away something still takes light. */
    reach: number;
    strength: number;
    /** What full shade turns white into: never grey. */
    tint: Vec;
    /** Whether the ground below takes light too. */
    grounded: boolean;
}

export interface Copy {
    at: Vec;
    turn?: number;
    scale?: number | Vec;
}

export interface Part {
    name: string;
    shape?: Shape;
    material?: Material;
    /** Its material may change by itself, such as a glow that fades in: the game gets one for this model alone. */
    ownMaterial?: boolean;
    at?: Vec;
    /** Degrees about x, y and z. */
    turn?: Vec;
    scale?: Vec;
    /** Drawn at each of these places in one call. */
    copies?: Copy[];
    /** Meshes of one instance id share one source in the whole scene. */
    instanceID?: string;
    children?: Part[];
    /** Unshaded when absent. */
    shading?: Shading;
    /**
     * The camera never turns, so triangles that it can't see in any place where the model stands are left out. Not for
     * what moves.
     */
    still?: boolean;
}

export type Path = 'translation' | 'rotation' | 'scale';

export interface Track {
    part: string;
    path: Path;
    times: number[];
    /** Rotations are degrees about x, y and z. */
    values: Vec[];
}

export interface Clip {
    name: string;
    tracks: Track[];
}

export interface Model {
    parts: Part[];
    clips?: Clip[];
    /** They come from the model's root. */
    particles?: Emitter[];
}

export const furnitureShade: Shading = { reach: 0.5, strength: 0.85, tint: [0.62, 0.46, 0.48], grounded: true };
export const wallShade: Shading = { reach: 0.8, strength: 0.5, tint: [0.8, 0.64, 0.58], grounded: false };
export const leafShade: Shading = { reach: 0.8, strength: 0.62, tint: [0.42, 0.55, 0.6], grounded: true };
