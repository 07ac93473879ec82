/*
 * Builds the text shaders from the common parts. The vertex shader takes a three-part position but
 * uses only x and y; the two replacements search for exact lines of `vertexSource`, so a change of
 * wording there would leave them without effect.
 */
import { fragmentHead, LUMA, vertexSource } from './shader_parts';

export const text_vs_shader_name = 'text_vs';
export const text_fs_shader_name = 'text_fs';

/** Draws text from an atlas of distance fields, with three channels for sharp corners. */
export const text_vs_code = vertexSource(
    'attribute vec2 uv0;\nuniform vec2 textureSize;\nvarying vec2 vUv;',
    '',
    'vUv = uv0 / textureSize;',
)
    .replace('attribute vec2 position;', 'attribute vec3 position;')
    .replace('vec4(position, 1.0, 1.0)', 'vec4(position.xy, 1.0, 1.0)');

/**
 * The median of the three channels is the distance, with the glyph's edge at 0.5. `fwidth` adapts
 * the soft edge to the scale on screen. With STROKE, the fill is first mixed over the outline's
 * colour, then the edge moves outwards: a `strokeSize` of 0.1 puts it at 0.4.
 */
export const text_fs_code = `#extension GL_OES_standard_derivatives : enable
${fragmentHead}
uniform sampler2D texture;
varying vec2 vUv;
#ifdef STROKE
uniform vec4 strokeColor;
uniform float strokeSize;
#endif
void main() {
    clipByMask();
    vec4 c = baseColor();
    vec3 field = texture2D(texture, vUv).rgb;
    float distance = max(min(field.r, field.g), min(max(field.r, field.g), field.b));
    float width = fwidth(distance);
    float cover = smoothstep(-width, width, distance - 0.5);
#ifdef STROKE
    c = mix(strokeColor, c, cover);
    cover = smoothstep(-width, width, distance - (0.5 - strokeSize));
#endif
    c.rgb = toGray(changeTone(c.rgb), ${LUMA});
    c.a *= clipBoxFactor() * cover * alpha;
    if (c.a < 0.02) discard;
    gl_FragColor = c;
}`;
