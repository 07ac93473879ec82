export const clip_vs_shader_name = 'clip_vs';
export const clip_fs_shader_name = 'clip_fs';

/** Each clip mesh sets one bit of the mask texture: bit `skinIndex`, with eight bits in each colour channel. */
export const clip_vs_code = `precision highp float;
attribute vec3 position;
attribute float skinIndex;
uniform mat4 viewMatrix;
uniform mat4 projectMatrix;
varying vec4 vBits;
void main() {
    gl_Position = projectMatrix * viewMatrix * vec4(position, 1.0);
    float index = floor(skinIndex + 0.5);
    float channel = floor(index / 8.0);
    float bit = floor(exp2(index - channel * 8.0) + 0.5);
    vBits = bit * vec4(equal(vec4(channel), vec4(0.0, 1.0, 2.0, 3.0)));
}`;

export const clip_fs_code = `precision highp float;
varying vec4 vBits;
void main() {
    gl_FragColor = vec4(floor(vBits.rgb + 0.5) / 255.0, 1.0);
}`;
