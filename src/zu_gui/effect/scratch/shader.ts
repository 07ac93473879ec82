/**
 * Shaders that place coloured, textured vertices in clip space and add the texture's colour to the
 * vertex colour.
 */
const precision = `
#ifdef GL_ES
precision mediump float;
#endif`;

export const vs_ribbon = `${precision}
attribute vec3 a_position;
attribute vec4 a_color;
attribute vec2 a_uv;
uniform vec3 u_translate;
uniform vec3 u_scale;
varying vec4 v_color;
varying vec2 v_uv;

void main() {
    v_color = a_color;
    v_uv = a_uv;
    gl_PointSize = 10.0;
    gl_Position = vec4((a_position.xy + 0.5) * u_scale.xy - 0.5 + u_translate.xy, 0.0, 1.0);
}`;

/**
 * Colours leave multiplied by alpha, as the blend function in Scene.render expects. Texels with
 * alpha 0 count as opaque, so the vertex colour still shows there.
 */
export const fs_ribbon = `${precision}
uniform sampler2D u_sampler;
varying vec4 v_color;
varying vec2 v_uv;

void main() {
    vec4 picture = texture2D(u_sampler, v_uv);
    float alpha = v_color.a * (picture.a == 0.0 ? 1.0 : picture.a);
    gl_FragColor = vec4((v_color.rgb + picture.rgb) * alpha, alpha);
}`;
