/*
 * Builds the shaders for plain coloured areas and blurred box shadows; BOX_SHADOW_BLUR switches
 * between the two and must be set for both stages, since it adds a varying they share.
 */
import { fragmentHead, LUMA, vertexSource } from './shader_parts';

export const color_vs_shader_name = 'color_vs';
export const color_fs_shader_name = 'color_fs';

export const color_vs_code = vertexSource(
    `#ifdef BOX_SHADOW_BLUR
varying vec2 vPosition;
#endif`,
    '',
    `#ifdef BOX_SHADOW_BLUR
    vPosition = position;
#endif`,
);

/**
 * `blur` has two roles: the width of the soft edge for a shadow, otherwise a plain factor of the
 * opacity. `uRect` holds two opposite corners in the units of `position`, before the world matrix.
 * Each difference of `erf` reaches at most 2, so 0.25 scales the product to 1 deep inside the box.
 */
export const color_fs_code = `${fragmentHead}
uniform float blur;
#ifdef BOX_SHADOW_BLUR
uniform vec4 uRect;
varying vec2 vPosition;
/** Abramowitz and Stegun 7.1.27 */
vec2 erf(vec2 x) {
    vec2 a = abs(x);
    vec2 d = 1.0 + (0.278393 + (0.230389 + (0.000972 + 0.078108 * a) * a) * a) * a;
    d *= d;
    return sign(x) * (1.0 - 1.0 / (d * d));
}
/** Integral of a Gaussian around this position over the box. */
float shadow() {
    float width = blur / 2.0 * 1.4142135623730951;
    vec2 low = erf((vPosition - uRect.xy) / width);
    vec2 high = erf((vPosition - uRect.zw) / width);
    return 0.25 * (high.x - low.x) * (high.y - low.y);
}
#else
float shadow() { return blur; }
#endif
void main() {
    clipByMask();
    vec4 c = baseColor();
    c.rgb = toGray(changeTone(c.rgb), ${LUMA});
    c.a *= alpha * shadow() * clipBoxFactor();
    if (c.a == 0.0) discard;
    gl_FragColor = c;
}`;
