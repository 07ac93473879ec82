/*
 * Tries out the composer on a real WebGL 1 and WebGL 2 context and prints the result. For each
 * version it records the GL state, creates a composer with one render target, draws, and records
 * the state again to see whether anything has changed. It also reads two pixels back and times
 * 1000 renders. The packages have to be added to the page before the evaluated function can
 * require their modules.
 */
import { closeBrowser, openGame, serveGame } from '/work/main/tests/game';

const server = await serveGame('/tmp/core/site');
try {
    const game = await openGame({
        path: '/empty',
        before: async (page) => {
            // Answers with a bare document, so that the page has the site's origin but starts
            // nothing by itself.
            await page.route('**/empty', (route) =>
                route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
            );
        },
    });
    const { page } = game;
    for (const name of [
        'zu_sys/zu_sys',
        'zu_utils/library/mqtt',
        'zu_utils/zu_utils',
        'zu_common/library/noble',
        'zu_pt/zu_pt',
        'zu_common/zu_common',
        'app_a/app_a',
        'app_b/app_b',
    ]) {
        // Each script is awaited, so they run in the listed order. One that fails is logged, and
        // the rest still follow.
        await page.addScriptTag({ url: `/${name}.js` }).catch((e) => console.log(name, String(e).slice(0, 200)));
    }
    // The function below is sent to the page as source text. If that text calls a `__name` helper,
    // the page needs one; this returns its argument unchanged.
    await page.addScriptTag({ content: 'globalThis.__name = (f) => f' });
    const result = await page.evaluate(() => {
        const out: any = {};
        const { Composer } = (globalThis as any)._$zu.require('zu_utils/render/compose');
        const { giveBackGL } = (globalThis as any)._$zu.require('zu_utils/render/gl_state');
        for (const version of ['webgl', 'webgl2']) {
            const canvas = document.createElement('canvas');
            canvas.width = 64;
            canvas.height = 32;
            const gl: any = canvas.getContext(version, { antialias: false, preserveDrawingBuffer: true });
            // Used for WebGL 1 only, as vertex arrays are built into WebGL 2.
            const arrays = gl.getExtension('OES_vertex_array_object');
            const names = [
                'ACTIVE_TEXTURE',
                'ARRAY_BUFFER_BINDING',
                'BLEND',
                'BLEND_COLOR',
                'BLEND_DST_ALPHA',
                'BLEND_DST_RGB',
                'BLEND_EQUATION_ALPHA',
                'BLEND_EQUATION_RGB',
                'BLEND_SRC_ALPHA',
                'BLEND_SRC_RGB',
                'COLOR_CLEAR_VALUE',
                'COLOR_WRITEMASK',
                'CULL_FACE',
                'CULL_FACE_MODE',
                'CURRENT_PROGRAM',
                'DEPTH_FUNC',
                'DEPTH_TEST',
                'DEPTH_WRITEMASK',
                'ELEMENT_ARRAY_BUFFER_BINDING',
                'FRAMEBUFFER_BINDING',
                'FRONT_FACE',
                'RENDERBUFFER_BINDING',
                'SCISSOR_BOX',
                'SCISSOR_TEST',
                'STENCIL_TEST',
                'TEXTURE_BINDING_2D',
                'UNPACK_ALIGNMENT',
                'UNPACK_FLIP_Y_WEBGL',
                'UNPACK_PREMULTIPLY_ALPHA_WEBGL',
                'VIEWPORT',
            ];
            const state = () => {
                const s: any = Object.fromEntries(
                    names.map((n) => {
                        const v = gl.getParameter(gl[n]);
                        // Lists such as the viewport become '0,0,64,32'. Objects such as a program
                        // become their type name, so the text tells whether one is bound, but not
                        // which.
                        return [n, v && v.length !== undefined ? [...v].join() : String(v)];
                    }),
                );
                s.VAO = String(
                    gl.getParameter(version === 'webgl2' ? gl.VERTEX_ARRAY_BINDING : arrays.VERTEX_ARRAY_BINDING_OES),
                );
                for (let i = 0; i < 4; i++) s['A' + i] = gl.getVertexAttrib(i, gl.VERTEX_ATTRIB_ARRAY_ENABLED);
                return JSON.stringify(s);
            };
            const before = state();
            const composer = new Composer(gl, 64, 32);
            const target = composer.createRenderTarget(64, 32);
            composer.add(target);
            // Taken before any drawing, to tell changes made by the setup from those made by
            // rendering.
            const made = state();
            gl.clearColor(0, 0, 1, 1);
            gl.clear(gl.COLOR_BUFFER_BIT);
            // Fills only the left half of the target, x from 0 to 31, with premultiplied
            // half-transparent red. The pixel at 5 therefore lies inside it and the one at 50
            // outside.
            gl.bindFramebuffer(gl.FRAMEBUFFER, target.fbo);
            gl.enable(gl.SCISSOR_TEST);
            gl.scissor(0, 0, 32, 32);
            gl.clearColor(0.5, 0, 0, 0.5);
            gl.clear(gl.COLOR_BUFFER_BIT);
            // The clears above changed the framebuffer, the scissor and the clear colour. `after`
            // can equal `before` only if these are put back by the end of `render`.
            giveBackGL(gl);
            composer.render();
            const after = state();
            const pixel = (x: number) => {
                const p = new Uint8Array(4);
                gl.readPixels(x, 5, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, p);
                return [...p].join();
            };
            const t = performance.now();
            for (let i = 0; i < 1000; i++) composer.render();
            // Milliseconds for 1000 renders equal microseconds for one: 50 ms in total are 50 µs
            // each.
            const ms = performance.now() - t;
            out[version] = {
                same: before === after && before === made,
                before,
                after,
                left: pixel(5),
                right: pixel(50),
                error: gl.getError(),
                us: ms,
            };
        }
        return out;
    });
    console.log(JSON.stringify(result, null, 1), game.errors);
    await game.close();
} finally {
    await closeBrowser();
    await server.stop();
}
