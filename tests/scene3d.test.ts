/*
 * Checks the 3D layer in a browser by its pixels, draw calls and requests. One stage of 300 by 300
 * pixels is shared by the tests, so what one test puts there is still standing in the next: the
 * test of movement relies on the people placed before it. The comparison with a weak GPU opens two
 * stages of its own instead. The texture tests answer requests with small made-up models and draw
 * until the expected colour appears.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { closeBrowser, type Game } from './game';
import { openStage } from './scene3d/stage';

let game: Game;

beforeAll(async () => {
    game = await openStage(300, 300);
});

afterAll(async () => {
    await game.close();
    await closeBrowser();
});

/** Returns the percentage of values that differ. */
const difference = (a: number[], b: number[]) => (a.filter((value, i) => value !== b[i]).length / a.length) * 100;

/**
 * Draws one frame and samples 30 by 30 points, 10 pixels apart. It runs inside the page, so it
 * can't use anything from this module. Each colour becomes one number with red as the highest
 * byte: 255,0,0,255 gives 255 * 256 * 256 * 256 + 255 = 4278190335. Multiplying keeps this
 * positive, where shifting bits would make it negative.
 */
const gridOfColors = () => {
    const { stage } = window;
    stage.render();
    return Array.from({ length: 900 }, (_, i) => stage.colorAt((i % 30) * 10, Math.floor(i / 30) * 10).join()).map(
        (color) => color.split(',').reduce((sum, value) => sum * 256 + Number(value), 0),
    );
};

describe('people', () => {
    it('need one draw call for each look, and copies need no request', async () => {
        const seen = await game.page.evaluate(async () => {
            const { stage } = window;
            const names = Array.from({ length: 14 }, (_, i) => `mod_student${String(i + 1).padStart(2, '0')}`);
            // Rows of five, 1.3 apart, around the centre. Index 0 stands at x -2.6 and z -2.6. The
            // copies go on at index 14, and the last one, index 23, stands at x 1.3 and z 2.6.
            const place = (i: number) => [((i % 5) - 2) * 1.3, 0, (Math.floor(i / 5) - 2) * 1.3];
            await Promise.all(names.map((name, i) => stage.put(name, 'mod/', place(i))));
            // Taken when the 14 originals have loaded, so the difference at the end covers only
            // the copies and their animations.
            const requests = stage.requests.length;
            const more = await Promise.all(
                Array.from({ length: 10 }, (_, i) => stage.put(names[0], 'mod/', place(i + 14))),
            );
            more.forEach((person, i) => {
                person.setAnim({ animName: ['walk', 'sit', 'sleep'][i % 3], isLoop: true });
            });
            // The engine leaves out meshes whose shaders or textures aren't ready, which would
            // make the count of draw calls too low.
            await stage.scene.impl.whenReadyAsync();
            // A canvas hands out the same context each time, so this is the one the engine draws
            // with.
            const gl = document.querySelector('canvas')!.getContext('webgl') as WebGL2RenderingContext;
            // A WebGL 1 context has no method of this name by itself. The engine adds it, bound to
            // the instancing extension, which is why `draw` can be called without `this`.
            const draw = gl.drawElementsInstanced;
            let calls = 0;
            gl.drawElementsInstanced = (...call) => {
                calls++;
                draw(...call);
            };
            stage.render();
            gl.drawElementsInstanced = draw;
            return { calls, newRequests: stage.requests.length - requests, error: gl.getError() };
        });
        // 24 people take 14 calls: the ten copies share the call of the first student, and the
        // other 13 looks have one call each.
        expect(seen).toEqual({ calls: 14, newRequests: 0, error: 0 });
    });

    it('move', async () => {
        const before = await game.page.evaluate(gridOfColors);
        const change = async () => difference(before, await game.page.evaluate(gridOfColors));
        // 0.3 percent of 900 points is 2.7, so at least three points must change. Each poll draws
        // a new frame and compares it with the first one.
        await expect.poll(change).toBeGreaterThan(0.3);
        // A blank picture would have a single colour, so this makes sure that there was something
        // to see.
        expect(new Set(before).size).toBeGreaterThan(50);
    });

    it('are found by a tap', async () => {
        const rayID = await game.page.evaluate(async () => {
            const { stage } = window;
            const person = (await stage.put('mod_student03', 'mod/', [0, 0, 0])).clone('tapped', 42)!;
            await person.loadPromise;
            // Far from the people of the earlier tests, who stand within 2.6 of the centre, so
            // that none of them can be hit instead.
            person.setPosition([20, 0, 20]);
            stage.render();
            const { Matrix, Vector3 } = _$zu.require('@babylonjs/core/Maths/math.vector');
            const camera = stage.scene.camera!;
            // Turns the viewport from fractions of the canvas into pixels, which `Project` needs
            // to return a point that can be tapped.
            const viewport = camera.viewport.toGlobal(300, 300);
            camera.position.addInPlaceFromFloats(20, 0, 20);
            // The transform matrix used below belongs to the last drawn frame, so a frame is
            // needed after the camera has moved.
            stage.render();
            // Finds where a point one unit above the person's position appears on the canvas. The
            // identity matrix stands for no further transform, since the point is already in world
            // coordinates.
            const at = Vector3.Project(
                new Vector3(20, 1, 20),
                Matrix.Identity(),
                stage.scene.impl.getTransformMatrix(),
                viewport,
            );
            // The second point, close to the corner, is the counter-check: nobody is there, so no
            // number may come back.
            const picked = [stage.scene.impl.pickBox(at.x, at.y).rayID, stage.scene.impl.pickBox(2, 2).rayID];
            // The stage is shared, and the texture tests expect the middle of the canvas to show
            // the centre of the scene.
            camera.position.subtractInPlace(new Vector3(20, 0, 20));
            return picked;
        });
        expect(rayID).toEqual([42, undefined]);
    });
});

