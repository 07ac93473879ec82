/**
 * Common parts of the GUI's shaders. `#define` lines enable the optional parts. With BATCH, many nodes are drawn in one
 * draw call, and colour, opacity and outline of each node are vertex attributes.
 */

/** Returns a vertex shader. `place` may move the vertex after the node's own matrix was applied. */
export const vertexSource = (inputs: string, place: string, outputs: string) => `precision highp float;
attribute vec2 position;
uniform mat4 worldMatrix;
uniform mat4 viewMatrix;
uniform mat4 projectMatrix;
#if defined(VERTEX_COLOR) || defined(BATCH)
attribute vec4 color;
varying vec4 vColor;
#endif
#ifdef BATCH
attribute vec4 extra;
varying vec4 vExtra;
#endif
#ifdef CLIP_BOX
uniform vec4 clipBox;
varying vec2 vClipBox;
#endif
${inputs}
void main() {
    vec4 world = worldMatrix * vec4(position, 1.0, 1.0);
    ${place}
    vec4 seen = viewMatrix * world;
    vec4 shown = projectMatrix * seen;
    gl_Position = vec4(shown.xy, worldMatrix[3].z, 1.0);
#if defined(VERTEX_COLOR) || defined(BATCH)
    vColor = color;
#endif
#ifdef BATCH
    vExtra = extra;
#endif
#ifdef CLIP_BOX
    vClipBox = (seen.xy - clipBox.xy) / clipBox.zw;
#endif
    ${outputs}
}`;

/** Weights of red, green and blue in the perceived brightness. */
export const LUMA = 'vec3(0.299, 0.587, 0.114)';

/**
 * Optional functions have a neutral version, so shaders call them without checking defines.
 * `clipByMask` unpacks `clipIndices1` into three bytes for blue, green and red: 258 is 0, 1 and 2,
 * which requires bit 0 of green and bit 1 of red, the bits that clip meshes 8 and 1 set.
 * `clipIndices2` is compared with alpha. `changeTone` shifts the hue by `hsvValue.x` in full
 * turns, moves colours away from their lightness by `y`, or towards it if negative, and finally
 * blends towards white for a positive `z` or black for a negative one.
 */
export const fragmentHead = `precision highp float;
uniform float alpha;
#if defined(VERTEX_COLOR) || defined(BATCH)
varying vec4 vColor;
#endif
#ifdef BATCH
varying vec4 vExtra;
#endif
#ifdef UCOLOR
uniform vec4 uColor;
#endif

#ifdef CLIP_BOX
varying vec2 vClipBox;
float clipBoxFactor() {
    vec2 inside = 1.0 - abs(vClipBox);
    return min(inside.x, inside.y) + 0.0001 < 0.0 ? 0.0 : 1.0;
}
#else
float clipBoxFactor() { return 1.0; }
#endif

#ifdef CLIP
uniform float clipIndices1;
uniform float clipIndices2;
uniform sampler2D clipTexture;
uniform vec2 clipTextureSize;
/** Drops the fragment unless every bit of need is set in mask. */
void needBits(float need, float mask) {
    for (int i = 0; i < 8; i++) {
        float needHalf = floor(need / 2.0);
        float maskHalf = floor(mask / 2.0);
        if (need - needHalf * 2.0 > 0.5 && mask - maskHalf * 2.0 < 0.5) discard;
        need = needHalf;
        mask = maskHalf;
    }
}
void clipByMask() {
    // rounded, since a byte can be read back slightly too small
    vec4 mask = floor(texture2D(clipTexture, gl_FragCoord.xy / clipTextureSize) * 255.0 + 0.5);
    float blue = floor(clipIndices1 / 65536.0);
    float rest = clipIndices1 - blue * 65536.0;
    float green = floor(rest / 256.0);
    needBits(blue, mask.b);
    needBits(green, mask.g);
    needBits(rest - green * 256.0, mask.r);
    needBits(floor(clipIndices2), mask.a);
}
#else
void clipByMask() {}
#endif

vec4 baseColor() {
    vec4 c = vec4(1.0);
#if defined(VERTEX_COLOR) || defined(BATCH)
    c *= vColor;
#endif
#ifdef UCOLOR
    c *= uColor;
#endif
    return c;
}

#ifdef HSV
uniform vec3 hsvValue;
vec3 toHsv(vec3 c) {
    vec4 p = c.g < c.b ? vec4(c.bg, -1.0, 2.0 / 3.0) : vec4(c.gb, 0.0, -1.0 / 3.0);
    vec4 q = c.r < p.x ? vec4(p.xyw, c.r) : vec4(c.r, p.yzx);
    float chroma = q.x - min(q.w, q.y);
    return vec3(abs(q.z + (q.w - q.y) / (6.0 * chroma + 1e-10)), chroma / (q.x + 1e-10), q.x);
}
vec3 fromHsv(vec3 c) {
    vec3 wheel = clamp(abs(fract(c.xxx + vec3(1.0, 2.0 / 3.0, 1.0 / 3.0)) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    return c.z * mix(vec3(1.0), wheel, c.y);
}
vec3 changeTone(vec3 c) {
    vec3 hsv = toHsv(c);
    c = fromHsv(vec3(hsv.x + hsvValue.x, hsv.yz));
    float light = (max(max(c.r, c.g), c.b) + min(min(c.r, c.g), c.b)) / 2.0;
    c -= hsvValue.y * (light - c);
    return hsvValue.z >= 0.0 ? c + hsvValue.z * (1.0 - c) : c * (1.0 + hsvValue.z);
}
#else
vec3 changeTone(vec3 c) { return c; }
#endif

#ifdef GRAY
vec3 toGray(vec3 c, vec3 weights) { return vec3(dot(c, weights)); }
#else
vec3 toGray(vec3 c, vec3 weights) { return c; }
#endif
`;
