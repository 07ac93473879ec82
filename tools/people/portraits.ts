import { mkdir } from 'node:fs/promises';
import 'content/pictures/all';
import { arm, HEAD_BACK, loop, stand, turn } from 'content/people/motion';
import { personOf } from 'content/people/portrayed';
import { drawFinely } from 'content/people/round';
import { skeleton } from 'content/people/skeleton';
import { photoFolder, requestedPhotos } from 'content/pictures/photos';
import { openStudio } from './photo/shoot';

const rest = (build: string) =>
    loop(1, (_phase, pose) => {
        turn(pose, { head: [HEAD_BACK + 0.08, -0.06, 0.05] });
        arm(pose, 'L', 0.05, 0.12, 0.2);
        arm(pose, 'R', 0.05, 0.12, 0.2);
        stand(pose, build, 0.02);
    });
const greet = (build: string) =>
    loop(1, (phase, pose) => {
        rest(build).pose(phase, pose);
        arm(pose, 'R', 0.45, 1.35, 1.5);
    });

/** Height at which the camera looks, and half the height of the visible area. */
const frames = {
    bust: (head: number, hat: boolean) =>
        hat ? { y: head + 0.17, size: 0.77 } : { y: head + 0.05, size: head > 1.2 ? 0.62 : 0.7 },
    figure: (head: number, hat: boolean) => {
        const height = head + (hat ? 0.8 : 0.55);
        return { y: height / 2, size: Math.max(head > 1.2 ? 1 : 1.1, height / 2 + 0.03) };
    },
};
const SIZE = { bust: [360, 360], figure: [384, 714] } as const;

/** Renders the portraits with these names, and calls `onPhoto` with each file. */
export async function photographPeople(names: string[], onPhoto: (file: string) => void): Promise<void> {
    const people = Object.fromEntries(
        names.map((name) => [name, () => drawFinely(() => personOf(requestedPhotos.get(name)!.look))]),
    );
    const studio = await openStudio({ people, clips: { rest, greet } });
    await mkdir(photoFolder, { recursive: true });
    for (const name of names) {
        const { cut, look } = requestedPhotos.get(name)!;
        const { build } = studio.cast.figures.find(({ id }) => id === name)!;
        const head = skeleton.builds[build].head[1] + 0.3;
        const { y, size } = frames[cut](head, !!look.isCook);
        const [width, height] = SIZE[cut];
        const clip = cut === 'figure' ? 'greet' : 'rest';
        await studio.take(
            {
                people: [{ id: name, clip, at: [0, 0, 0], turn: 293 }],
                at: [0, y, 0],
                size,
                width,
                height,
                pitch: 6,
                cutout: true,
            },
            `${photoFolder}/${name}.png`,
        );
        onPhoto(`${photoFolder}/${name}.png`);
    }
    await studio.close();
}
