import { expect, it, vi } from 'vitest';
import type { FileDependInfo } from '../util/depend';
import { addShutdownTask } from './shutdown';
import { reportOutdatedFiles } from './update_notice';

const showNotice = vi.hoisted(() => vi.fn());
vi.mock('../render/notice', () => ({ showNotice }));

it('offers a restart only if no data would be lost', async () => {
    vi.useFakeTimers();
    let isSaved = false;
    addShutdownTask(async () => {
        if (!isSaved) throw new Error('no room');
    });
    const requestOldFiles = async () => {
        reportOutdatedFiles([{ path: 'old.png', sign: 'old' } as FileDependInfo]);
        reportOutdatedFiles([{ path: 'older.png', sign: 'old' } as FileDependInfo]);
        await vi.advanceTimersByTimeAsync(4000);
    };
    const offered = () => showNotice.mock.calls.map(([, , label]) => label);
    const { Depend } = await import('../util/depend');
    vi.spyOn(Depend, 'getFile').mockReturnValue({ sign: 'old' } as FileDependInfo);
    await requestOldFiles();
    await requestOldFiles();
    expect(offered()).toEqual(['接着玩']);
    isSaved = true;
    await requestOldFiles();
    await requestOldFiles();
    expect(offered()).toEqual(['接着玩', '重新打开']);
    vi.useRealTimers();
});
