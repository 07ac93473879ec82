import { beforeEach, expect, test, vi } from 'vitest';
import * as keyboard from './keyboard.windows';

type Listener = (event: { value: string; key: string }) => void;
const listeners: Record<string, Listener | undefined> = {};

const type = (...values: string[]) => {
    for (const value of values) listeners.onKeyboardInput?.({ value, key: '' });
};
const press = (...keys: string[]) => {
    for (const key of keys) listeners.onKeyDown?.({ key, value: '' });
};

const [typed, done] = [vi.fn(), vi.fn()];
const text = () => typed.mock.lastCall?.[0].value;

const open = (defaultValue: string, multiple?: boolean) => {
    keyboard.show({ defaultValue, multiple });
    keyboard.onInput(typed);
    keyboard.onComplete(done);
};

beforeEach(() => {
    for (const event of ['KeyboardInput', 'KeyDown']) {
        vi.stubGlobal(`on${event}`, (listener: Listener) => {
            listeners[`on${event}`] = listener;
        });
        vi.stubGlobal(`off${event}`, () => {
            listeners[`on${event}`] = undefined;
        });
    }
    keyboard.hide();
    vi.clearAllMocks();
});

test('edits the text at the caret', () => {
    open('abc');
    type('d');
    expect(text()).toBe('abcd');
    press('ArrowLeft', 'ArrowLeft');
    type('\b');
    expect(text()).toBe('acd');
    type('\u007F');
    expect(text()).toBe('ad');
    press('ArrowLeft', 'ArrowLeft', 'ArrowLeft');
    type('\b', '\t', 'constructor');
    press(...Array(20).fill('ArrowRight'));
    type('\u007F', '!');
    expect(text()).toBe('constructorad!');
});

test('accepts several characters at once, and treats an emoji as one', () => {
    open('');
    type('你好', '🏫', '\b', '吗');
    expect(text()).toBe('你好吗');
});

test('closes with the enter key in a single-line field', () => {
    open('a', true);
    press('Enter');
    type('\r', 'b');
    expect(text()).toBe('a\nb');
    expect(done).not.toBeCalled();
    keyboard.hide();
    open('a');
    type('b', '\r');
    press('Enter');
    type('c');
    expect(text()).toBe('ab');
    expect(done.mock.calls).toEqual([[{ value: 'ab' }]]);
});

test('accepts a new text, and can be hidden without an event', () => {
    open('a');
    keyboard.update({ value: 'xyz' });
    type('!');
    expect(text()).toBe('xyz!');
    const [success, fail] = [vi.fn(), vi.fn()];
    keyboard.hide({ success, fail });
    keyboard.hide({ success, fail });
    type('?');
    expect([typed, success, fail, done].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1, 0]);
});
