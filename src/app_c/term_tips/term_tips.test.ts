import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test, vi } from 'vitest';
import { close } from 'zu_gui/main';
import type { TermTips } from './term_tips';

vi.mock('zu_gui/main', async (original) => ({ ...(await original<object>()), close: vi.fn() }));

const BAND = 'app_c-term_tips-term_tips';

test('closes when its animation ends, with or without a callback', async () => {
    const { show } = await openScreenStage(BAND);
    const alone = show(BAND, { ter: 2, day: 3 }) as TermTips;
    const awaited = show(BAND, { ter: 2, day: 3 }) as TermTips;
    awaited.ok = vi.fn();
    alone.animEnd();
    awaited.animEnd();
    expect(close).toHaveBeenCalledExactlyOnceWith(alone);
    expect(awaited.ok).toHaveBeenCalledOnce();
});
