import type { Game } from '../tests/game';
import { openSchoolPage } from '../tests/school3d/school';
import { measureGame } from '../tools/bench/measure';

const PEOPLE = 60;
/** Centre of the view, and half its height in units. */
const VIEW = { x: 29, z: 8, size: 12.5 };
const FRAMES = 600;

/** Adds people until there are `people`, and runs the school to a break between lessons, when they walk about. */
const fill = async ({ people, view }: { people: number; view: typeof VIEW }) => {
    const { school } = window;
    const { Entity } = _$zu.require('zu_utils/util/ecs');
    const { NpcTypeC } = _$zu.require('app_b/ecs/component/npc_fun_c');
    const { NpcCreateCmdC } = _$zu.require('app_b/ecs/component/npc_cmd_c');
    const characters = school.world.fetchData(Entity, NpcTypeC);
    const creation = school.world.single(NpcCreateCmdC) as { createNpc(state: string, type: number): void };
    while (characters.size() < people) creation.createNpc('go_enrolment', 2);
    // Draws everything in each frame, as on devices with a GPU.
    const { SceneMeshesOpt } = _$zu.require('app_b/scene/optimize/scene_meshes_opt');
    Object.assign(SceneMeshesOpt.get(school.scene), { backdrops: undefined });
    school.until(275);
    school.look(view.x, view.z, view.size);
    await school.settle();
    return characters.size();
};

/** Returns the number of draw calls and triangles of a frame. */
const countDrawing = () => {
    const gl = document.querySelector('canvas')!.getContext('webgl') as WebGL2RenderingContext;
    const { drawElements, drawElementsInstanced } = gl;
    const drawn = { calls: 0, triangles: 0 };
    const count = (corners: number, copies = 1) => {
        drawn.calls++;
        drawn.triangles += (corners / 3) * copies;
    };
    gl.drawElements = (mode, corners, type, offset) => {
        count(corners);
        drawElements.call(gl, mode, corners, type, offset);
    };
    gl.drawElementsInstanced = (mode, corners, type, offset, copies) => {
        count(corners, copies);
        drawElementsInstanced.call(gl, mode, corners, type, offset, copies);
    };
    window.school.render();
    Object.assign(gl, { drawElements, drawElementsInstanced });
    return drawn;
};

/** Runs frames with empty draw calls: on devices with a GPU, scripts don't wait for the drawing. */
const play = ({ frames, isAlive }: { frames: number; isAlive: boolean }) => {
    const { school } = window;
    const gl = document.querySelector('canvas')!.getContext('webgl') as WebGL2RenderingContext;
    const { drawElements, drawElementsInstanced } = gl;
    Object.assign(gl, { drawElements() {}, drawElementsInstanced() {} });
    for (let frame = 0; frame < frames; frame++) {
        if (isAlive) school.run(1);
        school.render();
    }
    Object.assign(gl, { drawElements, drawElementsInstanced });
};

/** Returns the CPU time of the page's main thread per frame in milliseconds. */
const measureFrames = async (game: Game, isAlive: boolean) => {
    await game.page.evaluate(play, { frames: FRAMES / 3, isAlive });
    const session = await game.page.context().newCDPSession(game.page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const seconds = async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        return metrics.find(({ name }) => name === 'TaskDuration')!.value;
    };
    const start = await seconds();
    await game.page.evaluate(play, { frames: FRAMES, isAlive });
    return Number(((((await seconds()) - start) * 1000) / FRAMES).toFixed(2));
};

measureGame(`the furnished school with ${PEOPLE} people`, async () => {
    const game = await openSchoolPage(128, 240);
    const people = await game.page.evaluate(fill, { people: PEOPLE, view: VIEW });
    const { calls, triangles } = await game.page.evaluate(countDrawing);
    const alive = await measureFrames(game, true);
    const still = await measureFrames(game, false);
    await game.close();
    return {
        people,
        'draw calls': calls,
        triangles: Math.round(triangles),
        'ms of script a frame': alive,
        'when nothing moves on': still,
    };
});
