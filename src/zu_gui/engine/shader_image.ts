import { fragmentHead, vertexSource } from './shader_parts';

export const image_vs_shader_name = 'image_vs';
export const image_fs_shader_name = 'image_fs';

export const image_vs_code = vertexSource('attribute vec2 uv0;\nvarying vec2 vUv;', '', 'vUv = uv0;');

/**
 * PREMULTIPLIED: the image was filtered with premultiplied alpha, which avoids coloured edges. SMOOTH: averages four
 * samples per pixel, for images that are scaled down.
 */
export const image_fs_code = `#extension GL_OES_standard_derivatives : enable
${fragmentHead}
uniform sampler2D texture;
varying vec2 vUv;
#ifdef SMOOTH
vec4 colorHere() {
    vec2 across = dFdx(vUv) * 0.25;
    vec2 down = dFdy(vUv) * 0.25;
    vec4 sum = texture2D(texture, vUv + across + down) + texture2D(texture, vUv + across - down);
    return (sum + texture2D(texture, vUv - across + down) + texture2D(texture, vUv - across - down)) / 4.0;
}
#else
vec4 colorHere() { return texture2D(texture, vUv); }
#endif
void main() {
    clipByMask();
    vec4 c = colorHere();
#ifdef PREMULTIPLIED
    if (c.a > 0.0) c.rgb /= c.a;
#endif
    c.rgb = toGray(changeTone(c.rgb), vec3(0.21, 0.71, 0.07));
    c.a *= clipBoxFactor() * alpha;
#ifdef BATCH
    c.a *= vColor.a;
#endif
    if (c.a == 0.0) discard;
    gl_FragColor = c;
}`;
