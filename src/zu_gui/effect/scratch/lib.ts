/*
 * Turns the path of a pressed pointer into a tapering, fading ribbon and writes it into the
 * buffers of a mesh. Pointer handlers keep the current position in clip space and a pressed flag;
 * a press also restarts the history. The trail itself moves on in update, which needs repeated
 * calls even when the pointer rests or is released. Each update shifts the history, drops repeated
 * points, smooths the rest into a fixed number of points, and rebuilds vertices, colours, UVs and
 * faces from them.
 */
import type { DataBufferCfg, Mesh } from 'zu_gui/effect/webgl';

export type Point = [x: number, y: number];
type Share = (t: number) => number;

const ROPE = 100;
const HISTORY = 20;
const FIRST = 5;
/** Distance between the first points of a trail on each axis, in clip space. Identical points would be dropped. */
const SPREAD = 0.0005;
const RIGHT_ANGLE = Math.PI / 2;

/**
 * Keeps an index within 0 and max, so that reads beyond either end of a list give its first or
 * last value.
 */
const clamp = (value: number, max: number) => Math.min(Math.max(value, 0), max);
const turn = ([x, y]: Point, angle: number): Point => {
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return [x * cos - y * sin, x * sin + y * cos];
};

/** Draws a ribbon along the path of a pressed pointer. */
export class MouseTrial {
    /** Maximum number of points that are removed from the trail in each frame. */
    static UpdateSpeed = 2;
    /**
     * An update with several steps stops removing points once the history is down to this length.
     * The first removal happens regardless.
     */
    static MinCount = 8;

    downFlag = false;
    /** Position of the pointer in clip space: from -1 to 1, with y upwards. */
    currX = 0;
    currY = 0;
    /**
     * Has to equal the length of points: smooth divides by it, and fill uses it as the border
     * between the left and the right edge in the vertex list.
     */
    ropeSize = ROPE;
    historySize = HISTORY;
    /** Last positions, newest first. */
    historyX: number[] = new Array(FIRST + HISTORY).fill(0);
    /**
     * Pairs with historyX by index, so both lists must be changed together.
     */
    historyY: number[] = new Array(FIRST + HISTORY).fill(0);
    points: Point[] = Array.from({ length: ROPE }, () => [0, 0]);
    weight = 10;
    /** Grid in pixels to which positions are rounded. */
    mistake = 5;
    color: [r: number, g: number, b: number] = [0, 0, 0];

    constructor(
        public mesh: Mesh | undefined,
        public gl: WebGLRenderingContext,
        public canvasWidth: number,
        public canvasHeight: number,
    ) {}

    /** Half the width of the ribbon at a fraction of its length. */
    weightFunction: Share = (t) => (Math.sin(Math.PI * t) * this.weight) / this.canvasWidth;

    /**
     * Replaces the old trail with five points around the pointer, at offsets of -0.001, -0.0005,
     * 0, 0.0005 and 0.001 on both axes. The update then drops the last and puts the exact position
     * in front. These five differ from their neighbours, which is enough for a ribbon to show at
     * once.
     */
    downCall([x, y]: Point) {
        this.downFlag = true;
        this.snap(x, y);
        const around = (place: number) => Array.from({ length: FIRST }, (_, k) => place + SPREAD * (k - 2));
        this.historyX = around(this.currX);
        this.historyY = around(this.currY);
        this.update(1);
    }

    moveCall([x, y]: Point) {
        if (this.downFlag) this.snap(x, y);
    }

    upCall() {
        this.downFlag = false;
    }

    /**
     * Rounds to the grid and converts pixels to clip space. With a grid of 5 and a width of 800, x
     * = 403 becomes 405, and then (405 - 400) / 800 * 2 = 0.0125. The sign of y is turned because
     * pixels count downwards.
     */
    private snap(x: number, y: number) {
        const { mistake, canvasWidth, canvasHeight } = this;
        const place = (value: number, size: number) => ((Math.round(value / mistake) * mistake - size / 2) / size) * 2;
        this.currX = place(x, canvasWidth);
        this.currY = -place(y, canvasHeight);
    }

    update(steps = 1) {
        this.moveOn(steps);
        // Neighbours with the same position would give segments without a direction, so one of
        // them is kept. A resting pointer thus shortens the path, and below four points nothing is
        // drawn.
        const path = this.historyX
            .map((x, i): Point => [x, this.historyY[i]])
            .filter(([x, y], i, all) => i === 0 || x !== all[i - 1][0] || y !== all[i - 1][1]);
        const isDrawn = path.length >= 4;
        if (isDrawn) this.smooth(path);
        // Runs without a ribbon too, since the mesh must be emptied for the previous ribbon to
        // disappear.
        if (this.mesh) this.fill(this.mesh.dataBufferCfg, isDrawn);
    }

    /**
     * Removes the oldest positions and adds the current one. With five entries and one step, the
     * length stays at five while the pointer is pressed.
     */
    private moveOn(steps: number) {
        const { historyX, historyY, currX, currY } = this;
        let x: number | undefined;
        let y: number | undefined;
        let dropped = 0;
        do {
            x = historyX.pop();
            y = historyY.pop();
            dropped++;
        } while (dropped < steps && historyX.length > MouseTrial.MinCount);
        // After the release, the current position is still added until the oldest entry equals it.
        // From then on entries are removed without a replacement, and the tail catches up with the
        // pointer.
        if (!this.downFlag && x === currX && y === currY) return;
        historyX.unshift(currX);
        historyY.unshift(currY);
    }