describe('a phone with a weak GPU', () => {
    it('shows people as others do', async () => {
        const pictures: number[][] = [];
        for (const isWeak of [false, true]) {
            const phone = await openStage(300, 300, isWeak);
            await phone.page.evaluate(async () => {
                const names = ['mod_student04', 'mod_student07', 'mod_cook01', 'mod_student04'];
                const { stage } = window;
                // The fourth person is a copy of the first, so copies are compared too. Each one
                // is turned differently, by 0 to 3.
                await Promise.all(names.map((name, i) => stage.put(name, 'mod/', [i - 1.5, 0, i % 2], i)));
                await stage.scene.impl.whenReadyAsync();
            });
            pictures.push(await phone.page.evaluate(gridOfColors));
            expect(phone.errors).toEqual([]);
            await phone.close();
        }
        // Two blank pictures would be equal, so the first must show enough colours before the
        // comparison means anything.
        expect(new Set(pictures[0]).size).toBeGreaterThan(15);
        // Less than 2 percent of 900 points means that at most 17 may differ.
        expect(difference(pictures[0], pictures[1])).toBeLessThan(2);
    });
});

/** Returns a glTF file with one large triangle, which has a texture and a colour. */
const paper = (image: string, color: number[]) => {
    // Three corners at height 0, together nine floats or 36 bytes. The texture coordinates are
    // read from the same bytes, as (-9, 0), (-9, 9) and (0, -9). They needn't fit, because the
    // pictures used here have a single colour.
    const triangle = new Float32Array([-9, 0, -9, 9, 0, -9, 0, 0, 12]);
    const uri = `data:application/octet-stream;base64,${Buffer.from(triangle.buffer).toString('base64')}`;
    const ofFloats = { bufferView: 0, componentType: 5126, count: 3 };
    return {
        asset: { version: '2.0' },
        scenes: [{ nodes: [0] }],
        nodes: [{ mesh: 0 }],
        meshes: [{ primitives: [{ attributes: { POSITION: 0, TEXCOORD_0: 1 }, material: 0 }] }],
        materials: [
            {
                name: 'paper',
                doubleSided: true,
                extensions: { KHR_materials_unlit: {} },
                pbrMetallicRoughness: { baseColorFactor: color, baseColorTexture: { index: 0 } },
            },
        ],
        textures: [{ source: 0 }],
        images: [{ uri: image }],
        accessors: [
            { ...ofFloats, type: 'VEC3', min: [-9, 0, -9], max: [9, 0, 12] },
            { ...ofFloats, type: 'VEC2' },
        ],
        bufferViews: [{ buffer: 0, byteLength: 36 }],
        buffers: [{ uri, byteLength: 36 }],
    };
};

