import type { ResMgr } from 'engine/cache/res_mgr';
import type { Screen } from 'engine/gui/engine';
import { PICTURES } from 'engine/gui/shared/picture_store';
import { now } from 'zu_utils/lang/time';

interface Cost {
    layout: number;
    render: number;
    draws: number;
    /** Whether the costs have been read since the last measured frame, so that the next frame is measured. */
    isWanted: boolean;
}

const costs = new WeakMap<Screen, Cost>();

const countDraws = ({ surface: { display } }: Screen) =>
    display.layers.reduce((sum, { batches }) => sum + batches.list.length, display.batches.list.length);

/** Renders a document. Measures the time only if `frameStatistics` was called since the last measured frame. */
export function renderMeasured(screen: Screen) {
    const cost = costs.get(screen);
    if (!cost?.isWanted) {
        screen.render();
        return;
    }
    const start = now();
    screen.surface.layout();
    const middle = now();
    const isDrawn = screen.render();
    cost.layout = middle - start;
    cost.render = now() - middle;
    cost.draws = isDrawn ? countDraws(screen) : 0;
    cost.isWanted = false;
}

/**
 * Returns the durations of the last measured frame in milliseconds, and its number of draw calls. Each call requests
 * a measurement of the next frame; the first call returns zeros.
 */
export function frameStatistics(screen: Screen): [name: string, value: number][] {
    let cost = costs.get(screen);
    if (!cost) {
        cost = { layout: 0, render: 0, draws: 0, isWanted: true };
        costs.set(screen, cost);
    }
    cost.isWanted = true;
    const { layout, render, draws } = cost;
    return [
        ['drawCallTimes', draws],
        ['layout_sys', layout],
        ['render_sys', render],
        ['runTotalTimes', layout + render],
    ];
}

export function memoryStatistics(cache: ResMgr) {
    const { entries, size } = cache.list(PICTURES);
    return { textureTotalCount: entries.length, textureTotalMemory: size };
}

type TextureRow = [atom: number, bytes: number, isUsed: boolean, freeTime: number];

export function listTextures(cache: ResMgr) {
    const { entries, min, max, size } = cache.list(PICTURES);
    const list = entries.map(
        ({ key, cost, references, idleSince }): TextureRow => [key, cost, references > 0, idleSince],
    );
    return { list, max_capacity: max, min_capacity: min, cur_cost: size };
}
