import type { Emitter } from 'zu_babylon/look/particles';
import type { Shape } from './shape';
import type { Vec } from './vector';

/**
 * Names of materials. BASE is solid, PAD a contact shadow on the ground, GLOW additive light, NIGHT additive light that
 * shows only at night, and `eff_icon_mat` has the icon atlas as its texture. The game sets the texture of PICTURE.
 */
export type Material = 'BASE' | 'PAD' | 'GLOW' | 'NIGHT' | 'eff_icon_mat' | 'PICTURE';

/** Baked ambient occlusion. Other shapes don't block light. */
export interface Shading {
    /** Maximum distance at which something still blocks light. */
    reach: number;
    strength: number;
    /** Colour of a white surface in full shade if `strength` is 1. Never grey. */
    tint: Vec;
    /** Whether the ground below blocks light too. */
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
    /**
     * Whether the model has its own copy of the material, so that the game can change it, as for a glow that fades in.
     */
    ownMaterial?: boolean;
    at?: Vec;
    /** Degrees about x, y and z. */
    turn?: Vec;
    scale?: Vec;
    /** Places of instances, which are drawn in one call. */
    copies?: Copy[];
    /** Meshes with the same id are instances of one mesh in the whole scene. */
    instanceID?: string;
    children?: Part[];
    shading?: Shading;
    /**
     * Whether to remove triangles that neither the sun nor the camera can see; the camera never turns. Must not be set
     * for parts that move.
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
    /** Particle emitters at the model's root. */
    particles?: Emitter[];
}

export const furnitureShade: Shading = { reach: 0.5, strength: 0.85, tint: [0.62, 0.46, 0.48], grounded: true };
export const wallShade: Shading = { reach: 0.8, strength: 0.5, tint: [0.8, 0.64, 0.58], grounded: false };
export const leafShade: Shading = { reach: 0.8, strength: 0.62, tint: [0.42, 0.55, 0.6], grounded: true };
