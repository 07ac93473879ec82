/*
 * These tests drive text inputs through simulated presses and a mocked host keyboard. One document
 * is shared, and each test begins with a single empty input in its upper left corner. A tap gives
 * the input the focus, whereupon it registers its callbacks with the keyboard mock; `type` then
 * calls the registered callback as the host would. Typing therefore needs a tap first, or there is
 * no callback to call.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { TextElement } from './element';
import type { RInputText } from './inputtext';
import { add, at, stage } from './stage.fixture';

/**
 * The mock factory is moved above the imports by Vitest, so the object it returns has to be
 * created with `vi.hoisted` to exist by then.
 */
const keyboard = vi.hoisted(() => ({
    show: vi.fn(),
    hide: vi.fn(),
    update: vi.fn(),
    onInput: vi.fn(),
    onComplete: vi.fn(),
}));
vi.mock('zu_sys/native/device/keyboard', () => keyboard);

const document = stage();
const place = at(0, 0, 400, 80);
let input: RInputText;

beforeEach(() => {
    // Forgets recorded calls but keeps mock implementations, so the `console.warn` silenced by
    // `stage()` stays silent for the shared document.
    vi.clearAllMocks();
    // Iterates over a copy, so that removing nodes can't disturb the loop.
    for (const old of [...document.body.childNodes]) old.remove();
    input = add<RInputText>(document, place, undefined, 'input');
});

/**
 * The first child is the text element, since the input appends its cursor after it.
 */
const shown = (element = input) => (element.firstChild as TextElement).nodeValue;
const type = (value: string) => keyboard.onInput.mock.lastCall![0]({ value });

function tap(x: number, y = 40) {
    const event = { clientX: x, clientY: y, pointerId: 1, isPrimary: true };
    // Positions must be up to date before the press, because elements may have been added since
    // the last layout.
    document.layout();
    document.downFire(event);
    document.upFire(event);
}

test('a tap shows the keyboard, which writes into the input; a tap elsewhere hides it', () => {
    const changed = vi.fn();
    input.addEventListener('change', changed);
    input.value = 'a';
    tap(300);
    expect(keyboard.show).toHaveBeenCalledWith(expect.objectContaining({ defaultValue: 'a', multiple: false }));
    type('ab');
    // The two changes are the assignment of 'a' and the typed 'ab'.
    expect([input.value, shown(), changed.mock.calls.length]).toEqual(['ab', 'ab', 2]);
    // Typed text isn't sent back to the keyboard, and 'a' was assigned before the input had the
    // focus.
    expect(keyboard.update).not.toHaveBeenCalled();
    tap(300);
    expect(keyboard.show).toHaveBeenCalledTimes(1);
    add(document, at(0, 200, 400, 80));
    tap(300, 240);
    expect(keyboard.hide).toHaveBeenCalledTimes(1);
    expect(input.isFocus).toBe(false);
});

test('whatever was pressed receives its release over an input', () => {
    const box = add(document, at(0, 200, 400, 400));
    const button = add(document, place, box);
    add(document, at(0, 200, 400, 80), box, 'input');
    const released: string[] = [];
    box.addEventListener('pointerup', () => released.push('box'));
    button.addEventListener('pointerup', () => released.push('button'));
    const pointer = { clientX: 300, pointerId: 1, isPrimary: true };
    document.layout();
    document.downFire({ ...pointer, clientY: 240 });
    // The button covers y 200 to 280 and the input y 400 to 480, so the press at 240 hits the
    // button and the release at 440 is over the input.
    document.upFire({ ...pointer, clientY: 440 });
    expect(released).toEqual(['button', 'box']);
});

test('setting the value notifies listeners once for each new text', () => {
    const changed = vi.fn();
    input.addEventListener('change', changed);
    tap(300);
    input.value = 'new';
    // The same text again doesn't count as a change.
    input.value = 'new';
    expect(changed).toHaveBeenCalledTimes(1);
    expect(keyboard.update).toHaveBeenLastCalledWith({ value: 'new' });
});

test('shows dots for a password, limits the length, and shows a placeholder while it is empty', () => {
    input.setAttribute('placeholder', '名字');
    expect(shown()).toBe('名字');
    input.setAttribute('maxLength', '3');
    input.value = '一二三四';
    expect([input.value, shown()]).toEqual(['一二三', '一二三']);
    input.setAttribute('type', 'password');
    expect(shown()).toBe('•••');
    // The emoji takes two UTF-16 units but counts as one character, hence two dots and not three.
    input.value = '😀b';
    expect(shown()).toBe('••');
    input.value = '';
    tap(300);
    // The press alone replaces the placeholder, although the value is still empty.
    expect(shown()).toBe('');
    keyboard.onComplete.mock.lastCall![0]({ value: '' });
    expect(shown()).toBe('名字');
});

test('a removed input hides its own keyboard, but not that of another', () => {
    const box = add(document, at(0, 200, 400, 80));
    const inside = add<RInputText>(document, place, box, 'input');
    tap(300, 240);
    input.remove();
    expect(keyboard.hide).not.toHaveBeenCalled();
    box.remove();
    document.render();
    expect(keyboard.hide).toHaveBeenCalledTimes(1);
    expect(inside.isFocus).toBe(false);
});

test('the end of a long text stays visible while it is edited', () => {
    tap(300);
    type('很'.repeat(60));
    const span = input.firstChild!;
    // The text ends just before the right edge at 400, with room left for the cursor.
    expect(span.offsetLeft + span.offsetWidth).toBeLessThanOrEqual(400);
    expect(span.offsetLeft + span.offsetWidth).toBeGreaterThan(380);
});

test('a textarea keeps its line breaks', () => {
    const area = add<RInputText>(document, at(0, 300, 400, 200), undefined, 'textarea');
    tap(300, 400);
    expect(keyboard.show).toHaveBeenCalledWith(expect.objectContaining({ multiple: true }));
    type('one\ntwo');
    expect(area.firstChild!.offsetHeight).toBe(40);
});
