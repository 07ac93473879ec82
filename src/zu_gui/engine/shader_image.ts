import { fragmentHead, vertexSource } from './shader_parts';

export const image_vs_shader_name = 'image_vs';
export const image_fs_shader_name = 'image_fs';

export const image_vs_code = vertexSource('attribute vec2 uv0;\nvarying vec2 vUv;', '', 'vUv = uv0;');

/** PREMULTIPLIED pictures were filtered with their alpha in the colours, which keeps their rims clean. */
export const image_fs_code = `${fragmentHead}
uniform sampler2D texture;
varying vec2 vUv;
void main() {
    clipByMask();
    vec4 c = texture2D(texture, vUv);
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
