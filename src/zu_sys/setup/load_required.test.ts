import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { trackBackground } from './background';
import { loadRequired } from './load_required';

const showNotice = vi.hoisted(() => vi.fn(() => () => {}));
/** The `document` of the page. */
const page = Object.assign(new EventTarget(), { hidden: false });
vi.mock('../render/notice', () => ({ showNotice }));

beforeAll(() => {
    vi.useFakeTimers();
    vi.stubGlobal('document', page);
    trackBackground();
});

afterAll(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

it('tells nobody to wait any more when the thing has come, also when an earlier try still gets on', async () => {
    const attempts: (() => void)[] = [];
    const result = loadRequired(async (onProgress) => {
        if (attempts.push(onProgress) === 1) throw new Error('no line');
        return 'thing';
    });
    await vi.advanceTimersByTimeAsync(5000);
    expect(await result).toBe('thing');
    expect(showNotice).toHaveBeenCalledOnce();
    attempts[0]();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(showNotice).toHaveBeenCalledOnce();
});

it('reports a request that hangs, but not because the player was away for a while', () => {
    showNotice.mockClear();
    const setHidden = (hidden: boolean) => {
        page.hidden = hidden;
        page.dispatchEvent(new Event('visibilitychange'));
    };
    loadRequired(() => new Promise(() => {}));
    setHidden(true);
    vi.advanceTimersByTime(60_000);
    setHidden(false);
    vi.advanceTimersByTime(9000);
    expect(showNotice).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1000);
    expect(showNotice).toHaveBeenCalledOnce();
});
