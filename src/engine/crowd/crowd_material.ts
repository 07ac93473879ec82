import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { UniformBuffer } from '@babylonjs/core/Materials/uniformBuffer';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';
import { Crowd } from './crowd';

/** Where no light reaches, colours turn towards this one, never towards grey. */
const SHADE = 'vec3(0.62, 0.40, 0.50)';

const VERTEX_DEFINITIONS = `
attribute vec4 crowdPart; // bone, part, colour column, baked shade
attribute vec4 crowdAnim; // row A, row B, share of B, 1 indoors
attribute vec4 crowdLook; // outfit row, variants worn in slots 1, 2 and 3
uniform highp sampler2D crowdTable;
varying vec3 crowdColor;
vec3 crowdTurn(vec4 q, vec3 v) { return v + 2.0 * cross(q.xyz, cross(q.xyz, v) + q.w * v); }
vec2 crowdTwo(float x, float row) {
    vec4 t = floor(texture2D(crowdTable, (vec2(x, row) + 0.5) * crowdTexel) * 255.0 + 0.5);
    return (t.xz * 256.0 + t.yw) / 65535.0;
}
vec4 crowdFour(float x, float row) { return vec4(crowdTwo(x, row), crowdTwo(x + 1.0, row)); }`;

// Parts that aren't worn shrink to a point.
const MOVE = `
float crowdBone = crowdPart.x * 4.0;
vec4 crowdA = crowdFour(crowdBone, crowdAnim.x) * 2.0 - 1.0;
vec4 crowdB = crowdFour(crowdBone, crowdAnim.y) * 2.0 - 1.0;
vec4 crowdQ = normalize(mix(crowdA, dot(crowdA, crowdB) < 0.0 ? -crowdB : crowdB, crowdAnim.z));
vec4 crowdP = mix(crowdFour(crowdBone + 2.0, crowdAnim.x), crowdFour(crowdBone + 2.0, crowdAnim.y), crowdAnim.z) * 4.0 - 2.0;
float crowdSlot = floor((crowdPart.y + 0.5) / 32.0);
float crowdWorn = crowdSlot < 0.5 ? 0.0 : crowdSlot < 1.5 ? crowdLook.y : crowdSlot < 2.5 ? crowdLook.z : crowdLook.w;
float crowdShown = abs(crowdWorn - (crowdPart.y - crowdSlot * 32.0)) < 0.5 ? 1.0 : 0.0;
positionUpdated = (crowdTurn(crowdQ, positionUpdated) * crowdP.w + crowdP.xyz) * crowdShown;
#ifdef NORMAL
normalUpdated = crowdTurn(crowdQ, normalUpdated);
#endif
crowdColor = texture2D(crowdTable, (vec2(crowdPart.z, crowdLook.x) + 0.5) * crowdTexel).rgb;
crowdColor *= mix(vec3(1.0), ${SHADE}, crowdPart.w / 255.0);`;

class CrowdPlugin extends MaterialPluginBase {
    constructor(
        material: StandardMaterial,
        private readonly crowd: Crowd,
    ) {
        super(material, 'Crowd', 200, { CROWD: false });
        this._enable(true);
    }

    override getClassName(): string {
        return 'CrowdPlugin';
    }

    /** Nobody is drawn before the poses are there. */
    override isReadyForSubMesh(): boolean {
        return this.crowd.texture !== undefined;
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.CROWD = true;
    }

    override getAttributes(attributes: string[]): void {
        attributes.push('crowdPart', 'crowdAnim', 'crowdLook');
    }

    override getSamplers(samplers: string[]): void {
        samplers.push('crowdTable');
    }

    override getUniforms() {
        return { ubo: [{ name: 'crowdTexel', size: 2, type: 'vec2' }], vertex: 'uniform vec2 crowdTexel;' };
    }

    override bindForSubMesh(uniforms: UniformBuffer): void {
        const { texture } = this.crowd;
        if (!texture) return;
        const { width, height } = texture.getSize();
        uniforms.updateFloat2('crowdTexel', 1 / width, 1 / height);
        uniforms.setTexture('crowdTable', texture);
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        return shader === 'vertex'
            ? { CUSTOM_VERTEX_DEFINITIONS: VERTEX_DEFINITIONS, CUSTOM_VERTEX_UPDATE_POSITION: MOVE }
            : {
                  CUSTOM_FRAGMENT_DEFINITIONS: 'varying vec3 crowdColor;',
                  CUSTOM_FRAGMENT_UPDATE_DIFFUSE: 'baseColor.rgb *= crowdColor;',
              };
    }
}

/** The one material of all people of a scene. */
export const createCrowdMaterial = (name: string, scene: Scene): StandardMaterial => {
    const material = new StandardMaterial(name, scene);
    material.specularColor = Color3.Black();
    material.emissiveColor = new Color3(0.07, 0.06, 0.05);
    new CrowdPlugin(material, Crowd.of(scene));
    return material;
};