    private smooth(path: Point[]) {
        // The method can be taken off the class because it doesn't use `this`.
        const { cubicInterpolation } = MouseTrial;
        const [xs, ys] = [path.map(([x]) => x), path.map(([, y]) => y)];
        // Spreads the path over the fixed number of points. With 5 positions and 100 points, point
        // 50 reads index 2.5, and point 99 reads 4.95, where the missing neighbours are clamped to
        // the last position.
        this.points = this.points.map((_, t) => {
            const at = (t / this.ropeSize) * path.length;
            return [cubicInterpolation(xs, at), cubicInterpolation(ys, at)];
        });
    }

    private fill(data: DataBufferCfg, isDrawn: boolean) {
        data.clearVertex();
        data.clearColor();
        data.clearFace();
        data.clearUV();
        if (isDrawn) {
            const { points, ropeSize, canvasWidth, canvasHeight } = this;
            const aspect = canvasWidth / canvasHeight;
            const ribbon = MouseTrial.ribbon_from_line2(points, RIGHT_ANGLE, undefined, this.weightFunction, aspect);
            ribbon?.vertices.forEach((place, i) => {
                data.addVertex2(place);
                // Opacity falls from 1 at the newest point to 0.01 at the oldest. The remainder
                // restarts the count for the right edge, so both edges fade alike.
                data.addColor(...this.color, 1 - (i % ropeSize) / ropeSize);
                data.addUV(i < ropeSize ? 0 : 1, i % 2);
            });
            for (const face of ribbon?.faces ?? []) data.addFace2(face);
        }
        data.update(this.gl);
    }

    /** Interpolates the values smoothly at a fractional index. */
    static cubicInterpolation(values: number[], x: number, k = 1): number {
        // Cubic Hermite curve between the values at i and i + 1, with slopes taken from their
        // neighbours and scaled by k. For the values 0, 10, 20 at x = 0.5, the slopes are 5 and
        // 10, and the result is 0.625 + 5 - 1.25 = 4.375. A whole x gives the value itself.
        const i = Math.floor(x);
        const f = x - i;
        const at = (index: number) => values[clamp(index, values.length - 1)];
        const before = (k * (at(i + 1) - at(i - 1))) / 2;
        const after = (k * (at(i + 2) - at(i))) / 2;
        const [f2, f3] = [f * f, f * f * f];
        return (
            (2 * f3 - 3 * f2 + 1) * at(i) +
            (f3 - 2 * f2 + f) * before +
            (3 * f2 - 2 * f3) * at(i + 1) +
            (f3 - f2) * after
        );
    }

    /**
     * Returns the vertices of the line's left edge, followed by those of its right edge, and the faces between them.
     */
    static ribbon_from_line2(
        points: Point[],
        angle: number,
        angleFunction?: Share,
        widthFunction?: Share,
        aspect = 1,
    ): { vertices: number[][]; faces: number[][] } | undefined {
        const n = points.length;
        if (n < 2) return undefined;
        const left: number[][] = [];
        const right: number[][] = [];
        const put = ([x, y]: Point, direction: Point, width: number, around: number) => {
            for (const [edge, side] of [
                [left, around],
                [right, -around],
            ] as const) {
                const [dx, dy] = turn(direction, side);
                // One unit of clip space covers different numbers of pixels on the two axes. On a
                // canvas of 800 by 400, the aspect of 2 halves the x offset, so that a width of
                // 0.0125 means 2.5 pixels both ways.
                edge.push([x + (width * dx) / aspect, y + width * dy, 0]);
            }
        };
        for (let t = 1; t < n; t++) {
            const [a, b] = [points[t - 1], points[t]];
            const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
            // Equal points have no direction. The zero vector avoids a division by zero and puts
            // both edges on the point itself.
            const direction: Point = length ? [(b[0] - a[0]) / length, (b[1] - a[1]) / length] : [0, 0];
            put(a, direction, widthFunction?.(t / n) ?? 0.01, angle * (angleFunction?.((t - 1) / n) ?? 1));
            // The loop handles the start of each segment, so the last point needs its own pair.
            // That makes n vertices per edge, as sphereRibbon expects.
            if (t === n - 1) put(b, direction, length, Math.PI / 4);
        }
        return { vertices: [...left, ...right], faces: MouseTrial.sphereRibbon(0, n) };
    }

    /** Returns the faces between two edges of n vertices each. */
    static sphereRibbon(first: number, n: number): number[][] {
        // Splits the quad between two neighbouring points into two triangles. For first = 0 and n
        // = 3, the first quad gives [0, 1, 4] and [0, 4, 3].
        return Array.from({ length: n - 1 }, (_, i) => first + i).flatMap((h) => [
            [h, h + 1, h + 1 + n],
            [h, h + 1 + n, h + n],
        ]);
    }
}
