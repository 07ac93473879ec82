import { popTip } from 'app_a/util/open';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { netEventBus } from 'zu_common/gateway/net_status';
import { registerAppLifeListener } from 'zu_sys/native/base/app';
import { abortStalledRequests } from 'zu_sys/net/http';
import { notifyOnline } from 'zu_sys/net/retry';
import { showNotice } from 'zu_sys/render/notice';
import { isInBackground, setForegroundTimeout } from 'zu_sys/setup/background';
import { restartOrRetry } from 'zu_sys/setup/restart';
import { reconnectNow } from './session';

/** Time after which the start notifies the player that the game is still connecting. */
const NOTICE_DELAY_MS = 8000;

type Notice = Parameters<typeof showNotice>;

let closeNotice: (() => void) | undefined;

function replaceNotice(...notice: Notice) {
    closeNotice?.();
    closeNotice = showNotice(...notice);
}

const toast = (text: string) => popTip('app_a-widget-tips-tips', { text });

export const showSignInFailure = (reconnect: () => void) =>
    replaceNotice('登录没有成功', '学校还在这台设备上，什么都不会丢。请再试一次。', '再试一次', () =>
        restartOrRetry(reconnect),
    );

export const warnProgressNotSaved = () =>
    replaceNotice('学校记不住今天', '这个浏览器不保存进度，关掉页面学校就没有了。', '知道了');

/**
 * Shows the player why the start takes so long: no connection, or a queue. Ends with the first authentication, or when
 * the returned function is called.
 */
export function watchFirstConnection() {
    let stopTimer = () => {};
    const wait = () => {
        stopTimer = setForegroundTimeout(showReconnecting, NOTICE_DELAY_MS);
    };
    const showReconnecting = () =>
        replaceNotice('连不上学校', '正在重新连接。请检查网络，或者再试一次。', '再试一次', () =>
            restartOrRetry(retryNow),
        );
    const retryNow = () => {
        abortStalledRequests();
        notifyOnline();
        reconnectNow();
        wait();
    };
    wait();
    const showQueue = ([place]: { code: number }[]) => {
        stopTimer();
        const before = place ? `你排在第${place.code}位，` : '';
        replaceNotice('校门口排起了队', `${before}马上就轮到你了。`);
    };
    const end = () => {
        stopTimer();
        closeNotice?.();
        // If the player is queued again later, the game continues without a notice.
        for (const listener of [showQueue, end]) netEventBus.remove(null, listener);
    };
    netEventBus.add(NET_STATUS.LINE_ING, showQueue);
    netEventBus.add(NET_STATUS.LINE_QUEUE, showQueue);
    netEventBus.add(NET_STATUS.AUTH, end);
    return end;
}

/** Shorter losses aren't reported: phones disconnect a game in the background, and it reconnects on its return. */
const MIN_REPORTED_LOSS_MS = 5000;

/**
 * Notifies the player when the connection is lost and when it is back. The game continues, since the school runs on the
 * device.
 */
export function watchConnection() {
    /** Set while the connection is lost. */
    let stopTimer: (() => void) | undefined;
    let isReported = false;
    netEventBus.add(NET_STATUS.DISCONNECT, () => {
        // `DISCONNECT` is sent again when an attempt to reconnect fails.
        stopTimer ??= setForegroundTimeout(() => {
            isReported = true;
            toast('网络断开了，学校照常上课。');
        }, MIN_REPORTED_LOSS_MS);
    });
    netEventBus.add(NET_STATUS.AUTH, () => {
        stopTimer?.();
        stopTimer = undefined;
        if (isReported) toast('网络恢复了。');
        isReported = false;
    });
    registerAppLifeListener(() => {
        // Reconnects immediately: after many failures, the next attempt can be over a minute away, or there is none.
        if (stopTimer && !isInBackground()) reconnectNow();
    });
}
