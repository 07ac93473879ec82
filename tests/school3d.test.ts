/*
 * Drives the real school in one browser page and checks pooling, effects, camera and lamps from
 * outside. A test hands a function to game.page.evaluate, which runs it inside the page, where
 * window.school and _$zu exist; just its returned plain data comes back to be compared here. The
 * page opened in beforeAll is shared, so the world's time, pooled objects and replaced methods
 * carry over from one test to the next. Time is moved by hand through school.run, render and
 * impl._animate, with short timeouts where promises or timers of the page must get a turn.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeBrowser, type Game } from './game';
import { openSchoolPage } from './school3d/school';

let game: Game;

beforeAll(async () => {
    game = await openSchoolPage(96, 160);
    // The tests start with a loaded scene, because settle returns only after the counted loads
    // have been quiet for a while.
    await game.page.evaluate(() => window.school.settle());
});

afterAll(async () => {
    await game.close();
    await closeBrowser();
});

/** Simulates a day. Renders after each second, without draw calls. Returns how many people and objects exist. */
const liveADay = async () => {
    const { school } = window;
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { NpcTypeC } = _$zu.require('app_b/ecs/component/npc_fun_c');
    const { Entity } = _$zu.require('zu_utils/util/ecs');
    // Asking a canvas again for the same context type returns the same object, so methods replaced
    // on it also change for other code that draws through this context.
    const gl = document.querySelector('canvas')!.getContext('webgl') as WebGL2RenderingContext;
    const { drawElements, drawElementsInstanced } = gl;
    Object.assign(gl, { drawElements() {}, drawElementsInstanced() {} });
    const { impl } = school.scene;
    // Alternating 62 and 63 frames gives 62.5 on average, so the 720 passes make 45,000 frames.
    for (let second = 0; second < 720; second++) {
        school.run(62 + (second % 2));
        // Animation time is advanced by hand, two steps of 200 ms for each pass, so it does not
        // depend on how fast the loop really runs.
        for (let i = 0; i < 2; i++) impl._animate(200);
        school.render();
        // Without this pause, 36 times in the day, the loop would hold the page's only thread and
        // timers and finished loads would wait until the end.
        if (second % 20 === 0) await new Promise((done) => setTimeout(done, 0));
    }
    // The drawing functions go back before the counts are taken, since later tests render in the
    // same page.
    Object.assign(gl, { drawElements, drawElementsInstanced });
    const pool = SchoolScene.recycle!;
    const people = school.world.fetchData(Entity, NpcTypeC).size();
    // renderModelMap holds a map of models for each key; this flattens the inner maps into one
    // list.
    const shown = [...pool.renderModelManage.renderModelMap.values()].flatMap((models) => [...models.values()]);
    // A model counts as ownerless when it names a parent that findTransformNode cannot find.
    // Models without a parent name are left out.
    return {
        people,
        places: pool.optNode.nodeMap.size,
        models: pool.optModel.modelMap.size,
        shadows: pool.optNpcShadow.npcShadowMap.size,
        ownerless: shown.filter(({ parentName }) => parentName && !pool.findTransformNode(parentName)).length,
        meshes: impl.meshes.length,
    };
};

it('needs no more objects on the second day than on the first', async () => {
    const first = await game.page.evaluate(liveADay);
    // Continues in the world that the first call left behind, so anything not given back on the
    // first day is still counted here.
    const second = await game.page.evaluate(liveADay);
    expect(first.shadows).toBe(first.people);
    // The number of people may differ between the days, so growth is measured per person. With 4
    // more people, exactly 12 more places and 4 more models are expected; a single leaked object
    // breaks the equality.
    expect(second.places - first.places).toBe((second.people - first.people) * 3);
    expect(second.models - first.models).toBe(second.people - first.people);
    expect([first.ownerless, second.ownerless]).toEqual([0, 0]);
    // Meshes are allowed some growth: from 1000 on the first day, the second must stay below 1050.
    expect(second.meshes / first.meshes).toBeLessThan(1.05);
}, 180_000);

