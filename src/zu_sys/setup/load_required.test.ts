import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { trackBackground } from './background';
import { loadRequired } from './load_required';

const showNotice = vi.hoisted(() => vi.fn(() => () => {}));
/** Fake `document` of the page. */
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

it('shows no notice after loading, even if an earlier attempt still reports progress', async () => {
    const attempts: (() => void)[] = [];
    const result = loadRequired(async (onProgress) => {
        if (attempts.push(onProgress) === 1) throw new Error('offline');
        return 'thing';
    });
    await vi.advanceTimersByTimeAsync(5000);
    expect(await result).toBe('thing');
    expect(showNotice).toHaveBeenCalledOnce();
    attempts[0]();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(showNotice).toHaveBeenCalledOnce();
});

it('shows a notice if a request hangs, but does not count time in the background', () => {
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
