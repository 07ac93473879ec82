import { fence } from 'content/campus/land';
import { box } from 'content/models/kit/box';
import { blend } from 'content/models/kit/colour';
import { plate } from 'content/models/kit/flat';
import { type Copy, furnitureShade, type Part, type Shading } from 'content/models/kit/model';
import { P } from 'content/models/kit/palette';
import { ball, lathe } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { LAWN } from './gardens';
import { copiesByRegion } from './regions';

function pickets(): Shape {
    const shape = new Shape();
    for (let i = 0; i < 5; i++) {
        const picket = plate([-0.12, 0, 0.12, 0, 0.12, 0.54, 0, 0.68, -0.12, 0.54], 0.07, 0, P.white, false);
        shape.add(picket.move(-0.8 + i * 0.4, 0.02, 0.03));
    }
    for (const y of [0.18, 0.42]) shape.add(box(2, 0.09, 0.05, 0, '#FFF3E0').move(0, y, -0.035));
    return shape;
}

export function fences(): Part[] {
    const along: Record<'x' | 'z', Copy[]> = { x: [], z: [] };
    for (const [[x0, z0], [x1, z1]] of fence) {
        const length = Math.hypot(x1 - x0, z1 - z0);
        const count = Math.round(length / 2);
        for (let i = 0; i < count; i++) {
            const t = (i + 0.5) / count;
            const stretch = length / count / 2;
            const isX = z0 === z1;
            along[isX ? 'x' : 'z'].push({
                at: [x0 + (x1 - x0) * t, LAWN, z0 + (z1 - z0) * t],
                scale: isX ? [stretch, 1, 1] : [1, 1, stretch],
            });
        }
    }
    const shading: Shading = { ...furnitureShade, strength: 0.6 };
    return [
        ...copiesByRegion({ name: 'fence_x', shape: pickets(), shading, still: true }, along.x),
        ...copiesByRegion({ name: 'fence_z', shape: pickets().turn(0, -90), shading, still: true }, along.z),
    ];
}

export const streetLamp = (): Shape =>
    join(
        lathe([0.16, 0, 0.16, 0.06, 0.08, 0.12, 0.052, 0.2, 0.046, 1.78], 7, P.iron),
        lathe([0.046, 1.76, 0.13, 1.8, 0.14, 1.85, 0.11, 1.88], 7, P.iron),
        lathe([0.07, 2.25, 0.075, 2.28, 0.03, 2.32, 0.02, 2.37, 0, 2.385], 6, P.iron),
        ball(0.2, 0.21, 0.2, 10, 6, (_p, n) => blend('#FFE9B4', '#FFFDF2', n[1] * 0.6 + 0.4))
            .move(0, 2.06, 0)
            .shine(),
    );
