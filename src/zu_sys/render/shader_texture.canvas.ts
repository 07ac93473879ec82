export const vs_texture = `
attribute vec2 position;
attribute vec2 a_uv;
uniform vec3 u_translate;
uniform vec3 u_scale;
uniform vec3 u_rotate;
varying vec2 v_uv;

void main() {
    v_uv = a_uv;
    gl_Position = vec4((position + 0.5) * u_scale.xy - 0.5 + u_translate.xy, 0.0, 1.0);
}`;

export const fs_texture = `
#ifdef GL_ES
precision mediump float;
#endif
uniform sampler2D u_sampler;
varying vec2 v_uv;

void main() {
    gl_FragColor = texture2D(u_sampler, v_uv);
}`;
