/*
 * Tests the composer without a graphics context: a proxy stands in for GL and records each call as
 * text, which the tests then count or search. Pixels are not checked, only the calls, the order of
 * the entries and their texture coordinates.
 */
import { expect, test, vi } from 'vitest';
import { Composer, type Picture } from './compose';
import type { GL } from './gl_state';

/** A fake context that records calls. Its constants are their own names. */
function context({ isBroken = false } = {}) {
    const calls: string[] = [];
    // Functions not listed here return a new object, which passes as a created buffer, shader or
    // program.
    const results: Record<string, unknown> = {
        getParameter: 8,
        getShaderParameter: !isBroken,
        getShaderInfoLog: 'line 1',
        getExtension: null,
    };
    const gl = new Proxy({} as Record<string, unknown>, {
        has: () => false,
        get(_, name: string) {
            // Constants have to be told apart from functions first, or reading `gl.BLEND` would
            // give a recorder function.
            if (/^[A-Z_0-9]+$/.test(name)) return name;
            return (...args: unknown[]) => {
                // Objects, including null, are recorded as empty text, so only names, numbers and
                // other plain values can be compared.
                calls.push([name, ...args.map((arg) => (typeof arg === 'object' ? '' : arg))].join(' ').trim());
                return name in results ? results[name] : { made: name };
            };
        },
    });
    return { gl: gl as unknown as GL, calls };
}

const picture = (name: string, availWidth = 10): Picture =>
    ({ texture: { name }, availWidth, availHeight: 10, width: 10, height: 10 }) as Picture;

test('with nothing to draw, only the vertex attributes are disabled', () => {
    const { gl, calls } = context();
    const composer = new Composer(gl, 10, 10);
    expect([Composer.MAX_VERTEX_ATTRIBS, composer.vao]).toEqual([8, null]);
    composer.render(); // reads the capabilities of the context, which are cached
    calls.length = 0;
    composer.render();
    expect(new Set(calls.map((call) => call.split(' ')[0]))).toEqual(new Set(['disableVertexAttribArray']));
    // One call for each of the 8 attributes that the fake `getParameter` reports.
    expect(calls).toHaveLength(8);
});

test('draws the lowest z first, and only the used part of a texture', () => {
    const { gl } = context();
    const composer = new Composer(gl, 10, 10);
    composer.add(picture('first free'));
    composer.add(picture('half', 5), 5);
    composer.add(picture('second free'));
    composer.add(picture('after half'), 5);
    const names = composer.list.map(({ texture }) => (texture as { name: string }).name);
    // Entries with equal z keep the order in which they were added; those without a z start at 2
    // ** 32, far above 5.
    expect(names).toEqual(['half', 'after half', 'first free', 'second free']);
    expect(composer.list[0].uv_data).toEqual([0, 0, 0.5, 0, 0.5, 1, 0, 1]);
});

test('compiles shaders once; a broken one is logged and draws nothing', () => {
    const { gl, calls } = context();
    const composer = new Composer(gl, 10, 10);
    composer.init();
    expect([composer.getVSShader(null), composer.getFSShader(gl)]).toEqual([composer.vshader, composer.fshader]);
    // Two shaders and one program, although `init` has run twice: in the constructor and above.
    expect(calls.filter((call) => /^(createShader|createProgram)/.test(call))).toHaveLength(3);

    // Must precede the constructor, which already compiles the shaders and logs the error.
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const broken = context({ isBroken: true });
    const silent = new Composer(broken.gl, 10, 10);
    silent.add(picture('unseen'));
    silent.render();
    expect(error.mock.calls[0][0]).toBe("ERROR IN 'VERTEX_SHADER' SHADER: line 1");
    expect(broken.calls.filter((call) => call.startsWith('draw'))).toEqual([]);
    error.mockRestore();
});
