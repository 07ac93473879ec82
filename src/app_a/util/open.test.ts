import { beforeEach, expect, test, vi } from 'vitest';

type Callback = (value?: unknown) => void;
/** All screens that the test has opened, with their callbacks. */
const shown: { name: string; ok: Callback; cancel: Callback }[] = [];

vi.mock('zu_gui/main', () => ({
    popNew: (name: string, _props: unknown, ok: Callback, cancel: Callback) => {
        if (name === 'missing') return undefined;
        shown.push({ name, ok, cancel });
        return { widget: { name } };
    },
    open: vi.fn(),
    close: vi.fn(),
}));

let open: typeof import('./open');

beforeEach(async () => {
    shown.length = 0;
    vi.resetModules();
    open = await import('./open');
});

const names = () => shown.map(({ name }) => name);

test('the school is uncovered when the last pop-up has closed', () => {
    const answer = vi.fn();
    open.popNew('hire', {}, answer);
    open.popNew('hire', {}, undefined, answer);
    open.popNew('missing');
    expect(open.hasCovered).toBe(false);
    shown[0].ok('yes');
    expect(open.hasCovered).toBe(false);
    shown[1].cancel('no');
    expect(open.hasCovered).toBe(true);
    expect(answer.mock.calls).toEqual([['yes'], ['no']]);
    open.popNew('hire');
    expect(open.hasCovered).toBe(false);
});

test('queued pop-ups open one at a time, the highest priority first', () => {
    open.popWait('a');
    open.popWait('b', {}, 1);
    open.popWait('c', {}, 5);
    open.popWait('d', {}, 5);
    expect(names()).toEqual(['a']);
    shown[0].ok();
    expect(names()).toEqual(['a', 'c']);
    shown[1].cancel();
    expect(names()).toEqual(['a', 'c']);
    open.setPopWait(true);
    expect(names()).toEqual(['a', 'c']);
    open.popWait('e');
    expect(names()).toEqual(['a', 'c', 'd']);
});
