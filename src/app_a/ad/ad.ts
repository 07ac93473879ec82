import { popTip } from 'app_a/util/open';
import { ZUSYS } from 'zu_sys/index';

type Toast = () => void;
type OnLoaded = (isReady: boolean) => void;
/** Without a video there is nothing to say, so there is no toast either. */
type OnResult = (isWatched: boolean, toast?: Toast) => void;

/** What a mini-game host shows its videos with. */
interface RewardedVideo {
    load(): Promise<unknown>;
    show(): Promise<unknown>;
    onClose(listener: (result?: { isEnded: boolean }) => void): void;
    onError(listener: () => void): void;
    onLoad(listener: () => void): void;
}

const KIND = 'reward';
const isWx = ZUSYS.Env.get('platform_type') === 'minigame';

let video: RewardedVideo | undefined;
let waiting: OnResult | undefined;
/** From the tap on a video until its end. */
let isPlaying = false;

const toastFor = (isWatched: boolean) => () => {
    popTip('app_a-widget-tips-tips', { text: isWatched ? '恭喜获得奖励' : '未成功观看广告' });
};

/** Each result goes to one screen only: the last that has loaded a video. */
function answer(isWatched: boolean, toast?: Toast) {
    const onResult = waiting;
    waiting = undefined;
    isPlaying = false;
    onResult?.(isWatched, toast);
}

ZUSYS.Native.Ad.onClose(KIND, (isWatched: boolean) => answer(isWatched, toastFor(isWatched)));

interface VideoHost {
    createRewardedVideoAd?(options: { adUnitId: unknown }): RewardedVideo;
}

function createVideo(): RewardedVideo | undefined {
    const host = (globalThis as { wx?: VideoHost }).wx;
    const made = host?.createRewardedVideoAd?.({ adUnitId: ZUSYS.Env.get('ad_unit_id') });
    made?.onClose((result) => {
        const isWatched = result?.isEnded ?? true;
        answer(isWatched, toastFor(isWatched));
    });
    made?.onError(() => {});
    made?.onLoad(() => {});
    return made;
}

const load = (kind: string): Promise<unknown> => {
    if (!isWx) return ZUSYS.Native.Ad.load(kind);
    return video ? video.load() : Promise.reject(new Error('this host shows no videos'));
};

const show = (kind: string): Promise<unknown> => {
    if (!video) return ZUSYS.Native.Ad.show(kind);
    return video.show().catch(() => video!.load().then(() => video!.show()));
};

/** The one place that plays videos for a reward. */
export const AdManage = {
    isWx,

    /** Runs again after each sign-in. */
    AdInit() {
        // Without one now, the next screen that offers a video asks again.
        ZUSYS.Native.Ad.load(KIND).catch(() => {});
        if (isWx) video ??= createVideo();
    },

    /** Gets a video ready. `onResult` hears how it went once it has been shown. */
    async loadAd(kind: string, onLoaded: OnLoaded, onResult: OnResult): Promise<void> {
        const isReady = await load(kind).then(
            () => true,
            () => false,
        );
        onLoaded(isReady);
        if (!isReady) return;
        waiting = onResult;
        isPlaying = false;
    },

    async showAd(kind: string): Promise<void> {
        if (isWx && !video) return answer(false);
        // The host refuses a second video, and the first would pay nothing any more.
        if (isPlaying) return;
        isPlaying = true;
        await show(kind).catch(() => answer(false, toastFor(false)));
    },
};
