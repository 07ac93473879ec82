/*
 * Adds the GUI's frame and memory figures to the panel, with one button that stops and resumes the
 * animation loop and one that logs textures. A callback that renews itself feeds the figures while
 * the panel is active.
 */
import { frameStatistics, listTexture, memStatistics, recoveryAnimationLoop, stopAnimationLoop } from 'zu_gui/debug';
import type { Document } from 'zu_gui/engine/document';
import { ControlPanel } from '../main';

const TAB = 'Performance';
const MEGABYTE = 1024 * 1024;

/**
 * The key of the texture memory must stay equal to `MEMORY` in `ui_performance.ts`, which formats
 * that row by its key. Bytes become megabytes here: 3145728 / 1048576 = 3.
 */
function figuresOf(document: Document) {
    const frame = frameStatistics(document)!;
    const memory = memStatistics(document)!;
    return {
        animationLoopTime: frame.animationLoopTime,
        drawCallTimes: frame.drawCallTimes,
        布局时间: frame.layout_sys,
        渲染时间: frame.render_sys,
        每帧的运行时间: frame.runTotalTimes,
        纹理数量: memory.textureTotalCount,
        纹理占用的显存: memory.textureTotalMemory / MEGABYTE,
    };
}

/** Returns a function that calls `first` and `second` alternately. */
function alternate(first: () => void, second: () => void) {
    // Flips after the call, so a function that throws is run again next time.
    let isSecond = false;
    return () => {
        (isSecond ? second : first)();
        isSecond = !isSecond;
    };
}

type Texture = NonNullable<ReturnType<typeof listTexture>>['list'][number];

/** Returns a function that logs the cached textures, and the changes since its last call. */
function createTextureLogger(document: Document) {
    let last: Texture[] | undefined;
    // Compares by path, not by object. If the last list had a and b, and the new one has b and c,
    // then c is reported as added and a as removed.
    const without = (list: Texture[], others: Texture[]) => {
        const known = new Set(others.map(({ path }) => path));
        return list.filter(({ path }) => !known.has(path));
    };
    return () => {
        const found = listTexture(document);
        if (!found) return;
        const { list, min_capacity, max_capacity, cur_cost } = found;
        console.warn('当前缓存纹理列表:', list);
        console.warn('纹理最小容量为:', min_capacity);
        console.warn('纹理最大容量为:', max_capacity);
        console.warn('未使用纹理当前占用:', cur_cost);
        // The first call has nothing to compare with, so it reports no changes.
        const [more, less] = last ? [without(list, last), without(last, list)] : [[], []];
        if (more.length) console.warn('与上次获取纹理列表比较，增加的纹理：', more);
        if (less.length) console.warn('与上次获取纹理列表比较，减少的纹理：', less);
        last = list;
    };
}

/** Statistics and switches of the GUI. */
export const GUIControloPanel = {
    Init(document: Document) {
        const feed = ControlPanel.registInterfacePassive(TAB, 'GUI ', frameStatistics(document));
        const update = () => {
            // Renewed before the check, so the chain goes on while the panel is closed and the
            // figures return when it reopens.
            document.addFramCallAfter(update);
            if (ControlPanel.isActive) feed(figuresOf(document));
        };
        document.addFramCallAfter(update);
        ControlPanel.registFunction(TAB, 'GUI Anime', alternate(stopAnimationLoop, recoveryAnimationLoop));
        // Since the second function is empty, every other press logs nothing.
        ControlPanel.registFunction(
            TAB,
            'GUI ListTexture',
            alternate(createTextureLogger(document), () => {}),
        );
    },
};
