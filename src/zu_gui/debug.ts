import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';
import { atomTable } from 'zu_utils/wasm/atom';
import { Player } from './debug/play';
import { cfg, wrapCommands } from './debug/record';
import { recordCmd } from './debug/upload';
import { AnimationControl } from './engine/animation';
import { Document } from './engine/document';
import { gui } from './engine/gui_lib';
import type { Style } from './engine/style';
import { Tools } from './engine/tools';

export { CmdList, CmdType } from './debug/commands';
export { cfg, recordHandlers, records } from './debug/record';
export { loopRecord, recordCmd } from './debug/upload';

const page = globalThis as { vdocument?: Document };
const gameDocument = () => page.vdocument;

// ---- animations

const tick = AnimationControl.loop;
let isStopped = false;
let tickTime = 0;

AnimationControl.loop = () => {
    const start = now();
    if (!isStopped) tick();
    tickTime = now() - start;
};

export function stopAnimationLoop() {
    isStopped = true;
}

export function recoveryAnimationLoop() {
    isStopped = false;
}

// ---- statistics

/**
 * Returns the duration of the last animation loop, and the other statistics of the last measured frame (0 if there is
 * none). Each call requests a measurement of the next frame.
 */
export function frameStatistics(document = gameDocument()): Record<string, number> | undefined {
    if (!document) return undefined;
    return { ...Object.fromEntries(gui.common_statistics(document.uniqueID)), animationLoopTime: tickTime };
}

export function memStatistics(document = gameDocument()) {
    return document && gui.mem_statistics(document.uniqueID);
}

const thousands = (bytes: number) => `${bytes / 1000}k`;

/** Returns the cached images with their paths, and the limits of the cache. */
export function listTexture(document = gameDocument()) {
    if (!document) return undefined;
    const { list, max_capacity, min_capacity, cur_cost } = gui.list_texture(document.uniqueID);
    return {
        list: list.map(([atom, bytes, isUsed, freeTime]) => ({
            path: atomTable.get_string(atom),
            memory: `${bytes / 1024}k`,
            isUsed,
            ...(!isUsed && { freeTime }),
        })),
        max_capacity: thousands(max_capacity),
        min_capacity: thousands(min_capacity),
        cur_cost: thousands(cur_cost),
    };
}

// ---- recordings

/** Replays the recordings that the development server has stored, starting with this number. */
export function playRecords(number = 0) {
    const document = gameDocument();
    if (document) void new Player(document).play(number);
}

// ---- additional checks in debug mode

const isBroken = (value: unknown): boolean =>
    typeof value === 'number'
        ? !Number.isFinite(value)
        : typeof value === 'object' && value !== null && Object.values(value).some(isBroken);

/** Makes `applyStyle` throw for an invalid number. Otherwise, the mistake would only show later, on the screen. */
function checkStyles() {
    const { applyStyle } = Document.prototype;
    Document.prototype.applyStyle = function (this: Document, style: Style, key: string, value: unknown) {
        const parsed = typeof value === 'string' && Object.hasOwn(Tools, key) ? Tools.analy(key, value) : value;
        if (isBroken(parsed)) throw new Error(`style is invalid, key:${key},value:${JSON.stringify(parsed)}`);
        return applyStyle.call(this, style, key, value);
    };
}

Object.assign(globalThis, { useLibCfg: cfg, __recordCmd: recordCmd });
if (ZUSYS.Env.get('debug')) {
    checkStyles();
    wrapCommands();
}
