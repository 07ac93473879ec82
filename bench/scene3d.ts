import { cla01 } from 'content/rooms/cla01';
import { openStage } from '../tests/scene3d/stage';
import { measureGame } from '../tools/bench/measure';

const PEOPLE = 60;
const MIDDLE = [-4, -9.5];

const furniture = [{ model: 'cla01wall', at: [0, 0], turn: 0 }, ...cla01.pieces].map(({ model, at: [x, z], turn }) => ({
    model,
    at: [x - MIDDLE[0], 0, z - MIDDLE[1]],
    turn: (turn * Math.PI) / 180,
}));

const FRAMES = 300;

/** Puts furniture and animated people on the stage. `stage.walk` moves the people for one frame. */
const furnish = async ({ things, people }: { things: typeof furniture; people: number }) => {
    const { stage } = window;
    const placed = await Promise.all(things.map(({ model, at, turn }) => stage.put(model, 'v2/', at, turn)));
    for (const mesh of placed.flatMap((model) => model.rootImpl!.getChildMeshes())) mesh.freezeWorldMatrix();
    const names = Array.from({ length: people }, (_, i) => `mod_student${String((i % 14) + 1).padStart(2, '0')}`);
    const crowd = await Promise.all(names.map((name) => stage.put(name, 'mod/', [0, 0, 0])));
    crowd.forEach((person, i) => {
        person.setAnim({ animName: ['walk', 'run', 'idle'][i % 3], isLoop: true, speed: 0.9 + (i % 7) * 0.04 });
    });
    stage.walk = (time) =>
        crowd.forEach((person, i) => {
            const angle = time / 300 + i;
            const [x, z] = [((i % 10) - 4.5) * 0.8, (i / 10 - 3) * 1.2];
            person.setPosition([x + Math.sin(angle), 0, z + Math.cos(angle)]);
            person.setRotate([0, angle, 0]);
        });
};

const play = async (frames: number) => {
    const { stage } = window;
    for (let frame = 0; frame < frames; frame++) {
        stage.walk?.(frame);
        stage.render();
        // The browser draws in another process. Reading a pixel waits until that process has caught up.
        if (frame % 10 === 9) stage.colorAt(0, 0);
    }
};

/** Returns the main thread's CPU time per frame in milliseconds, without software rendering and other programs. */
const measureClassroom = async (people: number) => {
    const game = await openStage(64, 112);
    await game.page.evaluate(furnish, { things: furniture, people });
    await game.page.evaluate(play, FRAMES / 3);
    const session = await game.page.context().newCDPSession(game.page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const seconds = async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        return metrics.find(({ name }) => name === 'TaskDuration')!.value;
    };
    const start = await seconds();
    await game.page.evaluate(play, FRAMES);
    const time = ((await seconds()) - start) * 1000;
    await game.close();
    return Number((time / FRAMES).toFixed(2));
};

measureGame(`${PEOPLE} animated people in a furnished classroom`, async () => ({
    'ms of script a frame': await measureClassroom(PEOPLE),
    'without the people': await measureClassroom(0),
}));
