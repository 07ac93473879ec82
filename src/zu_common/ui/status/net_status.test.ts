import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, expect, test, vi } from 'vitest';
import { NET_STATUS, type NetStatus as Status } from 'zu_common/gateway/constant';
import { GateWay } from 'zu_common/gateway/index';
import { netEventBus } from 'zu_common/gateway/net_status';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import { showNetStatus } from './net_status';

const open = new Set<Widget>();
vi.mock('zu_gui/main', () => ({
    popNew(name: string, props: unknown) {
        const screen = show(name, props);
        open.add(screen);
        screen.ok = () => {
            open.delete(screen);
            removeWidget(screen);
        };
    },
}));

showNetStatus();
const { show, texts, tap } = await openScreenStage('zu_common-ui-status-net_status');
const { DISCONNECT, RECONNECTING, GOOD, FAIL, OFFLINE } = NET_STATUS;
const seen = () => [...open].flatMap((screen) => texts(screen));
const after = (status: Status, ...values: unknown[]) => {
    netEventBus.notify(status, values);
    return seen();
};

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

test('shows one notice at a time, and closes the one about a restored connection by itself', () => {
    vi.useFakeTimers();
    expect(after(GOOD)).toEqual([]);
    expect(after(DISCONNECT)).toEqual(['当前网络已断开!']);
    expect(after(DISCONNECT)).toEqual(['当前网络已断开!']);
    tap([...open][0], '断开');
    expect(after(OFFLINE)).toEqual(['当前网络故障!']);
    expect(after(GOOD)).toEqual(['网络已恢复正常!']);
    vi.advanceTimersByTime(1999);
    expect(after(GOOD)).toEqual(['网络已恢复正常!']);
    vi.advanceTimersByTime(1);
    expect(seen()).toEqual([]);
});

test('after five attempts it offers a restart and starts to count again', () => {
    const reload = vi.fn();
    vi.stubGlobal('location', { reload });
    const onFail = vi.fn();
    netEventBus.add(FAIL, onFail);
    for (let i = 1; i <= 5; i++) expect(after(RECONNECTING)).toEqual([`尝试重新连接中${i}次`]);
    expect(after(RECONNECTING)).toEqual(['请重启游戏!']);
    expect(onFail).toHaveBeenCalledOnce();
    tap([...open][0], '请重启');
    expect(reload).toHaveBeenCalledOnce();
    expect(after(RECONNECTING)).toEqual(['尝试重新连接中1次']);
    expect(after(FAIL, 3)).toEqual(['请重启游戏!3次']);
    expect(after(GOOD)).toEqual(['网络已恢复正常!']);
    tap([...open][0], '恢复');
    expect(seen()).toEqual([]);
});

test('counts the first attempt, even if there was no client before', () => {
    const client: { trace?: (record: object) => void } = {};
    vi.spyOn(GateWay, 'mqtt', 'get').mockReturnValue({ getClient: () => client } as never);
    after(DISCONNECT);
    client.trace?.({ message: ['Client._reconnect'] });
    expect(seen()).toEqual(['尝试重新连接中1次']);
});
