import { expect, it, vi } from 'vitest';
import { addListener } from '../native/base/event';
import { EventType } from '../native/base/screen_event';
import { coverGame, firePointer } from './pointer.canvas';
import { touchEventHandlerFactory } from './screen_event.minigame';

it('converts touches to pointer events: the first finger is the primary pointer until it is lifted', () => {
    const events: unknown[] = [];
    const types = [EventType.PointerDown, EventType.PointerUp, EventType.PointerCancel];
    for (const type of types) {
        addListener(type, ({ pointerId, isPrimary }: PointerEvent) => events.push([type, pointerId, isPrimary]));
    }
    const [down, up, cancel] = types.map((type) => (...fingers: number[]) => {
        touchEventHandlerFactory(type)({ changedTouches: fingers.map((identifier) => ({ identifier })) });
    });
    down(0, 5);
    down(6);
    up(5);
    cancel(0);
    down(7);
    expect(events).toEqual([
        ['pointerdown', 2, true],
        ['pointerdown', 7, false],
        ['pointerdown', 8, false],
        ['pointerup', 7, false],
        ['pointercancel', 2, true],
        ['pointerdown', 9, true],
    ]);
});

it('adds the size and pressure of a touch if the host doesn\u2019t report them', () => {
    const listener = vi.fn();
    addListener(EventType.PointerMove, listener);
    touchEventHandlerFactory(EventType.PointerMove)({ changedTouches: [{ clientX: 3 }, { radiusX: 4, force: 0.2 }] });
    const sizes = listener.mock.calls.map(([{ width, height, pressure, buttons }]) => [
        width,
        height,
        pressure,
        buttons,
    ]);
    expect(sizes).toEqual([
        [1, 1, 0.5, 1],
        [8, 1, 0.2, 1],
    ]);
});

it('passes to a notice only the presses that begin on it, even if one never ended', () => {
    const game: string[] = [];
    const notice: string[] = [];
    const { PointerDown, PointerUp } = EventType;
    for (const type of [PointerDown, PointerUp]) addListener(type, () => game.push(type));
    const fire = (type: EventType) => firePointer(type, {}, true);
    fire(PointerDown);
    coverGame((type) => notice.push(type));
    fire(PointerUp);
    fire(PointerDown);
    expect([game.splice(0), notice]).toEqual([[PointerDown, PointerUp], [PointerDown]]);
    coverGame();
    fire(PointerDown);
    fire(PointerUp);
    expect([game, notice]).toEqual([[PointerDown, PointerUp], [PointerDown]]);
});