it('numbers objects of the pool, and places them as requested', async () => {
    const seen = await game.page.evaluate(async () => {
        const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
        const pool = SchoolScene.recycle!;
        const spot = 'school01$spot';
        const create = (model: string, at?: number[], turn?: number[]) =>
            pool.createModel(model, 'a_desk', spot, spot, at, turn)!;
        // The node returns its own number, from which the numbers of the later objects are
        // counted, so the test does not depend on how many objects the pool has already numbered.
        const first = pool.createTransformNode(spot, 'school01', [20, 0, 10])!;
        // The order matters, because new objects take the next number. The desk gets first + 1; a
        // second desk under the same name gets undefined and uses up no number. The shadow then
        // gets first + 2, and asking for it again returns that same number.
        const numbers = [
            create('cladesk', [3, 0, 2], [0, Math.PI / 2, 0]),
            create('cladesk'),
            create('npc_shadow', [1, 0, 0]),
            create('npc_shadow'),
        ];
        const desk = pool.findModel(spot)!;
        // The root and its position are read only after the model has loaded.
        await desk.loadPromise;
        const { x, y, z } = desk.rootImpl!.getAbsolutePosition();
        // This is the position relative to the shadow's parent, so it stays 1, while the desk's
        // absolute place adds the node's: 20 + 3 = 23 and 10 + 2 = 12.
        const shadow = pool.findNpcShadow(spot)!.mesh.position.x;
        // Gives back the desk and then its node, so that the name is not left occupied in the
        // shared page.
        pool.recycleModel(spot);
        pool.recycleNode(spot);
        // The check for undefined comes before the subtraction, which would otherwise turn a
        // refused creation into NaN.
        return { numbers: numbers.map((number) => number && number - first), place: [x, y, z], shadow };
    });
    expect(seen).toEqual({ numbers: [1, undefined, 2, 2], place: [23, 0, 12], shadow: 1 });
});

it('render models throw in unsupported methods, and are listed by file', async () => {
    const seen = await game.page.evaluate(async () => {
        const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
        const { RenderModel } = _$zu.require('app_b/scene/render/model/render_model');
        const { RenderNpcShadow } = _$zu.require('app_b/scene/render/npcModel/npc_shadow');
        const { renderModelManage: manager, findTransformNode } = SchoolScene.recycle!;
        // Taking findTransformNode out of the pool detached it from its object, so the pool is
        // passed as this again.
        const root = findTransformNode.call(SchoolScene.recycle, 'school01');
        // Asked before RenderNpcShadow.Init, the manager knows no such model and returns
        // undefined. The same request after Init gives one.
        const unknown = manager.getRenderModel('npc_shadow', root);
        RenderNpcShadow.Init();
        const shadow = manager.getRenderModel('npc_shadow', root)!;
        // The calls are wrapped in functions so that each throws inside the try below, and one
        // error does not keep the others from being tried.
        const refusals = [() => shadow.rdState('happy'), () => shadow.rdAnimation(1), () => shadow.rdAnimationEnd(1)];
        // A method that did not throw would put its return value in the list, which then differs
        // from the three expected messages.
        const refused = refusals.map((call) => {
            try {
                return call();
            } catch (error) {
                return (error as Error).message;
            }
        });
        // The class is listed some time after Init returns. This polls for up to 100 times 20 ms,
        // about two seconds, and then goes on, so a missing entry shows up in the comparison and
        // not as a hang.
        for (let i = 0; i < 100 && !RenderModel.ClassNameList.has('npc_shadow'); i++) {
            await new Promise((done) => setTimeout(done, 20));
        }
        manager.recycleRenderModel(shadow.rdIndex, 'npc_shadow');
        return { unknown, refused, listed: RenderModel.OneStaticMeshNameList.includes('npc_shadow') };
    });
    const refused = Array(3).fill('Method not implemented.');
    expect(seen).toEqual({ unknown: undefined, refused, listed: true });
});

