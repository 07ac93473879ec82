import { DirectionalLight } from '@babylonjs/core/Lights/directionalLight';
import { HemisphericLight } from '@babylonjs/core/Lights/hemisphericLight';
import { ShadowGenerator } from '@babylonjs/core/Lights/Shadows/shadowGenerator';
import '@babylonjs/core/Lights/Shadows/shadowGeneratorSceneComponent';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { Node } from '@babylonjs/core/node';
import type { Scene } from '@babylonjs/core/scene';

type Rgb = readonly [number, number, number];

/** Colours of the school's lights, by time of day. */
export const HOURS = {
    sun: { day: [0.41, 0.37, 0.23], evening: [0.62, 0.44, 0.18], night: [0.13, 0.19, 0.33] },
    fill: { day: [0.26, 0.235, 0.18], evening: [0.2, 0.13, 0.12], night: [0.05, 0.06, 0.14] },
    sky: { day: [0.64, 0.64, 0.74], evening: [0.5, 0.5, 0.68], night: [0.23, 0.31, 0.6] },
    ground: { day: [0.86, 0.79, 0.74], evening: [0.74, 0.62, 0.6], night: [0.19, 0.22, 0.44] },
    /** At night, lamps replace the light of the sky in rooms. */
    lamp: { night: [0.88, 0.7, 0.44] },
    lampGround: { night: [0.8, 0.55, 0.4] },
} as const satisfies Record<string, { day?: Rgb; evening?: Rgb; night: Rgb }>;

export const SKY_DIRECTION: Rgb = [-0.45, 1, 0.2];
const SUN_DIRECTION: Rgb = [0.04, -1, -0.74];
const SUN_DISTANCE = 45;
const FILL_DIRECTION: Rgb = [0.8, -0.35, 0.12];

const lights = new WeakMap<Scene, SchoolLight>();

/** Value of `night` at which the evening colours are reached. */
const EVENING = 0.45;

type Hours = { day: Rgb; evening: Rgb; night: Rgb };

const mixInto = (color: Color3, { day, evening, night }: Hours, share: number) => {
    const isLate = share > EVENING;
    const [from, to] = isLate ? [evening, night] : [day, evening];
    const progress = isLate ? (share - EVENING) / (1 - EVENING) : share / EVENING;
    const [r, g, b] = from.map((value, i) => value + (to[i] - value) * progress);
    color.set(r, g, b);
};

/** The sun, the fill light and the sky light of one scene. `night` changes their colours from day (0) to night (1). */
export class SchoolLight {
    readonly sun: DirectionalLight;
    readonly fill: DirectionalLight;
    readonly sky: HemisphericLight;
    private share = 0;
    private shadows?: ShadowGenerator;

    /** `node` is the parent of the sun, so that the shadow map can follow the view. */
    constructor(
        readonly scene: Scene,
        node: Node | null = null,
    ) {
        this.sun = new DirectionalLight('light_all', Vector3.FromArray(SUN_DIRECTION).normalize(), scene);
        this.fill = new DirectionalLight('light_fill', Vector3.FromArray(FILL_DIRECTION).normalize(), scene);
        this.sky = new HemisphericLight('light_sky', Vector3.FromArray(SKY_DIRECTION), scene);
        this.sun.parent = node;
        node?.onDisposeObservable.add(() => {
            for (const light of [this.fill, this.sky]) light.dispose();
        });
        this.sun.position = this.sun.direction.scale(-SUN_DISTANCE);
        for (const light of [this.sun, this.fill, this.sky]) {
            light.specular = Color3.Black();
        }
        this.night = 0;
        lights.set(scene, this);
    }

    get night(): number {
        return this.share;
    }

    set night(share: number) {
        this.share = share;
        mixInto(this.sun.diffuse, HOURS.sun, share);
        mixInto(this.fill.diffuse, HOURS.fill, share);
        mixInto(this.sky.diffuse, HOURS.sky, share);
        mixInto(this.sky.groundColor, HOURS.ground, share);
    }

    /** Creates the shadow map. `depth` is the distance between the sun's `shadowMinZ` and `shadowMaxZ`. */
    castShadows(size = 1024, depth = 65): ShadowGenerator {
        const shadows = new ShadowGenerator(size, this.sun);
        shadows.useBlurCloseExponentialShadowMap = true;
        shadows.useKernelBlur = true;
        shadows.blurKernel = 8;
        shadows.depthScale = (60 / 65) * depth;
        shadows.bias = 0.0015;
        shadows.darkness = 0;
        this.shadows = shadows;
        return shadows;
    }

    /**
     * Whether shadows are visible. The setter only changes their darkness, because removing the shadow map would
     * recompile the materials.
     */
    get hasShadows(): boolean {
        return this.shadows?.darkness === 0;
    }

    set hasShadows(isOn: boolean) {
        if (this.shadows) this.shadows.darkness = isOn ? 0 : 1;
    }
}

/** Returns the school's lights in a scene. */
export const lightOf = (scene: Scene): SchoolLight | undefined => lights.get(scene);

/** Returns how far into the night a scene is, from 0 to 1; 0 without the school's lights. */
export const nightOf = (scene: Scene): number => lights.get(scene)?.night ?? 0;
