import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { closeBrowser, type Game } from './game';
import { openPackages } from './packages';

let game: Game;

beforeAll(async () => {
    game = await openPackages();
});

afterAll(async () => {
    await game.close();
    await closeBrowser();
});

describe('the built packages', () => {
    it('notify listeners of every write, in the order of registration', async () => {
        const trace = await game.page.evaluate(() => {
            const { World, listenModify } = _$zu.require('zu_utils/util/ecs');
            const { RecruitListStoreC } = _$zu.require('app_b/ecs/component/class_store_c');
            const world = new World();
            const events: unknown[] = [];
            const systemOf = (name: string) => {
                class Rule {
                    on({ field }: { field: string }) {
                        events.push(name, field, store.state);
                        if (name === 'first' && store.state) store.state = false;
                    }
                }
                listenModify(RecruitListStoreC)(Rule.prototype, 'on', { value: Rule.prototype.on });
                return new Rule();
            };
            world.registerSingle(new RecruitListStoreC());
            const store = world.single(RecruitListStoreC);
            for (const name of ['first', 'second']) world.registerSystem(name, systemOf(name));
            store.state = true;
            return events.join(' ');
        });
        expect(trace).toBe('first state true first state false second state false second state false');
    });
});

describe.each(['webgl', 'webgl2'])('the compositor on %s', (version) => {
    it('draws textures over each other and leaves the WebGL state unchanged', async () => {
        const seen = await game.page.evaluate((contextName) => {
            const { Composer } = _$zu.require('zu_utils/render/compose');
            const { resetGL: giveBackGL } = _$zu.require('zu_utils/render/gl_state');
            const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 32 });
            const gl = canvas.getContext(contextName) as WebGL2RenderingContext;
            const arrays = gl.getExtension('OES_vertex_array_object');

            /** Returns the WebGL state as texts by name. */
            const state = () => {
                const settings: Record<string, string> = {};
                for (const name in gl) {
                    const code = (gl as unknown as Record<string, unknown>)[name];
                    if (typeof code !== 'number' || !/^[A-Z_0-9]+$/.test(name) || code < 0xb00) continue;
                    const value = gl.getParameter(code);
                    if (value !== null)
                        settings[name] = typeof value === 'object' ? Array.from(value).join() : `${value}`;
                }
                while (gl.getError());
                const bound = arrays ? arrays.VERTEX_ARRAY_BINDING_OES : gl.VERTEX_ARRAY_BINDING;
                settings.vertexArray = `${gl.getParameter(bound)}`;
                for (let i = 0; i < 8; i++) {
                    settings[`attribute ${i}`] = `${gl.getVertexAttrib(i, gl.VERTEX_ATTRIB_ARRAY_ENABLED)}`;
                }
                return settings;
            };
            const fill = (target: { fbo: WebGLFramebuffer } | null, color: number[], x: number, width: number) => {
                gl.bindFramebuffer(gl.FRAMEBUFFER, target?.fbo ?? null);
                gl.enable(gl.SCISSOR_TEST);
                gl.scissor(x, 0, width, 32);
                gl.clearColor(...(color as [number, number, number, number]));
                gl.clear(gl.COLOR_BUFFER_BIT);
                giveBackGL(gl);
            };
            const colorAt = (x: number) => {
                const pixel = new Uint8Array(4);
                gl.readPixels(x, 5, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
                return Array.from(pixel);
            };

            const before = state();
            const composer = new Composer(gl, 64, 32);
            const [back, front] = [composer.createRenderTarget(64, 32), composer.createRenderTarget(64, 32)];
            composer.add(front);
            composer.add({ ...back, availWidth: 32 }, 1);
            fill(back, [0, 1, 0, 1], 16, 48);
            fill(front, [0.5, 0, 0, 0.5], 48, 16);
            fill(null, [0, 0, 1, 1], 0, 64);
            composer.render();
            const colors = [colorAt(10), colorAt(40), colorAt(60)];
            const after = state();
            const changed = Object.keys(before).filter((name) => before[name] !== after[name]);
            const hadOne = [composer.delete(back), composer.delete(back)];
            composer.destroy();
            return { colors, changed, settings: Object.keys(before).length, hadOne, error: gl.getError() };
        }, version);
        expect(seen.colors).toEqual([
            [0, 0, 255, 255],
            [0, 255, 0, 255],
            [128, 127, 0, 255],
        ]);
        expect(seen.changed).toEqual([]);
        expect(seen.settings).toBeGreaterThan(60);
        expect(seen.hadOne).toEqual([true, false]);
        expect(seen.error).toBe(0);
    });
});
