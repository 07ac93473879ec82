import { fragmentHead, LUMA, vertexSource } from './shader_parts';

export const canvas_text_vs_shader_name = 'canvas_text_vs';
export const canvas_text_fs_shader_name = 'canvas_text_fs';

/** Without BATCH, rounds the vertices to whole pixels, since glyphs between pixels would be blurred. */
export const canvas_text_vs_code = vertexSource(
    'attribute vec2 uv0;\nuniform vec2 textureSize;\nvarying vec2 vUv;',
    `#ifndef BATCH
    world.xy = ceil(world.xy);
#endif`,
    'vUv = uv0 / textureSize;',
);

/**
 * The texture contains glyphs with red outline and green fill, each in a blue rectangle. The gaps between the
 * rectangles are transparent.
 */
export const canvas_text_fs_code = `#extension GL_OES_standard_derivatives : enable
${fragmentHead}
uniform sampler2D texture;
varying vec2 vUv;
#ifndef BATCH
uniform vec4 strokeColor;
#endif
void main() {
    clipByMask();
    vec4 c = baseColor();
    vec4 glyph = texture2D(texture, vUv);
    float cover = clamp(glyph.a - glyph.b, 0.0, 1.0);
#ifdef BATCH
    // fill and outline have one colour; an extra of 0 removes the outline
    cover = max(0.0, cover - glyph.r * (1.0 - vExtra.r)) * c.a * alpha;
    vec3 rgb = cover * toGray(changeTone(c.rgb), ${LUMA});
#else
    cover *= alpha;
    vec3 rgb = toGray(changeTone(alpha * (glyph.r * strokeColor.rgb + glyph.g * c.rgb)), ${LUMA});
#endif
    cover *= clipBoxFactor();
    if (cover < 0.02) discard;
    gl_FragColor = vec4(rgb, cover);
}`;