it('an effect stays with its new owner when the last one returns it too late', async () => {
    const seen = await game.page.evaluate(async () => {
        const { ParticleModelManage } = _$zu.require('app_b/scene/manage/particle_model_manage');
        const { impl } = window.school.scene;
        // Each take returns the model together with a recFlag, which identifies this particular
        // loan when the model is returned.
        const take = () => ParticleModelManage.recoveryPoolUsedModel('eff_money', undefined, [20, 0, 10])!;
        // Advances effects by 100 ms of animation time per round, at most 10 seconds, and pauses
        // between rounds so that timers and promises can run.
        const wait = async (isOver: () => boolean) => {
            for (let i = 0; i < 100 && !isOver(); i++) {
                impl._animate(100);
                await new Promise((done) => setTimeout(done, 10));
            }
        };
        const first = take();
        // The first effect has to end by itself, so that its model is free and the next take can
        // receive the same one.
        await wait(() => !first.model.isInUse);
        const second = take();
        // This is the late return: the model is in use again, but the flag belongs to the earlier
        // loan, so it must have no effect.
        ParticleModelManage.recoveryPoolEndModel('eff_money', first.recFlag);
        const isKept = second.model.isInUse;
        ParticleModelManage.recoveryPoolEndModel('eff_money', second.recFlag);
        // isSame guards the test itself. If the pool had handed out another model, isKept would be
        // true without proving anything.
        return { isSame: first.model === second.model, isKept, isBack: !second.model.isInUse };
    });
    expect(seen).toEqual({ isSame: true, isKept: true, isBack: true });
});

it('restores the camera when a room is closed while the camera still approaches', async () => {
    const seen = await game.page.evaluate(async () => {
        const { camera, look, render } = window.school;
        const { Interaction } = _$zu.require('app_b/scene/manage/interaction_manage');
        // Opens no screen, since this page has no GUI.
        Object.assign(_$zu.require('app_a/util/open'), { popNew() {} });
        // Renders for a span of real time, about every 16 ms, so that camera movements can
        // progress between the steps of the test.
        const pass = async (milliseconds: number) => {
            for (const end = performance.now() + milliseconds; performance.now() < end; ) {
                render();
                await new Promise((done) => setTimeout(done, 16));
            }
        };
        look(20, 10, 15);
        // Kept as plain numbers, because the camera object itself changes during the approach.
        const [size, x, z] = [camera.orthoTop, camera.position.x, camera.position.z];
        Interaction.areaRoomHit('school01$cla01');
        // Short enough that the camera is still on its way when the room is closed. The size read
        // next proves that the approach had begun.
        await pass(200);
        const near = camera.orthoTop!;
        Interaction.senceHandleClick();
        // Leaves ample time for the way back. The size must then match exactly, the position to
        // the nearest thousandth.
        await pass(2500);
        return {
            cameNearer: near < size!,
            size: camera.orthoTop! - size!,
            x: Math.round((camera.position.x - x) * 1000),
            z: Math.round((camera.position.z - z) * 1000),
        };
    });
    expect(seen).toEqual({ cameNearer: true, size: 0, x: 0, z: 0 });
});

