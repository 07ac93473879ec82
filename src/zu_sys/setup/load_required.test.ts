import { expect, it, vi } from 'vitest';
import { loadRequired } from './load_required';

const showNotice = vi.hoisted(() => vi.fn(() => () => {}));
vi.mock('../render/notice', () => ({ showNotice }));

it('tells nobody to wait any more when the thing has come, also when an earlier try still gets on', async () => {
    vi.useFakeTimers();
    const tries: (() => void)[] = [];
    const thing = loadRequired(async (moves) => {
        if (tries.push(moves) === 1) throw new Error('no line');
        return 'thing';
    });
    await vi.advanceTimersByTimeAsync(5000);
    expect(await thing).toBe('thing');
    expect(showNotice).toHaveBeenCalledOnce();
    tries[0]();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(showNotice).toHaveBeenCalledOnce();
    vi.useRealTimers();
});
