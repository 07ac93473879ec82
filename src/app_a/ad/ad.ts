import { popTip } from 'app_a/util/open';
import { ZUSYS } from 'zu_sys/index';

type Toast = () => void;
type OnLoaded = (isReady: boolean) => void;
/** Called with the result of a video. `toast` shows it to the player. */
type OnResult = (isWatched: boolean, toast?: Toast) => void;

/** Rewarded video of a mini-game host. */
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
let resultListener: OnResult | undefined;
/** Whether a video is running or about to start. */
let isPlaying = false;

const toastFor = (isWatched: boolean) => () => {
    popTip('app_a-widget-tips-tips', { text: isWatched ? '恭喜获得奖励' : '未成功观看广告' });
};

/** Reports a result to one screen: the last one that has loaded a video. */
function reportResult(isWatched: boolean, toast?: Toast) {
    const onResult = resultListener;
    resultListener = undefined;
    isPlaying = false;
    onResult?.(isWatched, toast);
}

ZUSYS.Native.Ad.onClose(KIND, (isWatched: boolean) => reportResult(isWatched, toastFor(isWatched)));

interface VideoHost {
    createRewardedVideoAd?(options: { adUnitId: unknown }): RewardedVideo;
}

function createVideo(): RewardedVideo | undefined {
    const host = (globalThis as { wx?: VideoHost }).wx;
    const made = host?.createRewardedVideoAd?.({ adUnitId: ZUSYS.Env.get('ad_unit_id') });
    made?.onClose((result) => {
        const isWatched = result?.isEnded ?? true;
        reportResult(isWatched, toastFor(isWatched));
    });
    made?.onError(() => {});
    made?.onLoad(() => {});
    return made;
}

const load = (kind: string): Promise<unknown> => {
    if (!isWx) return ZUSYS.Native.Ad.load(kind);
    return video ? video.load() : Promise.reject(new Error('this host has no rewarded videos'));
};

const show = (kind: string): Promise<unknown> => {
    if (!video) return ZUSYS.Native.Ad.show(kind);
    return video.show().catch(() => video!.load().then(() => video!.show()));
};

/** Plays all videos that are watched for a reward. */
export const AdManage = {
    isWx,

    /** Prepares a video. Called again after a reconnect. */
    AdInit() {
        // Ignores errors: the next screen that offers a video loads it again.
        ZUSYS.Native.Ad.load(KIND).catch(() => {});
        if (isWx) video ??= createVideo();
    },

    /** Loads a video. `onResult` receives the result of showing it, unless a later call replaces `onResult`. */
    async loadAd(kind: string, onLoaded: OnLoaded, onResult: OnResult): Promise<void> {
        const isReady = await load(kind).then(
            () => true,
            () => false,
        );
        onLoaded(isReady);
        if (!isReady) return;
        resultListener = onResult;
        isPlaying = false;
    },

    async showAd(kind: string): Promise<void> {
        if (isWx && !video) return reportResult(false);
        // The host would refuse a second video, and the reward of the first would be lost.
        if (isPlaying) return;
        isPlaying = true;
        await show(kind).catch(() => reportResult(false, toastFor(false)));
    },
};
