import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import type { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { UniformBuffer } from '@babylonjs/core/Materials/uniformBuffer';
import type { Scene } from '@babylonjs/core/scene';
import { HOURS, nightOf, SKY_DIRECTION } from './light';

/** What lights a vertex. In the material `BASE`, each vertex stores it as `TEXCOORD_0` = (kind / 8, 0). */
export const LitBy = {
    outdoors: 0,
    room: 1,
    itself: 2,
    highWindow: 3,
    lowWindow: 4,
    personOutdoors: 5,
    /** Shines by itself, and only by night. */
    night: 6,
} as const;

const HIGH_WINDOW = [0.16, 0.24, 0.55];
const LOW_WINDOW = [1, 0.8, 0.38];
/** People outdoors glow a little by night: otherwise they would be hard to see. */
const PERSON_GLOW = [0.35, 0.26, 0.15];

const vec3 = (v: readonly number[]) => `vec3(${v.map((x) => x.toFixed(4)).join(', ')})`;
const minus = (a: readonly number[], b: readonly number[]) => a.map((x, i) => x - b[i]);

const DEFINITIONS = 'varying vec4 litBy; // light to add, share of its own colour';

const isLitBy = (kind: keyof typeof LitBy) => `abs(litKind - ${LitBy[kind]}.0) < 0.5`;

const vertexCode = (kind: string) => `
float litKind = ${kind};
litBy = vec4(0.0);
#ifdef NORMAL
if (${isLitBy('room')}) {
    float up = 0.5 + 0.5 * dot(vNormalW, normalize(${vec3(SKY_DIRECTION)}));
    litBy.rgb = litNight * mix(${vec3(minus(HOURS.lampGround.night, HOURS.ground.night))}, ${vec3(minus(HOURS.lamp.night, HOURS.sky.night))}, up);
}
#endif
if (${isLitBy('personOutdoors')}) litBy.rgb = litNight * ${vec3(PERSON_GLOW)};
else if (litKind > 1.5) litBy.a = 1.0;
#ifdef VERTEXCOLOR
if (${isLitBy('highWindow')}) vColor.rgb *= mix(vec3(1.0), ${vec3(HIGH_WINDOW)}, litNight);
else if (${isLitBy('lowWindow')}) vColor.rgb = mix(vColor.rgb, ${vec3(LOW_WINDOW)}, litNight);
else if (${isLitBy('night')}) vColor.rgb *= litNight;
#endif`;

const FRAGMENT =
    'color.rgb = mix(clamp(diffuseBase * diffuseColor + vEmissiveColor + litBy.rgb, 0.0, 1.0), vec3(1.0), litBy.a) * baseColor.rgb;';

/**
 * Lights each vertex by its `LitBy`, so that outdoor objects, objects in lit rooms and shining objects can share a
 * material and a draw call. `kind` is the GLSL expression for a vertex's `LitBy`.
 */
export class LitByPlugin extends MaterialPluginBase {
    constructor(
        material: StandardMaterial,
        private readonly kind: string,
    ) {
        super(material, 'LitBy', 210, { LITBY: false });
        this._enable(true);
    }

    override getClassName(): string {
        return 'LitByPlugin';
    }

    override prepareDefinesBeforeAttributes(defines: { LITBY?: boolean; _needUVs?: boolean }): void {
        defines.LITBY = true;
        defines._needUVs = true;
    }

    override getUniforms() {
        return { ubo: [{ name: 'litNight', size: 1, type: 'float' }], vertex: 'uniform float litNight;' };
    }

    override bindForSubMesh(uniforms: UniformBuffer, scene: Scene): void {
        uniforms.updateFloat('litNight', nightOf(scene));
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        return shader === 'vertex'
            ? { CUSTOM_VERTEX_DEFINITIONS: DEFINITIONS, CUSTOM_VERTEX_MAIN_END: vertexCode(this.kind) }
            : { CUSTOM_FRAGMENT_DEFINITIONS: DEFINITIONS, CUSTOM_FRAGMENT_BEFORE_FOG: FRAGMENT };
    }
}
