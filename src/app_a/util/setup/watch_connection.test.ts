/*
 * Tests how `watchConnection` turns connection events into notices and reconnects. The tests post
 * events on `netEventBus`, call the captured `hide` and `show` listeners and move fake timers,
 * while the mocks record the outcome. The watcher is registered once, in `beforeAll`, so its state
 * carries over and each test has to end connected.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { netEventBus } from 'zu_common/gateway/net_status';
import { trackBackground } from 'zu_sys/setup/background';
import { watchConnection } from './connection_notices';

/**
 * `vi.mock` factories are moved above the imports, so what they use has to be hoisted too.
 */
const reconnectNow = vi.hoisted(() => vi.fn());
const notices = vi.hoisted((): string[] => []);
vi.mock('./session', () => ({ reconnectNow: reconnectNow }));
vi.mock('app_a/util/open', () => ({ popTip: (_name: string, { text }: { text: string }) => notices.push(text) }));
// Mini-game host, which notifies the game when the player leaves and returns.
vi.mock('zu_sys/native/base/app', () => import('zu_sys/native/base/app.minigame'));

const LOST = '网络断开了，学校照常上课。';
const BACK = '网络恢复了。';

let hide: () => void;
let show: () => void;

const lose = () => netEventBus.notify(NET_STATUS.DISCONNECT, []);
const reconnect = () => netEventBus.notify(NET_STATUS.AUTH, []);

beforeAll(() => {
    vi.useFakeTimers();
    vi.stubGlobal('wx', {
        onHide: (listener: () => void) => {
            hide = listener;
        },
        onShow: (listener: () => void) => {
            show = listener;
        },
    });
    trackBackground();
    watchConnection();
});

afterAll(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

beforeEach(() => {
    notices.length = 0;
    reconnectNow.mockClear();
});

it('reports a lost connection once, after five seconds of failed attempts, and its return', () => {
    // Repeated losses don't restart the five seconds: the notice comes in the fifth round, when
    // `second` is 4, and isn't repeated in the 15 rounds after it.
    for (let second = 0; second < 20; second++) {
        lose();
        vi.advanceTimersByTime(1000);
        expect(notices).toEqual(second < 4 ? [] : [LOST]);
    }
    reconnect();
    expect(notices).toEqual([LOST, BACK]);
});

it('reports nothing when the connection returns within five seconds', () => {
    lose();
    vi.advanceTimersByTime(4000);
    reconnect();
    vi.advanceTimersByTime(60_000);
    expect(notices).toEqual([]);
});

// `hide` is wrapped in a function because this table is built before `beforeAll` has assigned it.
it.each([
    ['before the game goes to the background', [lose, () => hide()]],
    ['in the background', [() => hide(), lose]],
])('reconnects when the player returns, and reports nothing, after a loss %s', (_when, steps) => {
    for (const step of steps) step();
    vi.advanceTimersByTime(600_000);
    show();
    expect(reconnectNow).toHaveBeenCalledOnce();
    // The ten minutes in the background don't count, so 4 seconds after the return are still too
    // few for a notice.
    vi.advanceTimersByTime(4000);
    reconnect();
    vi.advanceTimersByTime(60_000);
    expect(notices).toEqual([]);
});

it('reports a loss that lasts after the player has returned', () => {
    hide();
    lose();
    vi.advanceTimersByTime(600_000);
    show();
    vi.advanceTimersByTime(5000);
    expect(notices).toEqual([LOST]);
    reconnect();
});
