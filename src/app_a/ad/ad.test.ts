import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const toasts = vi.hoisted(() => [] as unknown[]);
vi.mock('app_a/util/open', () => ({ popTip: (_name: string, { text }: { text: string }) => toasts.push(text) }));

/** Starts the ad manager on a platform. */
const start = async (platform: string) => {
    vi.resetModules();
    const { ZUSYS } = await import('zu_sys/index');
    ZUSYS.Env.set('platform_type', platform);
    const { AdManage } = await import('./ad');
    AdManage.AdInit();
    return AdManage;
};

const listen = () => vi.fn((_isWatched: boolean, toast?: () => void) => toast?.());

beforeEach(() => {
    vi.useFakeTimers();
    toasts.length = 0;
});
afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

test('a result is reported once, to the last screen that has loaded a video', async () => {
    const ads = await start('browser');
    const [first, second, onLoaded] = [listen(), listen(), vi.fn()];
    await ads.loadAd('reward', onLoaded, first);
    await ads.loadAd('reward', onLoaded, second);
    await ads.showAd('reward');
    await ads.showAd('reward');
    vi.runAllTimers();
    expect(onLoaded.mock.calls).toEqual([[true], [true]]);
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
    expect(toasts).toEqual(['恭喜获得奖励']);
});

test('a mini-game host: a video closed early pays nothing, one that fails to show is loaded again', async () => {
    let close: (result?: { isEnded: boolean }) => void = () => {};
    const video = {
        load: vi.fn(async () => {}),
        show: vi.fn(async () => {}).mockRejectedValueOnce(new Error('not ready')),
        onClose: (listener: typeof close) => {
            close = listener;
        },
        onError() {},
        onLoad() {},
    };
    vi.stubGlobal('wx', { createRewardedVideoAd: () => video });
    const ads = await start('minigame');
    const onResult = listen();
    await ads.loadAd('reward', () => {}, onResult);
    await ads.showAd('reward');
    expect([video.load.mock.calls.length, video.show.mock.calls.length]).toEqual([2, 2]);
    close({ isEnded: false });
    expect([onResult.mock.calls[0][0], toasts]).toEqual([false, ['未成功观看广告']]);

    await ads.loadAd('reward', () => {}, onResult);
    close();
    expect(onResult.mock.calls[1][0]).toBe(true);
});

test('a second tap while the video starts does not lose the reward', async () => {
    let close: () => void = () => {};
    const show = vi.fn();
    const onClose = (listener: typeof close) => {
        close = listener;
    };
    const video = { load: async () => {}, show, onClose, onError() {}, onLoad() {} };
    vi.stubGlobal('wx', { createRewardedVideoAd: () => video });
    const ads = await start('minigame');
    const onResult = listen();
    for (const times of [1, 2]) {
        show.mockReset().mockResolvedValueOnce(undefined).mockRejectedValue(new Error('is shown already'));
        await ads.loadAd('reward', () => {}, onResult);
        await Promise.all([ads.showAd('reward'), ads.showAd('reward')]);
        close();
        expect(onResult.mock.calls.map(([isWatched]) => isWatched)).toEqual(Array(times).fill(true));
    }
});

test('a mini-game host without videos reports that none is ready, without a toast', async () => {
    const ads = await start('minigame');
    const [onLoaded, onResult] = [vi.fn(), vi.fn()];
    await ads.loadAd('reward', onLoaded, onResult);
    await ads.showAd('reward');
    expect([onLoaded.mock.calls, onResult.mock.calls, toasts]).toEqual([[[false]], [], []]);
});

test('a loaded video that cannot be shown is reported as not watched', async () => {
    const ads = await start('app');
    const { ZUSYS } = await import('zu_sys/index');
    vi.spyOn(ZUSYS.Native.Ad, 'show').mockRejectedValue('no network');
    const onResult = listen();
    await ads.loadAd('reward', () => {}, onResult);
    await ads.showAd('reward');
    expect([onResult.mock.calls[0][0], toasts]).toEqual([false, ['未成功观看广告']]);
});
