import { readFileSync } from 'node:fs';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { startProgress } from 'zu_sys/load/start_progress';
import { notifyOnline } from 'zu_sys/net/retry';
import { Loading, loadWithRetries } from './loading';

// A host on which the game can't be reloaded.
vi.mock('zu_sys/setup/restart', () => import('zu_sys/setup/restart.canvas'));

let stage: Stage;

beforeEach(async () => {
    stage = await Stage.open();
    vi.spyOn(stage.document, 'createGUITexture').mockResolvedValue();
    vi.useFakeTimers();
    define('psd-imgmap', '<div></div>');
    define('test-loading', readFileSync('src/app_a/widget/loading/client/loading.tpl', 'utf8'), { proto: Loading });
});

afterEach(() => vi.useRealTimers());

test('the bar continues from the progress of the start, and ignores NaN', () => {
    const screen = stage.show('test-loading') as Loading;
    startProgress.report('load', 0.5);
    const shown = (fraction: number) => {
        screen.updateProgress(fraction);
        return screen.props.progressed;
    };
    expect([screen.props.progressed, shown(0.1), shown(Number.NaN), shown(1.5)]).toEqual([5, 10, 10, 100]);
});

test('the hint changes, and its timer stops when the screen is closed', () => {
    const screen = stage.show('test-loading') as Loading;
    const text = vi.spyOn(screen, 'randomText');
    vi.advanceTimersByTime(3000);
    expect(text).toHaveBeenCalledTimes(1);
    stage.painter.removeNode(screen.parentNode!);
    screen.destroy();
    vi.advanceTimersByTime(9000);
    expect(text).toHaveBeenCalledTimes(1);
});

test('the bar fills up before the screen closes', () => {
    const screen = stage.show('test-loading') as Loading;
    const close = vi.spyOn(screen, 'closePage').mockImplementation(() => screen.clear());
    screen.updateProgress(0.3);
    screen.loadSuccess(() => {});
    vi.advanceTimersByTime(16);
    expect([screen.props.progressed > 30, close.mock.calls.length]).toEqual([true, 0]);
    vi.advanceTimersByTime(1000);
    expect([screen.props.progressed, close.mock.calls.length]).toEqual([100, 1]);
});

test('a failed download offers to try again', async () => {
    const { show, texts, tap } = await openScreenStage('app_a-widget-loading-client-loading');
    const screen = show('app_a-widget-loading-client-loading') as Loading;
    const again = vi.fn();
    screen.fail('请检查网络。', again);
    expect(texts(screen)).toContain('请检查网络。');
    tap(screen, '再试一次');
    expect(again).toHaveBeenCalledTimes(1);
    expect(texts(screen)).not.toContain('请检查网络。');
});

test('required files are loaded when the device is online again, and until then the screen shows why it waits', async () => {
    const { show, texts } = await openScreenStage('app_a-widget-loading-client-loading');
    const screen = show('app_a-widget-loading-client-loading') as Loading;
    const message = '有些东西没有送到学校，请检查网络。';
    const lost = new Error('offline');
    const result = loadWithRetries(
        vi.fn().mockRejectedValueOnce(lost).mockRejectedValueOnce(lost).mockResolvedValue('grid'),
    );
    const goOnline = () => {
        notifyOnline();
        return vi.advanceTimersByTimeAsync(1000);
    };
    await vi.advanceTimersByTimeAsync(0);
    expect(texts(screen)).toContain(message);
    startProgress.report('school', 0.5);
    expect(texts(screen)).not.toContain(message);
    await goOnline();
    expect(texts(screen)).toContain(message);
    await goOnline();
    expect(await result).toBe('grid');
    expect(texts(screen)).not.toContain(message);
});

test('a second attempt that hangs is reported like the first one, and progress takes the message away', async () => {
    const { show, texts, tap } = await openScreenStage('app_a-widget-loading-client-loading');
    const screen = show('app_a-widget-loading-client-loading') as Loading;
    const isReported = () => texts(screen).includes('有些东西没有送到学校，请检查网络。');
    startProgress.report('school', 0.7);
    loadWithRetries(() => new Promise(() => {}));
    for (const _attempt of [1, 2]) {
        await vi.advanceTimersByTimeAsync(9000);
        expect(isReported()).toBe(false);
        await vi.advanceTimersByTimeAsync(1000);
        expect(isReported()).toBe(true);
        tap(screen, '再试一次');
        expect(isReported()).toBe(false);
    }
    await vi.advanceTimersByTimeAsync(10_000);
    // The next attempt has made less progress than the first one.
    startProgress.report('school', 0.1);
    expect(isReported()).toBe(false);
});
