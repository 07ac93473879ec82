import { type Motion, playOn, type Steps } from 'app_a/util/play';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';

// Animations that screens share. Each plays once on the element with the given id, then calls `done`.

type Screen = Widget | null | undefined;
type Done = () => void;

const move = (screen: Screen, id: string, motion: Motion, done?: Done) => playOn(screen, id, motion, done);

/** Lets an element fly away while it turns and shrinks. */
export function bookFlyAnim(
    screen: Screen,
    id: string,
    a: number,
    b: number,
    done?: Done,
    fromScale = 1,
    toScale = 0,
    angle = 90,
    x = 0,
    y = 0,
) {
    const transform = [
        0,
        `scale(${fromScale}) translate(${x}px,${y}px) rotate(0deg)`,
        1,
        `scale(${toScale}) translate(${-b}px,${-a}px) rotate(${angle}deg)`,
    ];
    move(screen, id, { name: 'openAnim', duration: 800, steps: { transform } }, done);
}

/** Steps for scaling up and back. The last parameter gives their times, as shares of the duration. */
const pulse = (from: number, to: number, [up, stay, down]: number[]): Steps => [
    ...[0, `scale(${from})`, up, `scale(${to})`],
    ...[stay, `scale(${to})`, down, `scale(${from})`],
];

export const scaAnim = (screen: Screen, id: string, from: number, to: number, done?: Done, duration = 800) =>
    move(screen, id, { name: 'scaAnim', duration, steps: { transform: pulse(from, to, [0.2, 0.5, 1]) } }, done);

/** Scales an element up and back twice. */
export function scaIconAnim(screen: Screen, id: string, from: number, to: number, done?: Done, duration = 800) {
    const transform = [...pulse(from, to, [0.1, 0.25, 0.5]), ...pulse(from, to, [0.6, 0.75, 1]).slice(2)];
    move(screen, id, { name: 'scaAnim', duration, steps: { transform } }, done);
}

/**
 * Steps for a horizontal movement from the left or right. "left" and "right" end in place, "left-..." and "right-..."
 * move on to the other side.
 */
const crossing = (side: string, start: string, end: string): Steps => {
    const isLeft = side.startsWith('left');
    const last = side.includes('-') ? `${isLeft ? '' : '-'}${end}` : '0px';
    return [0, `translateX(${isLeft ? '-' : ''}${start})`, 1, `translateX(${last})`];
};

export const moveAnim = (screen: Screen, id: string, side = 'left', done?: Done, duration = 1000) =>
    move(screen, id, { name: 'moveAnim', duration, steps: { transform: crossing(side, '100%', '100%') } }, done);

const AWAY = 650;

/** Slides a group of buttons off the screen, or back. */
export function hideAnim(screen: Screen, id: string, side: string, hide: boolean, done?: Done, duration = 200) {
    const away = `translateY(${side === 'top' ? -AWAY : AWAY}px)`;
    const [from, to] = hide ? ['translateY(0px)', away] : [away, 'translateY(0px)'];
    move(screen, id, { name: 'hideAnim', duration, steps: { transform: [0, from, 1, to] } }, done);
}

/** With a `side` like "right-to-left", moves an element across its parent. Long elements are as fast as short ones. */
export function barrageMoveAnim(screen: Screen, id: string, side = 'left', done?: Done, duration = 1000) {
    const element = screen?.tree && getRealNode(findNodeByAttr(screen.tree, 'id', id));
    if (!element) return;
    const [own, parent] = [element.offsetWidth, element.parentNode?.offsetWidth || 1];
    const transform = crossing(side, `${parent}px`, `${own}px`);
    const motion = { name: 'barrageMoveAnim', duration: (duration * (own + parent)) / parent, steps: { transform } };
    move(screen, id, motion, done);
}

/** Lets a text rise and fade out. */
export function textPopAnim(screen: Screen, id: string, done?: Done) {
    const transform = [
        ...[0, 'scale(1) translateY(50px)', 0.25, 'scale(1.1) translateY(0px)', 0.5, 'scale(1) translateY(-50px)'],
        ...[0.75, 'scale(1) translateY(-50px)', 1, 'scale(0.3) translateY(-100px)'],
    ];
    const opacity = [0, '1', 0.25, '1', 0.5, '1', 0.75, '0.5', 1, '0'];
    move(screen, id, { name: 'textPopAnim', duration: 2000, steps: { transform, opacity } }, done);
}

export const flipInternetCard = (screen: Screen, id: string, done?: Done, duration = 1000, from = -1, to = 1) =>
    move(
        screen,
        id,
        { name: 'flipAnim', duration, steps: { transform: [0, `scaleX(${from})`, 1, `scaleX(${to})`] } },
        done,
    );

export function moveInternetCard(
    screen: Screen,
    id: string,
    done?: Done,
    duration = 1000,
    dx = 100,
    dy = 100,
    mid = 0.5,
) {
    const at = (share: number) => `translate(${share * dx}px,${share * dy}px)`;
    const transform = [0, at(0), 0.5, at(mid), 1, at(1)];
    move(screen, id, { name: 'moveAnim', duration, steps: { transform } }, done);
}

const BANNER = '449px';

/** Folds a banner away to the left. */
export const hiddenNodeAnim = (screen: Screen, id: string, done?: Done, duration = 1000) =>
    move(
        screen,
        id,
        {
            name: 'hideAnim',
            duration,
            steps: {
                transform: [0, 'translateX(0px)', 1, `translateX(-${BANNER})`],
                width: [0, BANNER, 1, '0px'],
            },
        },
        done,
    );