/** Draws files at the same place until they show the colour, or for 600 frames. Returns colour and loaded textures. */
const look = (files: string[], folder: string, color: number[]) =>
    game.page.evaluate(
        async ([names, path, wanted]) => {
            const { stage } = window;
            const models = await Promise.all(names.map((name) => stage.put(name, path, [0, 3, 0])));
            // Arrays are compared as text, such as `255,0,255,255`. With the pause of 25 ms, the
            // loop gives up after 15 seconds at the earliest, and the caller then sees the wrong
            // colour.
            for (let i = 0; i < 600 && String(stage.colorAt(150, 150)) !== String(wanted); i++) {
                stage.render();
                await new Promise((done) => setTimeout(done, 25));
            }
            // Read before the models are disposed, which can remove their textures from the cache.
            // Textures without an address are dropped.
            const pictures = stage.scene.engine.getLoadedTexturesCache().flatMap(({ url }) => url ?? []);
            // Clears the place for the next test. No frame is drawn after this, so `colorAt` still
            // reads the last picture.
            for (const model of models) model.dispose();
            return { color: stage.colorAt(150, 150), pictures: pictures.filter((url) => url.includes(path)) };
        },
        [files, folder, color] as const,
    );

describe('a texture', () => {
    it('that is missing leaves the plain colour of its material', async () => {
        await game.page.route('**/broken/**', (route) =>
            route.request().url().endsWith('.gltf')
                ? route.fulfill({ json: paper('none.png', [1, 0, 1, 1]) })
                : route.fulfill({ status: 404, body: '' }),
        );
        const violet = [255, 0, 255, 255];
        expect((await look(['broken'], 'broken/', violet)).color).toEqual(violet);
    });

    it('that fails at first is shown as soon as it comes', async () => {
        // The first request for the picture takes the 503, and later ones find the list empty and
        // get the green picture. The white material leaves the colour of the texture unchanged.
        const answers: object[] = [{ status: 503 }];
        const green =
            '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><path fill="#0f0" d="M0 0h4v4H0"/></svg>';
        await game.page.route('**/late/**', (route) =>
            route.fulfill(
                route.request().url().endsWith('.gltf')
                    ? { json: paper('leaf.png', [1, 1, 1, 1]) }
                    : (answers.pop() ?? { contentType: 'image/svg+xml', body: green }),
            ),
        );
        expect((await look(['late'], 'late/', [0, 255, 0, 255])).color).toEqual([0, 255, 0, 255]);
        // Proves that the failing answer was really used.
        expect(answers).toEqual([]);
    });

    it('that was shipped in a compressed form is shown, and loaded once for all models', async () => {
        // Four by four green pixels.
        const fields = [0x04030201, 0, 1, 0, 0x83f0, 0, 4, 4, 0, 0, 1, 1, 0, 8, 0x07e007e0, 0];
        const identifier = [0xab, 0x4b, 0x54, 0x58, 0x20, 0x31, 0x31, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a];
        // 12 bytes of identifier and 16 fields of four bytes make 76 bytes. The fields are written
        // with their lowest byte first, so 0x04030201 becomes 1, 2, 3, 4.
        const picture = Buffer.from([...identifier, ...new Uint8Array(Uint32Array.from(fields).buffer)]);
        await game.page.route('**/shipped/**', (route) =>
            route.request().url().endsWith('.gltf')
                ? route.fulfill({ json: paper('green.png', [1, 1, 1, 1]) })
                : route.fulfill({ body: picture }),
        );
        await game.page.evaluate(() => {
            const { ZUSYS } = _$zu.require('zu_sys/index');
            ZUSYS.Depend.recordForRuntimeFullName('res_3d/models/shipped/green.s3tc.ktx');
        });
        // `put` copies only models with the same file name, so `one` and `two` are loaded
        // separately. Their common picture must still be in the cache just once, under the `.png`
        // name that the models use.
        expect(await look(['one', 'two'], 'shipped/', [0, 255, 0, 255])).toEqual({
            color: [0, 255, 0, 255],
            pictures: ['res_3d/models/shipped/green.png'],
        });
    });
});
