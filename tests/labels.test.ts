/*
 * Hangs twenty labels in a 3D scene and judges them by the pixels that reach the canvas.
 * `hangLabels` runs inside the page, so it takes its modules from `_$zu.require` and can't use
 * anything else from this file. It counts framebuffer bindings to find out whether something is
 * drawn off screen, compares pictures before and after a change, and returns a plain summary for
 * the test to compare. The steps build on each other: cloning, moving and destroying label 3
 * changes what later steps find.
 */
import { afterAll, expect, it } from 'vitest';
import { addScreens, openScreens } from '../tools/widgets/screens_page';
import { closeBrowser, openGame } from './game';

afterAll(closeBrowser);

const hangLabels = async () => {
    const { ZUSYS } = _$zu.require('zu_sys/index');
    const batch = new ZUSYS.BatchLoad.BatchLoad(['zu_babylon/']);
    // The callback is added before the start, so the end of loading can't be missed. The modules
    // required below need this package.
    await new Promise((done) => {
        batch.addResult(done);
        batch.start();
    });
    const { SceneManager } = _$zu.require('zu_babylon/scene');
    const { CameraTool } = _$zu.require('zu_babylon/scene_tool');
    const { createSchoolCamera, lookAtGround } = _$zu.require('zu_babylon/look/camera');
    const { MixGUIBabylon, UVData } = _$zu.require('zu_common/mix_render/mix_gui_babylon');
    const { MixComponent } = _$zu.require('zu_common/mix_render/component');
    const { getGlobal } = _$zu.require('zu_utils/util/frame_mgr');
    const canvas = document.querySelector('canvas')!;
    // A canvas returns the same object for each request of this type, so the `bindFramebuffer`
    // replaced below is also the one that other users of this context call.
    const gl = canvas.getContext('webgl')!;
    SceneManager.init(canvas);
    const scene = SceneManager.createScene('MAIN_SCENE');
    const camera = createSchoolCamera('indexCamera', scene.impl);
    lookAtGround(camera, 0, 0);
    CameraTool.changeCameraOrth(camera, 12, canvas.width, canvas.height);
    scene.addCamera(camera);
    scene.setCurrCamera('indexCamera');
    scene.active();
    SceneManager.setMainScene(scene);
    MixGUIBabylon.setDefaultFont = _$zu.require('app_a/util/default_style').setDefaultFont;
    MixGUIBabylon.Init((globalThis as unknown as { vdocument: unknown }).vdocument);
    const layer = new MixGUIBabylon(scene);
    const { Matrix, Vector3 } = _$zu.require('@babylonjs/core/Maths/math.vector');
    const wname = 'tests-scene3d-screens-label';
    const right = camera.getDirection(new Vector3(1, 0, 0));
    const up = camera.getDirection(new Vector3(0, 1, 0));
    const labels = Array.from({ length: 20 }, (_, i) => {
        const prop = { width: 200, height: 100, text: `第${i + 1}名` };
        const label = layer.createMixComponent({ mname: `label${i}`, width: 2.4, height: 1.2 }, { wname, prop });
        // Four columns and five rows in the plane that faces the camera. Label 0 is 4.35 to the
        // left and 4 down, label 19 is 4.35 to the right and 4 up. Steps of 2.9 and 2 exceed the
        // label size of 2.4 by 1.2, so labels don't overlap.
        const position = right.scale(((i % 4) - 1.5) * 2.9).add(up.scale((Math.floor(i / 4) - 2) * 2));
        label.updateMesh({ position: position.asArray() });
        return label;
    });
    /** Returns the pixels at a label's position. */
    const pictureOf = (label: (typeof labels)[number]) => {
        const viewport = camera.viewport.toGlobal(canvas.width, canvas.height);
        const view = scene.impl.getTransformMatrix();
        const { x, y } = Vector3.Project(label.meshObj.position, Matrix.Identity(), view, viewport);
        const [width, height] = [80, 36];
        const pixels = new Uint8Array(width * height * 4);
        // `readPixels` counts rows from the bottom, but the projected `y` counts from the top. For
        // a canvas 960 high and a `y` of 300, the area of 36 rows starts at 960 - 300 - 18 = 642.
        const bottom = canvas.height - Math.round(y) - height / 2;
        gl.readPixels(Math.round(x) - width / 2, bottom, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
        return pixels;
    };
    /** Draws a frame and reads it at once: afterwards the browser clears the canvas. */
    const look = () => {
        SceneManager.renderLoop();
        return labels.map(pictureOf);
    };
    // Returns the share of pixels, from 0 to 1, whose channels all differ from `color` by less
    // than 12. Given three channels, it ignores alpha: 250, 100, 90 counts as the coral 255, 107,
    // 87.
    const shareOf = (pixels: Uint8Array, color: number[]) => {
        let count = 0;
        for (let i = 0; i < pixels.length; i += 4) {
            if (color.every((value, channel) => Math.abs(pixels[i + channel] - value) < 12)) count++;
        }
        return count / (pixels.length / 4);
    };
    const bind = gl.bindFramebuffer.bind(gl);
    let drawn = 0;
    gl.bindFramebuffer = (target, frame) => {
        // Binding null selects the canvas itself, so only drawing into a texture is counted.
        if (frame) drawn++;
        bind(target, frame);
    };
    // Resets the counter and waits for eight `setAfter` callbacks, one after the other. Returns
    // how often a framebuffer was bound meanwhile.
    const frames = async () => {
        drawn = 0;
        for (let i = 0; i < 8; i++) await new Promise((done) => getGlobal().setAfter(done));
        return drawn;
    };
    getGlobal().setPermanentBefore(SceneManager.renderLoop);
    // Two rounds let the first drawing of the labels settle. Only the third is measured, and it
    // must count 0.
    await frames();
    await frames();
    const atRest = await frames();
    const before = look();
    // Changes one label only. Afterwards `changed` requires new bindings, and `renewed` must list
    // index 0 alone, as the other nineteen pictures have to stay identical to the byte.
    labels[0].updateUI({ text: '新' });
    const changed = await frames();
    const after = look();
    // Noted while label 3 still exists, because `reused` compares its place in the texture with
    // that of a label created after its removal.
    const rects = labels.map(({ mapbox }) => `${mapbox!.x},${mapbox!.y}`);
    const copy = labels[3].clone({ mname: 'copy', width: 2.4, height: 1.2 });
    copy.updateMesh({ position: labels[3].meshObj.position.asArray() });
    // Moves the original out of the way, so that the picture at its old position can only come
    // from the copy.
    labels[3].updateMesh({ position: [0, -99, 0] });
    SceneManager.renderLoop();
    const copied = pictureOf(copy).join() === before[3].join();
    const count = () => {
        let hanging = 0;
        MixComponent.forEach(() => {
            hanging++;
        });
        return hanging;
    };
    // The key is present but undefined, and the value from the first argument must still replace
    // it.
    const given = { OrignalPlane: undefined };
    layer.assignMeshInitData({ OrignalPlane: layer.orignalPlane }, given);
    // Writing starts at index 1, so the 0 in front has to remain and the result is 0 to 8.
    const corners = [0];
    new UVData([1, 2, 3, 4, 5, 6, 7, 8]).toArray(corners, 1);
    const counts = [count()];
    // The clone is expected to go with its original: twenty labels and one copy make 21, and 19
    // remain.
    labels[3].destroy();
    counts.push(count());
    // Has the same `wname` and pixel size as label 3 and is created after its removal, so it
    // should get the rectangle that became free.
    const again = layer.createMixComponent(
        { mname: 'again', width: 2, height: 1 },
        { wname, prop: { width: 200, height: 100, text: '' } },
    );
    // Properties are evaluated from top to bottom. `getError` comes last, so it also covers the
    // attempt to create a label with an unknown `wname`, which must only yield an inactive
    // component.
    return {
        atRest,
        changed: changed > 0,
        // Each label has white text on a coral background, and all labels differ.
        drawn: before.filter((one) => shareOf(one, [255, 107, 87]) > 0.3 && shareOf(one, [255, 255, 255]) > 0.02)
            .length,
        different: new Set(before.map((one) => one.join())).size,
        renewed: before.flatMap((one, i) => (one.join() === after[i].join() ? [] : [i])),
        places: new Set(rects).size,
        copied,
        isGiven: given.OrignalPlane === layer.orignalPlane,
        corners,
        counts,
        reused: `${again.mapbox.x},${again.mapbox.y}` === rects[3],
        unknown: layer.createMixComponent(
            { mname: 'none', width: 1, height: 1 },
            { wname: 'none', prop: { width: 9, height: 9 } },
        ).isActive,
        error: gl.getError(),
    };
};

it('the scene shows twenty labels, and their texture is only drawn again when one changes', async () => {
    const game = await openScreens(openGame, { width: 512, height: 960 });
    expect(await addScreens(game.page, 'tests/scene3d/screens')).toEqual([]);
    const seen = await game.page.evaluate(hangLabels);
    await game.picture('labels');
    expect(seen).toEqual({
        atRest: 0,
        changed: true,
        drawn: 20,
        different: 20,
        renewed: [0],
        places: 20,
        copied: true,
        isGiven: true,
        corners: [0, 1, 2, 3, 4, 5, 6, 7, 8],
        counts: [21, 19],
        reused: true,
        unknown: false,
        error: 0,
    });
    await game.close();
});