it('keeps the place that was pressed under the finger, within the limits', async () => {
    const seen = await game.page.evaluate(() => {
        const { camera, look } = window.school;
        const { Interaction } = _$zu.require('app_b/scene/manage/interaction_manage');
        const { rayIntersectsPlane } = _$zu.require('app_b/utils/scene_tool');
        const { Plane } = _$zu.require('@babylonjs/core/Maths/math.plane');
        // The plane has normal (0, 1, 0) and offset 0, which is the ground at height 0. The result
        // is the spot on it under a pixel of the page.
        const ground = (x: number, y: number) => rayIntersectsPlane('indexCamera', x, y, new Plane(0, 1, 0, 0))!;
        const at = (x: number, y: number) => ({ x, y, clientX: x, clientY: y, sourceEvent: null });
        look(20, 10, 12);
        const pressed = ground(30, 40);
        Interaction.handleDown(at(30, 40));
        Interaction.handleMove(at(60, 90));
        // If dragging works, the spot that was under (30, 40) is now under (60, 90), so both
        // ground points coincide and slip is close to 0.
        const moved = ground(60, 90);
        // Each round drags from (5, 5) to (90, 150), lifts and presses again at the start. Sixty
        // long drags in one direction would carry the camera far outside without limits.
        for (let i = 0; i < 60; i++) {
            Interaction.handleMove(at(90, 150));
            Interaction.handleUp();
            Interaction.handleDown(at(5, 5));
        }
        // Ends the press that the last round of the loop began, so no drag stays active for later
        // tests.
        Interaction.handleUp();
        const { x, z } = camera.position;
        return {
            slip: Math.hypot(moved.x - pressed.x, moved.z - pressed.z),
            isInside: x >= -85 && x <= 20 && z >= -15 && z <= 53,
        };
    });
    expect(seen.slip).toBeLessThan(0.001);
    expect(seen.isInside).toBe(true);
});

it('furniture from the pool needs no draw call of its own', async () => {
    const seen = await game.page.evaluate(async () => {
        const { SPSInit } = _$zu.require('app_b/scene/optimize_init');
        const { CombineStaticManager } = _$zu.require('app_b/scene/render/sps/combine_static_manager');
        const { SceneMeshesOpt } = _$zu.require('app_b/scene/optimize/scene_meshes_opt');
        const { SceneNodeTree } = _$zu.require('zu_common/scene/component/scene_c');
        const { scene, world, look, render } = window.school;
        const tree = world.single(SceneNodeTree) as InstanceType<typeof SceneNodeTree>;
        const desk = [...tree.get().values()].find(
            ({ uname, pid }) => uname?.includes('$cla01$') && pid?.startsWith('cladesk'),
        )!;
        // Turns off the backdrops, which would replace everything static by an image.
        Object.assign(SceneMeshesOpt.get(scene), { backdrops: undefined });
        // Renders three times before counting, so changes made just before are taken into account.
        // The count is of meshes the scene considers for drawing.
        const countCalls = () => {
            for (let i = 0; i < 3; i++) render();
            return scene.impl.getActiveMeshCandidates().length;
        };
        const take = () => CombineStaticManager.get(desk.pid!, 7, scene);
        look(34, 8, 8);
        await SPSInit();
        const first = take()!;
        // Far outside the view, which is centred on x 34, so the count that follows serves as the
        // baseline without this piece.
        first.rdPosition(-500, 0, 12);
        const before = countCalls();
        first.rdPosition(34, 0, 8);
        const own = countCalls() - before;
        // Read before the piece goes back to the pool, where it no longer belongs to this test.
        const at = first.getPosition();
        first.recycle();
        // The recycled piece must be handed out first again, and the 49th request, at index 48,
        // must find nothing left.
        const taken = Array.from({ length: 49 }, take);
        // Returns what was taken; the optional call skips requests that got undefined.
        for (const piece of taken) piece?.recycle();
        const { createBatch } = _$zu.require('app_b/scene/render/sps/furniture');
        const things = ['window', 'par01_chair_3', 'RenderShijuan', 'RenderBook1Item4'];
        const more = await createBatch('things', scene, things);
        const meshesOf = (piece?: { meshes: unknown[] }) => piece?.meshes.length;
        return {
            own,
            at,
            isSame: taken[0] === first,
            last: taken[48],
            nobody: CombineStaticManager.get('piano', 1, scene),
            finest: meshesOf(CombineStaticManager.get('was01_toilets_4', 1, scene)),
            things: things.map((kind) => meshesOf(more.get(kind, 1))),
        };
    });
    expect(seen).toEqual({
        own: 0,
        at: [34, 0, 8],
        isSame: true,
        last: undefined,
        nobody: undefined,
        finest: 2,
        things: [1, 2, 1, 1],
    });
});

