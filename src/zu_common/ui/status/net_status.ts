import { NET_STATUS, type NetStatus as Status } from 'zu_common/gateway/constant';
import { GateWay } from 'zu_common/gateway/index';
import { netEventBus, traceHandle } from 'zu_common/gateway/net_status';
import { popNew } from 'zu_gui/main';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    type?: Status;
    count?: number;
    barOffset?: number;
}

const TEXTS: Partial<Record<Status, string>> = {
    [NET_STATUS.WEAK]: '当前网络环境弱',
    [NET_STATUS.DISCONNECT]: '当前网络已断开!',
    [NET_STATUS.RECONNECTING]: '尝试重新连接中',
    [NET_STATUS.RECONNECT_TIMEOUT]: '连接超时！',
    [NET_STATUS.GOOD]: '网络已恢复正常!',
    [NET_STATUS.OFFLINE]: '当前网络故障!',
    [NET_STATUS.FAIL]: '请重启游戏!',
    [NET_STATUS.CONNECT_FAIL]: '重连失败,等待重试中',
    [NET_STATUS.DO_RELOGIN]: '正在重新登录..',
};

const MAX_ATTEMPTS = 5;
const SUCCESS_NOTICE_MS = 2000;

let last: Status | undefined;
let attempts = 0;
let current: NetStatus | undefined;
/** Set while the listeners are notified of a failure for which a pop-up is already being opened. */
let isReported = false;

/** Pop-up with the state of the connection to the server. Blocks taps on the screens below it. */
export class NetStatus extends Widget<Props> {
    override setProps(props: Props, old?: Props) {
        super.setProps({ ...props, barOffset: 60, ...countAttempt() }, old);
    }

    override create() {
        super.create();
        current = this;
        this.atEnd(() => {
            if (current === this) current = undefined;
        });
    }

    override firstPaint() {
        super.firstPaint();
        if (this.props.type !== NET_STATUS.GOOD) return;
        const timer = setTimeout(() => this.close(), SUCCESS_NOTICE_MS);
        this.atEnd(() => clearTimeout(timer));
    }

    get text(): string {
        const { type = NET_STATUS.WEAK, count } = this.props;
        return `${TEXTS[type]}${count ? `${count}次` : ''}`;
    }

    handleClick() {
        if (this.props.type === NET_STATUS.GOOD) this.close();
        else if (this.props.type === NET_STATUS.FAIL) location.reload();
    }

    close() {
        this.ok?.();
    }
}

/** Counts the attempts to reconnect. Returns the props for their number, or for the failure after too many. */
function countAttempt(): Props {
    if (last === NET_STATUS.GOOD) {
        attempts = 0;
        return { count: 0 };
    }
    if (last !== NET_STATUS.RECONNECTING) return {};
    if (attempts < MAX_ATTEMPTS) return { count: ++attempts };
    attempts = 0;
    isReported = true;
    netEventBus.notify(NET_STATUS.FAIL, []);
    isReported = false;
    return { type: NET_STATUS.FAIL, count: 0 };
}

function show(type: Status, count?: number) {
    current?.close();
    last = type;
    popNew('zu_common-ui-status-net_status', { type, count });
}

/**
 * Makes the client's trace records notify `netEventBus`, for example of an attempt to reconnect. The gateway copies
 * `trace` to each new client.
 */
function followClient() {
    const client = GateWay.mqtt?.getClient();
    if (client) client.trace = traceHandle;
}

/** Starts to show the state of the connection. The school game doesn't call this, since it can be played offline. */
export function showNetStatus() {
    followClient();
    // Sets `trace` later if there is no client yet.
    for (const status of [NET_STATUS.DISCONNECT, NET_STATUS.GOOD]) netEventBus.add(status, followClient);
    // Both the gateway and its client report a lost connection.
    netEventBus.add(NET_STATUS.DISCONNECT, () => last !== NET_STATUS.DISCONNECT && show(NET_STATUS.DISCONNECT));
    for (const status of [NET_STATUS.OFFLINE, NET_STATUS.RECONNECTING]) netEventBus.add(status, () => show(status));
    netEventBus.add(NET_STATUS.FAIL, ([count]: number[]) => {
        if (isReported) last = NET_STATUS.FAIL;
        else show(NET_STATUS.FAIL, count);
    });
    netEventBus.add(NET_STATUS.GOOD, () => {
        if (last && last !== NET_STATUS.GOOD) show(NET_STATUS.GOOD);
        else last = NET_STATUS.GOOD;
    });
}
