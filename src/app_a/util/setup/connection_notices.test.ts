/*
 * Tests the notices of the first connection with fake timers and a fake `wx.showModal` that
 * records each modal. Calling the recorded `success` stands for the player's press. Before each
 * test, the watch starts and 9 seconds pass, so the first notice is already open. Each test must
 * end its watch, by `AUTH` or `endWatch`, or its listeners would stay on the shared `netEventBus`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { netEventBus } from 'zu_common/gateway/net_status';
import { showSignInFailure, watchFirstConnection } from './connection_notices';

// A host on which only the player can close a notice, and which can't restart the game.
vi.mock('zu_sys/render/notice', () => import('zu_sys/render/notice.minigame'));
vi.mock('zu_sys/setup/restart', () => import('zu_sys/setup/restart.canvas'));
// Calls `reconnectNow` through a function, because `vi.mock` is hoisted above the constant, which
// must not be read until a test uses it.
vi.mock('./session', () => ({ reconnectNow: () => reconnectNow() }));

type Modal = { title: string; success(): void };

const reconnectNow = vi.fn();
let modals: Modal[];
let endWatch: () => void;

const titles = () => modals.map(({ title }) => title);
const press = () => modals.at(-1)!.success();

beforeEach(() => {
    vi.useFakeTimers();
    modals = [];
    reconnectNow.mockClear();
    vi.stubGlobal('wx', { showModal: (modal: Modal) => modals.push(modal) });
    endWatch = watchFirstConnection();
    vi.advanceTimersByTime(9000);
    expect(titles()).toEqual(['连不上学校']);
});

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

it('reconnects at once when the player asks for it, but not after the school has opened', () => {
    press();
    expect(reconnectNow).toHaveBeenCalledOnce();
    // The retry has started the delay of 8 seconds again, so a second notice appears.
    vi.advanceTimersByTime(9000);
    expect(titles()).toEqual(['连不上学校', '连不上学校']);
    netEventBus.notify(NET_STATUS.AUTH, []);
    press();
    vi.advanceTimersByTime(60_000);
    expect([modals.length, reconnectNow.mock.calls.length]).toEqual([2, 1]);
});

it('does nothing more after the start has failed, which has a notice of its own', () => {
    endWatch();
    press();
    netEventBus.notify(NET_STATUS.LINE_QUEUE, [{ code: 3 }] as never);
    vi.advanceTimersByTime(60_000);
    expect([modals.length, reconnectNow.mock.calls.length]).toEqual([1, 0]);
});

it('shows only the newest reason, once the player has closed the previous one', () => {
    const reconnect = vi.fn();
    // This queue notice is replaced before the first modal is closed, so its title never shows up
    // in the list.
    netEventBus.notify(NET_STATUS.LINE_QUEUE, [{ code: 3 }] as never);
    showSignInFailure(reconnect);
    expect(titles()).toEqual(['连不上学校']);
    press();
    expect(titles()).toEqual(['连不上学校', '登录没有成功']);
    expect(reconnectNow).not.toHaveBeenCalled();
    press();
    expect(reconnect).toHaveBeenCalledOnce();
    netEventBus.notify(NET_STATUS.AUTH, []);
});
