import { beforeEach, expect, test, vi } from 'vitest';
import { createHandlerList, type HandlerList, HandlerMap, HandlerResult, HandlerTable, ListenerList } from './event';

let trace: string[];
let list: HandlerList;
const handler = (name: string, result?: unknown) => () => {
    trace.push(name);
    return result;
};
const call = (arg?: unknown) => {
    trace = [];
    const result = list(arg);
    return [trace.join(''), result];
};

beforeEach(() => {
    trace = [];
    list = createHandlerList();
    vi.spyOn(console, 'error').mockImplementation(() => {});
});

test.each([
    [undefined, 'cba', 'cba', HandlerResult.BREAK_OK],
    [HandlerResult.OK, 'cba', 'cba', HandlerResult.BREAK_OK],
    [HandlerResult.REMOVE_SELF, 'cba', 'ca', HandlerResult.BREAK_OK],
    [HandlerResult.BREAK_OK, 'cb', 'cb', HandlerResult.BREAK_OK],
    [HandlerResult.BREAK_REMOVE_SELF, 'cb', 'ca', HandlerResult.BREAK_REMOVE_SELF],
    ['other', 'cba', 'cba', HandlerResult.BREAK_OK],
])('calls the newest handler first; a result of %s determines what happens next', (answer, first, second, result) => {
    for (const [name, own] of Object.entries({ a: undefined, b: answer, c: undefined })) list.add(handler(name, own));
    expect(call()).toEqual([first, result]);
    expect(call()[0]).toBe(second);
    expect(list.size()).toBe(second === 'ca' ? 2 : 3);
});

test('handlers may be added, be removed, fail and call their own list during a call', () => {
    const late = handler('l');
    const gone = handler('g');
    let depth = 0;
    list.add(handler('a'));
    list.add(gone);
    list.add(() => {
        trace.push('x');
        if (depth++ === 0) {
            list.add(late);
            list.remove(gone);
            list();
            throw new Error('oh');
        }
        return HandlerResult.REMOVE_SELF;
    });
    expect(call()[0]).toBe('xlxaa');
    expect(console.error).toHaveBeenCalledTimes(1);
    expect(call()[0]).toBe('la');
    expect([list.size(), list.array.length, list.remove(gone)]).toEqual([2, 2, false]);
});

test('a list that is cleared during a call stops, but keeps handlers added afterwards', () => {
    list.add(handler('a'));
    list.add(handler('b'));
    list.add(() => {
        list.clear();
        list.add(handler('n'));
    });
    expect(call()[0]).toBe('');
    expect([call()[0], list.size()]).toEqual(['n', 1]);
});

test('a list passes the elements of an array as arguments, a map the whole array as one', () => {
    const seen = vi.fn();
    const map = new HandlerMap();
    list.add(seen);
    map.add('msg', seen);
    list([1, 2]);
    expect(map.notify('msg', [1, 2])).toBe(true);
    expect(map.notify('other', 1)).toBe(false);
    expect(seen.mock.calls).toEqual([[1, 2], [[1, 2]]]);
});

test('a type without handlers is dropped from its map', () => {
    const [map, a, b] = [new HandlerMap(), handler('a'), handler('b')];
    for (const type of ['x', 'y']) map.add(type, a);
    map.add('x', b);
    map.add('x', undefined as never);
    expect(map.size()).toBe(3);
    expect([map.remove('x', a), map.remove('x', a), map.remove('z')]).toEqual([true, false, false]);
    expect(map.remove(undefined, a)).toBe(true);
    expect([...map.map.keys()]).toEqual(['x']);
    expect([map.remove('x'), map.size()]).toEqual([true, 0]);
});

test('an event calls the own method, otherwise the handlers, otherwise those of "*"', () => {
    class Panel extends HandlerTable {
        update(a: number, b: number) {
            return a + b;
        }
        broken() {
            throw new Error('oh');
        }
    }
    const panel = new Panel();
    const [own, any] = [vi.fn(), vi.fn()];
    expect(panel.notify('x', 1)).toBeUndefined();
    panel.addHandler('update', own);
    panel.addHandler('x', own);
    panel.addHandler('*', any);
    expect(panel.notify('update', [1, 2])).toBe(3);
    expect(panel.notify('broken')).toBeUndefined();
    expect([panel.notify('x', 1), panel.notify('y', 2)]).toEqual([true, true]);
    expect([own.mock.calls, any.mock.calls]).toEqual([[[1]], [[2]]]);
    panel.removeHandler('*', any);
    expect(panel.notify('y', 2)).toBe(false);
});

test('calls the listeners that existed when the notification began, in their order', () => {
    const listeners = new ListenerList<string>();
    const second = (arg: string) => trace.push(`2${arg}`);
    listeners.add((arg) => {
        trace.push(`1${arg}`);
        listeners.remove(second);
    });
    listeners.add(second);
    listeners.notify('a');
    listeners.notify('b');
    expect(trace).toEqual(['1a', '2a', '1b']);
    const { list: kept } = listeners;
    expect([listeners.remove(second), listeners.list === kept]).toEqual([false, true]);
    listeners.add(() => {
        throw new Error('oh');
    });
    expect(() => listeners.notify('c')).toThrow('oh');
});
