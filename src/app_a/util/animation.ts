import { getRealNode } from 'zu_gui/widget/painter';
import type { VNode } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';
import { type Motion, play, playOn, type Steps } from './play';

type Done = () => void;

const scales = (...steps: number[]): Steps => steps.map((step, i) => (i % 2 ? `scale(${step})` : step));

export const showOrHideBtnAnim = (
    widget: Widget | undefined,
    done: Done | undefined,
    key: string,
    from = 0,
    to = 133,
) =>
    playOn(
        widget,
        undefined,
        {
            name: `anim_${key}`,
            duration: 500,
            steps: { transform: [0, `translateX(${from}px)`, 1, `translateX(${to}px)`] },
        },
        done,
    );

export function showCardAnim(widget: Widget, x: number, done?: Done) {
    const transform = [0, 'scale(1) translate(0px,0px)', 1, `scale(0) translate(${x}px,-30px)`];
    playOn(widget, undefined, { name: 'cardAnim', duration: 500, steps: { transform } }, done);
}

export function showPropAnim(widget: Widget, y: number, endOpacity = '1', duration = 500, done?: Done) {
    const transform = [0, 'scale(1) translateY(0px)', 1, `scale(0) translateY(${y}px)`];
    const steps = { transform, opacity: [0, '1', 1, endOpacity] };
    playOn(widget, undefined, { name: 'cardAnim', duration, steps }, done);
}

export const openPageAnim = (widget: Widget, done?: Done) =>
    playOn(
        widget,
        undefined,
        { name: 'cardAnim', duration: 400, steps: { transform: scales(0, 0, 0.8, 1.1, 1, 1) } },
        done,
    );

export function closeTaskBtnAnim(widget: Widget, id: string, done?: Done) {
    const steps = { transform: [0, 'translateY(0px)', 1, 'translateY(500px)'], opacity: [0, '1', 1, '0'] };
    playOn(widget, id, { name: 'closeTaskBtnAnim', duration: 800, steps }, done);
}

const onNode = (node: VNode, motion: Motion, done?: Done) => play(getRealNode(node)!, motion, done);

export const closeTaskWordAnim = (node: VNode, done?: Done) =>
    onNode(
        node,
        { name: 'closeTaskWrodAnim', duration: 400, steps: { transform: [0, 'scaleX(1)', 1, 'scaleX(0)'] } },
        done,
    );

/** Scale of an element in two double pulses, like a heartbeat. */
const beats = scales(0, 1, 0.05, 1.5, 0.1, 1, 0.15, 1.5, 0.2, 1, 0.33, 1, 0.38, 1.5, 0.43, 1, 0.48, 1.5, 0.53, 1, 1, 1);

export const iconFlashAnim = (node: VNode, done?: Done) =>
    onNode(node, { name: 'iconFlashAnim', duration: 2000, steps: { transform: beats } }, done);

export const moodChangeAnim = (widget: Widget, id: string, duration: number, done?: Done) =>
    playOn(
        widget,
        id,
        { name: 'moodChangeAnim', duration, steps: { transform: scales(0, 1, 0.3, 1.2, 0.6, 0.8, 1, 1) } },
        done,
    );

export function showHideAnim(widget: Widget, id: string, duration: number, show = true, done?: Done) {
    const [from, to] = show ? ['0px', '407px'] : ['407px', '0px'];
    playOn(widget, id, { name: 'showHideAnim', duration, steps: { height: [0, from, 1, to] } }, done);
}
