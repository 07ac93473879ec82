import type { Game } from '../tests/game';
import { openSchool } from '../tests/open_school';
import { measureGame } from '../tools/bench/measure';

const FRAMES = 1000;

declare const vdocument: { render(): void };

/** Runs frames of the GUI without drawing them. Returns how many of them would have been drawn. */
const play = ([name, frames]: readonly [string, number]) => {
    const { goldForelet } = _$zu.require('app_c/currency/client/gold/gold');
    const { schoolStateForelet } = _$zu.require('app_c/school_state/school_state');
    const changes: Record<string, (frame: number) => void> = {
        'nothing changes': () => {},
        'the money counts': (frame) => goldForelet.widgets[0].rollPaint(4000 + frame),
        'the clock goes on': (frame) => schoolStateForelet.widgets[0].setTime(`09:${10 + (frame % 40)}`, 300),
    };
    const gl = document.querySelector('canvas')!.getContext('webgl') as WebGLRenderingContext;
    const { drawElements } = gl;
    let calls = 0;
    gl.drawElements = () => {
        calls++;
    };
    let drawn = 0;
    for (let frame = 0; frame < frames; frame++) {
        const before = calls;
        changes[name](frame);
        vdocument.render();
        if (calls > before) drawn++;
    }
    gl.drawElements = drawElements;
    return drawn;
};

/** Returns a function for the CPU time of the page's main thread in milliseconds, without other programs. */
async function trackCpuTime({ page }: Game) {
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    return async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
    };
}

measureGame('main screen: script of a frame, in ms', async () => {
    const game = await openSchool();
    // Waits for the end of the opening animations.
    await game.page.waitForTimeout(4000);
    const work = await trackCpuTime(game);
    const figures: Record<string, number | string> = {};
    for (const name of ['nothing changes', 'the money counts', 'the clock goes on']) {
        await game.page.evaluate(play, [name, FRAMES / 2] as const); // warms up the JavaScript compiler
        const before = await work();
        const drawn = await game.page.evaluate(play, [name, FRAMES] as const);
        const time = ((await work()) - before) / FRAMES;
        figures[`(${name})`] = `${time.toPrecision(2)}, ${drawn} of ${FRAMES} drawn`;
    }
    await game.close();
    return figures;
});
