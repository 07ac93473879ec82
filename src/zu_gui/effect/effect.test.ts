/*
 * Checks the effect code without a graphics card: number helpers, the buffer layout of a mesh,
 * texture reuse and the pointer trail. The tests share one fake context, whose recorded calls show
 * what would have been uploaded.
 */
import { expect, test, vi } from 'vitest';
import { MathTools } from './math/math';
import { MouseTrial } from './scratch/lib';
import { DataBufferCfg, Mesh, ShaderCfg, TextureInstance, WebGLInstance } from './webgl';

/**
 * Creates a mock function for each property at its first use, constants included. Keeping it in
 * the target matters: a later `gl.bufferData` must be the same mock to show the earlier calls.
 */
const gl = new Proxy({} as WebGLRenderingContext, {
    get: (target, name: string) => {
        const calls = target as unknown as Record<string, unknown>;
        calls[name] ??= vi.fn(() => ({}));
        return calls[name];
    },
});

test('MathTools', () => {
    expect([0, 1, 3, 256, 257].map(MathTools.nextPowerOfTwo)).toEqual([0, 1, 4, 256, 512]);
    expect([1, 2, 9, 97].map(MathTools.isPrimeNumber)).toEqual([false, true, false, true]);
    expect(MathTools.sin_a_add_b(Math.sin(0.3), Math.cos(0.3), 0.2)).toBeCloseTo(Math.sin(0.5));
    expect(MathTools.cos_a_add_b(Math.sin(0.3), Math.cos(0.3), 0.2)).toBeCloseTo(Math.cos(0.5));
});

test('vertex attributes are interleaved; indices of faces, lines and points follow one another', () => {
    const data = new DataBufferCfg('test');
    for (const i of [0, 1, 2]) {
        data.addVertex(i, 0);
        data.addColor(1, 1, 1, 1);
        data.addUV(0, i);
    }
    data.addFace(0, 1, 2);
    data.update(gl);
    // A vertex takes 3 floats for the position, 4 for the colour and 2 for the UV, so the offsets
    // are 0, 3 and 7, and three vertices need no other stride than 9.
    expect([data.FLOAT_SIZE, data.vertex_offset, data.color_offset, data.uv_offset]).toEqual([9, 0, 3, 7]);
    expect([data.INT_SIZE, data.face_offset, data.line_offset, data.point_offset]).toEqual([12, 0, 3, 9]);
    const indices = vi.mocked(gl.bufferData).mock.lastCall![1] as unknown as Uint16Array;
    // One face gives 3 face indices, 3 edges with 2 indices each, and 3 points: 3 + 6 + 3 = 12.
    expect([...indices]).toEqual([0, 1, 2, 2, 0, 0, 1, 1, 2, 0, 1, 2]);
    data.clearColor();
    data.clearUV();
    data.update(gl);
    expect(data.FLOAT_SIZE).toBe(3);
});

test('an image is requested once', () => {
    const engine = new WebGLInstance({ canvas: { getContext: () => gl } as unknown as HTMLCanvasElement });
    TextureInstance.loadCall = vi.fn();
    expect(engine.createTexture('a.png')).toBe(engine.createTexture('a.png', 1));
    expect(TextureInstance.loadCall).toHaveBeenCalledTimes(1);
});

test('a trail follows the pointer, and fades once it is released', () => {
    const mesh = new Mesh('trail', new DataBufferCfg('trail'), new ShaderCfg('trail', '', ''));
    const trail = new MouseTrial(mesh, gl, 750, 1334);
    const faces = () => mesh.dataBufferCfg.face.length;
    trail.downCall([375, 667]);
    expect(faces()).toBe(198);
    for (let i = 1; i < 8; i++) {
        trail.moveCall([375 + i * 20, 667]);
        trail.update(MouseTrial.UpdateSpeed);
    }
    expect(faces()).toBe(198);
    const [left, right] = [mesh.dataBufferCfg.vertex[50], mesh.dataBufferCfg.vertex[150]];
    // The pointer moves horizontally, so the trail's width shows in y alone. A precision of 0
    // accepts a difference below 0.5.
    expect((Math.abs(left[1] - right[1]) / 4) * 1334).toBeCloseTo(8.9, 0);
    const { currX } = trail;
    // Only one unit past the last move at 375 + 140, which is too little to be taken over.
    trail.moveCall([375 + 141, 667]);
    expect(trail.currX).toBe(currX);
    trail.upCall();
    // Allows eight updates at most for the trail to vanish.
    for (let i = 0; i < 8 && faces(); i++) trail.update(MouseTrial.UpdateSpeed);
    expect(faces()).toBe(0);
});
