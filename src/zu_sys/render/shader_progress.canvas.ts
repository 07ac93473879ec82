export const vs_progress = `
attribute vec2 position;

void main() {
    gl_Position = vec4(position, 0.0, 1.0);
}`;

/** Progress bar along the lower edge: green up to the progress, dark grey beyond. */
export const fs_progress = `
#ifdef GL_ES
precision mediump float;
#endif
uniform vec2 u_resolution;
uniform float u_float;

void main() {
    vec2 s = gl_FragCoord.xy / u_resolution;
    float done = s.x < u_float ? 1.0 : 0.0;
    vec4 color = vec4(mix(vec3(0.2), vec3(0.0, 0.8, 0.0), done), 0.8);
    if (s.y > 20.0 / u_resolution.y / 2.0) color = vec4(vec3(0.0), 0.8 * (1.0 - done));
    gl_FragColor = color;
}`;