it('places books and papers from a batch exactly', async () => {
    const seen = await game.page.evaluate(async () => {
        const { createBatch } = _$zu.require('app_b/scene/render/sps/furniture');
        const { scene, render } = window.school;
        const batch = await createBatch('desks', scene, ['RenderBook1Item4', 'RenderShijuan']);
        const [book, paper] = ['RenderBook1Item4', 'RenderShijuan'].map((kind) => batch.get(kind, 1)!);
        /** Returns where the first mesh of a piece is drawn. */
        const draw = ({ meshes }: typeof book) => {
            // Rendering comes first, since the matrix shows where a piece was last drawn and not
            // where it was last put.
            render();
            return meshes[0].getWorldMatrix().getTranslation().asArray();
        };
        book.rdPosition(34, 1, 8);
        paper.rdPosition(30, 1, 5);
        const places = [draw(book), draw(paper)];
        // Moving the paper alone does not show yet: the next draw still gives x 30.
        paper.rdPosition(31, 1, 5);
        places.push(draw(paper));
        // Switching off the book is a change in the same batch, which brings the paper's pending
        // move along, so it is now drawn at x 31.
        book.rdEnable(false);
        places.push(draw(paper));
        // Turning the paper must leave its place untouched, so x stays 31.
        paper.rdRotation(0, 1, 0);
        places.push(draw(paper));
        return places;
    });
    const [first, second] = [
        [30, 1, 5],
        [31, 1, 5],
    ];
    // A paper that has moved is drawn with the next change in the batch.
    expect(seen).toEqual([[34, 1, 8], first, first, second, second]);
});

it('fades lamps out slowly, also while they still fade in', async () => {
    const seen = await game.page.evaluate(async () => {
        const { AnimationManage } = _$zu.require('app_b/scene/manage/preformed_animation_manage');
        const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
        const { LIGHT_TYPE } = _$zu.require('app_b/constant/school_con');
        const { impl } = window.school.scene;
        const [light] = SchoolScene.recycle.renderModelManage.modelsOf('m_light01').values();
        const pass = async (seconds: number) => {
            // Lets work that is already queued run before the first step of animation time.
            await new Promise((done) => setTimeout(done, 0));
            for (let i = 0; i < seconds * 10; i++) impl._animate(100);
            return light.model.isEnabled as boolean;
        };
        AnimationManage.playAllLightAnimation(LIGHT_TYPE.night, 1);
        // Half a second into a fade of one second, the lamp must already be enabled.
        const coming = await pass(0.5);
        AnimationManage.playAllLightAnimation(LIGHT_TYPE.day, 2);
        // The calls run in order: one second into the fade of two seconds the lamp is still on,
        // and two seconds later, at three in total, it is off. A fade cut short would fail at the
        // first reading.
        return [coming, await pass(1), await pass(2)];
    });
    expect(seen).toEqual([true, true, false]);
});

it('deactivates the mesh of a piece after it was highlighted', async () => {
    const seen = await game.page.evaluate(async () => {
        const { TemporaryModelManage } = _$zu.require('app_b/scene/manage/temporary_clone_manage');
        const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
        const { byNamegetRealPre } = _$zu.require('app_b/utils/school_scene_tool');
        const [room, desk] = ['school01$cla01', 'school01$cla01$cla01_desk01'];
        const count = () => SchoolScene.recycle.activeSceneMeshesOpt._meshes.length as number;
        // Counted afresh on each call; the difference from before tells how many meshes the
        // highlight adds.
        const before = count();
        TemporaryModelManage.initAreaRoomModelList([], [byNamegetRealPre(desk)], byNamegetRealPre(room));
        TemporaryModelManage.switchTemporaryModel(room, desk);
        await new Promise((done) => setTimeout(done, 100));
        const more = count() - before;
        TemporaryModelManage.stopTwinkle();
        // The first entry proves that highlighting did activate something, without which returning
        // to the old count would mean nothing.
        return [more > 0, count() - before];
    });
    expect(seen).toEqual([true, 0]);
});
