import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import { type Shown, Walkers } from './walkers';

const FRAME = 16;
/** Id of a character whose lane has almost no offset along x. */
const ON_HIS_WAY = 17;

let time = performance.now();
beforeEach(() => vi.spyOn(performance, 'now').mockImplementation(() => time));
afterEach(() => vi.restoreAllMocks());

test.each([
    [1, 0.15],
    [2, 0.25],
])(
    'walkers reach their simulated position during a pause, and then continue evenly: %i simulated frames per displayed one',
    (framesEach, longestStep) => {
        const frame = { curTime: 0 };
        const pause = { isPause: false, speedRate: 1 } as PauseSingle;
        const walkers = new Walkers(frame as FrameTime, pause);
        const who = { uname: 'somebody', node: { position: { x: 0, y: 0, z: 0 } } } as unknown as Shown;
        let x = 0;
        const live = (pictures: number) =>
            Array.from({ length: pictures }, () => {
                time += FRAME * framesEach;
                for (let i = 0; i < framesEach && !pause.isPause; i++) {
                    frame.curTime += FRAME;
                    x += 0.06;
                    walkers.move(ON_HIS_WAY, who, [x, 0, 0]);
                }
                const before = who.node.position.x;
                walkers.show();
                return who.node.position.x - before;
            });

        live(200);
        expect(x - who.node.position.x).toBeGreaterThan(1);
        pause.isPause = true;
        live(60);
        expect(Math.abs(x - who.node.position.x)).toBeLessThan(0.3);
        pause.isPause = false;
        const steps = live(200);
        expect(Math.min(...steps)).toBeGreaterThanOrEqual(0);
        expect(Math.max(...steps)).toBeLessThan(longestStep);
        expect(x - who.node.position.x).toBeGreaterThan(1);
    },
);
