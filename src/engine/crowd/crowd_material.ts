/*
 * Adds to the standard material a vertex step that moves each vertex with its one bone and hides
 * variants that aren't shown. The pose reaches the shader in one of two ways, chosen by
 * hasGpuPoses: as an instance attribute that points into the table texture, or as uniforms filled
 * by PersonRig.sendPose for each drawn person. Both shader sources define the same three
 * functions, so MOVE works with either. The attributes, samplers and uniforms must follow the same
 * choice, or the shader would lack an input.
 */
import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { UniformBuffer } from '@babylonjs/core/Materials/uniformBuffer';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';
import { BONE_LIMIT } from './body';
import { Crowd } from './crowd';

/** Interpolates two rows of the pose table. `crowdAnim` is row A, row B, weight of B, and 1 for a person indoors. */
const FROM_TABLE = `
attribute vec4 crowdAnim;
uniform highp sampler2D crowdTable;
vec4 crowdTexel(float x, float row) {
    return floor(texture2D(crowdTable, (vec2(x, row) + 0.5) * crowdSize) * 255.0 + 0.5);
}
vec2 crowdTwo(float x, float row) {
    vec4 t = crowdTexel(x, row);
    return (t.xz * 256.0 + t.yw) / 65535.0;
}
vec4 crowdFour(float x, float row) { return vec4(crowdTwo(x, row), crowdTwo(x + 1.0, row)); }
vec4 crowdTurnOf(float bone) {
    vec4 a = crowdFour(bone * 4.0, crowdAnim.x) * 2.0 - 1.0;
    vec4 b = crowdFour(bone * 4.0, crowdAnim.y) * 2.0 - 1.0;
    return normalize(mix(a, dot(a, b) < 0.0 ? -b : b, crowdAnim.z));
}
vec4 crowdPlaceOf(float bone) {
    float x = bone * 4.0 + 2.0;
    return mix(crowdFour(x, crowdAnim.x), crowdFour(x, crowdAnim.y), crowdAnim.z) * 4.0 - 2.0;
}
vec4 crowdShown() { return crowdTexel(1.0 / crowdSize.x - 1.0, crowdAnim.z < 0.5 ? crowdAnim.x : crowdAnim.y); }`;

/** For people that are drawn separately: reads a pose that `PersonRig.sendPose` has already interpolated. */
const FROM_POSE = `
uniform vec4 crowdAnim;
uniform vec4 crowdPose[${BONE_LIMIT * 2 + 1}];
vec4 crowdTurnOf(float bone) { return crowdPose[int(bone) * 2]; }
vec4 crowdPlaceOf(float bone) { return crowdPose[int(bone) * 2 + 1]; }
vec4 crowdShown() { return crowdPose[${BONE_LIMIT * 2}]; }`;

/** `crowdPart` is the vertex's bone, and the variant with which it is shown (see `showOf`). */
const TURN = `
attribute vec2 crowdPart;
vec3 crowdTurn(vec4 q, vec3 v) { return v + 2.0 * cross(q.xyz, cross(q.xyz, v) + q.w * v); }`;

// Vertices of hidden variants collapse to a point.
const MOVE = `
vec4 crowdQ = crowdTurnOf(crowdPart.x);
vec4 crowdP = crowdPlaceOf(crowdPart.x);
float crowdSlot = floor((crowdPart.y + 0.5) / 8.0);
if (crowdSlot > 0.5) {
    vec4 shown = crowdShown();
    float variant = crowdSlot < 1.5 ? shown.x : crowdSlot < 2.5 ? shown.y : crowdSlot < 3.5 ? shown.z : shown.w;
    crowdP.w *= abs(variant - (crowdPart.y - crowdSlot * 8.0)) < 0.5 ? 1.0 : 0.0;
}
positionUpdated = crowdTurn(crowdQ, positionUpdated) * crowdP.w + crowdP.xyz;
#ifdef NORMAL
normalUpdated = crowdTurn(crowdQ, normalUpdated);
#endif`;

/**
 * In MOVE, a vertex with the part value 26 has slot floor(26.5 / 8) = 3 and variant 26 - 24 = 2.
 * It keeps its scale if the third shown value is 2; otherwise the scale becomes 0 and the vertex
 * lands on the position of its bone.
 */
class CrowdPlugin extends MaterialPluginBase {
    constructor(material: StandardMaterial) {
        super(material, 'Crowd', 200, { CROWD: false });
        // The base class leaves a plugin inactive until this call.
        this._enable(true);
    }

    /** A getter, since the constructor of the base class already needs it. */
    private get crowd(): Crowd {
        return Crowd.of(this._material.getScene());
    }

    override getClassName(): string {
        return 'CrowdPlugin';
    }

    /** Delays drawing until the pose table is loaded. */
    override isReadyForSubMesh(): boolean {
        return this.crowd.table !== undefined;
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.CROWD = true;
    }

    override getAttributes(attributes: string[]): void {
        attributes.push('crowdPart');
        // Without the table, crowdAnim is a uniform of the same name, so it mustn't be requested
        // as an attribute.
        if (this.crowd.hasGpuPoses) attributes.push('crowdAnim');
    }

    override getSamplers(samplers: string[]): void {
        if (this.crowd.hasGpuPoses) samplers.push('crowdTable');
    }

    override getUniforms() {
        // FROM_POSE declares the external uniforms itself; listing their names here lets sendPose
        // set them.
        return this.crowd.hasGpuPoses
            ? { ubo: [{ name: 'crowdSize', size: 2, type: 'vec2' }], vertex: 'uniform vec2 crowdSize;' }
            : { externalUniforms: ['crowdAnim', 'crowdPose'] };
    }

    override bindForSubMesh(uniforms: UniformBuffer): void {
        const { texture } = this.crowd;
        // There is no texture when poses come from sendPose, which sets its uniforms on the effect
        // directly.
        if (!texture) return;
        const { width, height } = texture.getSize();
        // The reciprocals turn texel numbers into coordinates, and the shader also recovers the
        // last column from them: with 4 bones the width is 17, so the variants are in texel 17 - 1
        // = 16.
        uniforms.updateFloat2('crowdSize', 1 / width, 1 / height);
        uniforms.setTexture('crowdTable', texture);
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        if (shader !== 'vertex') return null;
        return {
            CUSTOM_VERTEX_DEFINITIONS: TURN + (this.crowd.hasGpuPoses ? FROM_TABLE : FROM_POSE),
            CUSTOM_VERTEX_UPDATE_POSITION: MOVE,
        };
    }
}

/** Creates the material that all people of a scene share. */
export const createCrowdMaterial = (name: string, scene: Scene): StandardMaterial => {
    const material = new StandardMaterial(name, scene);
    material.specularColor = Color3.Black();
    material.emissiveColor = new Color3(0.07, 0.06, 0.05);
    // The plugin isn't kept in a variable, since its base constructor registers it with the
    // material.
    new CrowdPlugin(material);
    return material;
};
