/*
 * Builds Babylon particle systems from plain descriptions in a root node's metadata. Each
 * description becomes one system that emits from that root. Its sprite is computed pixel by pixel
 * from a small function, and the texture is kept per scene, so that systems with the same sprite
 * share it. The sprite holds a grey shade, which the colour gradient of the system tints.
 */
import { Constants } from '@babylonjs/core/Engines/constants';
import { RawTexture } from '@babylonjs/core/Materials/Textures/rawTexture';
import { Color4 } from '@babylonjs/core/Maths/math.color';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { IParticleSystem } from '@babylonjs/core/Particles/IParticleSystem';
import { ParticleSystem } from '@babylonjs/core/Particles/particleSystem';
import type { Scene } from '@babylonjs/core/scene';

type Range = [from: number, to: number];
type Xyz = [x: number, y: number, z: number];
/**
 * Light is relative to a normal brightness of 1 and may exceed it; alpha goes from 0 to 1.
 */
type Sprite = (x: number, y: number) => [light: number, alpha: number];

/** A particle emitter, as described in an effect's file. */
export interface Emitter {
    sprite: keyof typeof sprites;
    color: string;
    /** Number of particles: emitted at the same time (`burst`) or per second (`rate`). */
    burst?: number;
    rate?: number;
    /** Duration of the emission in seconds; 0 if it never ends. */
    lasts: number;
    life: Range;
    size: Range;
    speed: Range;
    directions: [Xyz, Xyz];
    /** Centre of the emission box relative to the effect's root, and half of the box's size (`room`). */
    at?: Xyz;
    room?: Xyz;
    gravity?: number;
    spin?: Range;
}

const SPRITE_SIZE = 32;
/**
 * Falls from 1 to 0 within one pixel (2 / 32 units) before the edge: with edge 0.96, the result is
 * 1 up to 0.8975 and 0 from 0.96.
 */
const smooth = (edge: number, value: number) => Math.min(1, Math.max(0, (edge - value) * (SPRITE_SIZE / 2)));

/** Sprites as functions of x and y, from -1 to 1. */
const sprites = {
    coin: (x, y) => {
        const r = Math.hypot(x, y);
        const rim = r > 0.72 ? 0.8 : 1;
        const shine = Math.hypot(x + 0.28, y + 0.3) < 0.2 ? 1.25 : 1;
        return [rim * shine, smooth(0.96, r)];
    },
    paper: (x, y) => [1 - 0.15 * Math.abs(x), smooth(0.5, Math.abs(x)) * smooth(0.95, Math.abs(y))],
    puff: (x, y) => {
        const r = Math.hypot(x, y);
        return [1 - 0.12 * Math.max(0, y), Math.max(0, 1 - r) ** 0.6 * smooth(0.98, r)];
    },
} satisfies Record<string, Sprite>;

const textures = new WeakMap<Scene, Map<string, RawTexture>>();

const textureOf = (sprite: Emitter['sprite'], scene: Scene): RawTexture => {
    const made = textures.get(scene) ?? new Map<string, RawTexture>();
    textures.set(scene, made);
    const known = made.get(sprite);
    if (known) return known;
    const pixels = new Uint8Array(SPRITE_SIZE * SPRITE_SIZE * 4);
    for (let i = 0; i < SPRITE_SIZE * SPRITE_SIZE; i++) {
        // Samples the centre of each pixel: column 0 becomes -0.96875 and column 31 becomes
        // 0.96875.
        const [x, y] = [i % SPRITE_SIZE, Math.floor(i / SPRITE_SIZE)].map((at) => ((at + 0.5) / SPRITE_SIZE) * 2 - 1);
        const [light, alpha] = sprites[sprite](x, y);
        // Normal light is stored as 205, which leaves headroom for highlights: the coin's shine of
        // 1.25 gives 256.25 and is capped at 255.
        pixels.fill(Math.min(255, light * 205), i * 4, i * 4 + 3);
        pixels[i * 4 + 3] = alpha * 255;
    }
    const texture = RawTexture.CreateRGBATexture(
        pixels,
        SPRITE_SIZE,
        SPRITE_SIZE,
        scene,
        false,
        false,
        Constants.TEXTURE_BILINEAR_SAMPLINGMODE,
    );
    made.set(sprite, texture);
    return texture;
};

const createSystem = (name: string, emitter: Emitter, root: TransformNode): ParticleSystem => {
    const {
        sprite,
        color,
        burst,
        rate = 0,
        lasts,
        life,
        size,
        speed,
        directions,
        at = [0, 0, 0],
        room = [0, 0, 0],
        gravity = 0,
        spin,
    } = emitter;
    const scene = root.getScene();
    // With a steady rate, the capacity covers the particles that can be alive together: rate 10
    // and a life of up to 2 seconds give 21.
    const system = new ParticleSystem(name, burst ?? Math.ceil(rate * life[1]) + 1, scene);
    system.particleTexture = textureOf(sprite, scene);
    // Babylon's type asks for a mesh or a position, but the root is a plain transform node, hence
    // the cast.
    system.emitter = root as unknown as ParticleSystem['emitter'];
    // Babylon scales this step by the frame's length relative to 60 frames per second, so
    // lifetimes and durations count in seconds.
    system.updateSpeed = 1 / 60;
    system.emitRate = rate;
    // Makes Babylon emit this many particles at once instead of following `emitRate`.
    if (burst) system.manualEmitCount = burst;
    system.targetStopDuration = lasts;
    [system.minLifeTime, system.maxLifeTime] = life;
    [system.minSize, system.maxSize] = size;
    [system.minEmitPower, system.maxEmitPower] = speed;
    [system.minAngularSpeed, system.maxAngularSpeed] = spin ?? [0, 0];
    [system.direction1, system.direction2] = directions.map((direction) => Vector3.FromArray(direction));
    system.minEmitBox = Vector3.FromArray(at.map((value, i) => value - room[i]));
    system.maxEmitBox = Vector3.FromArray(at.map((value, i) => value + room[i]));
    system.gravity = new Vector3(0, gravity, 0);
    // The factor 1.25 compensates for the sprites, whose normal brightness is 205 of 255.
    const full = Color4.FromHexString(`#${color}FF`).scale(1.25);
    // Opaque until 75 % of a particle's life, then a linear fade: alpha is 0.5 at 87.5 % and 0 at
    // the end.
    for (const [share, alpha] of [
        [0, 1],
        [0.75, 1],
        [1, 0],
    ]) {
        system.addColorGradient(share, new Color4(full.r, full.g, full.b, alpha));
    }
    system.blendMode = ParticleSystem.BLENDMODE_STANDARD;
    return system;
};

/** Creates the particle systems of an effect from its root's metadata, since glTF has no particles. */
export const createParticles = (root: TransformNode): IParticleSystem[] =>
    ((root.metadata?.particles ?? []) as Emitter[]).map((emitter, i) => createSystem(`particles${i}`, emitter, root));
