/*
 * Turns trace records of the MQTT client into `NET_STATUS` values and announces them on one shared
 * bus. `ConnectStatus` skips this translation and notifies the bus directly, before it runs the
 * callback.
 */
import { HandlerMap } from 'zu_utils/util/event';
import { NET_STATUS, type NetStatus } from './constant';

/** Notifies listeners of the state of the connection, by `NET_STATUS`. */
export const netEventBus = new HandlerMap();

const STATUS_OF_TRACE: Record<string, NetStatus> = {
    'Client._disconnected1': NET_STATUS.RECONNECT_TIMEOUT,
    'Client._disconnected8': NET_STATUS.DISCONNECT,
    'Client._reconnect': NET_STATUS.RECONNECTING,
    'Client.disconnect': NET_STATUS.OFFLINE,
    'Client._handleMessage': NET_STATUS.PING,
};

const PING_RESPONSE = 13;

/** Announces a status, or the one (if any) that a trace record of the MQTT client implies. */
export const traceHandle = (record: { message?: unknown } | NetStatus): void => {
    const status = typeof record === 'object' ? statusOf(record.message) : record;
    if (status) netEventBus.notify(status, []);
};

/**
 * A third element makes the second one part of the lookup key: `['Client._disconnected', 8,
 * 'text']` becomes `Client._disconnected8` and gives `DISCONNECT`, while `['Client._reconnect']`
 * is looked up by its operation alone. Keys that aren't listed give undefined, so nothing is
 * announced.
 */
const statusOf = (message: unknown): NetStatus | undefined => {
    if (!Array.isArray(message)) return undefined;
    const [operation, first] = message;
    if (STATUS_OF_TRACE[operation] === NET_STATUS.PING) {
        if (!first) return undefined;
        if (first.type === PING_RESPONSE) return NET_STATUS.GOOD;
    }
    return STATUS_OF_TRACE[message.length > 2 ? `${operation}${first}` : operation];
};

export const ConnectStatus = {
    disConnectCall(callback?: () => void): void {
        netEventBus.notify(NET_STATUS.DISCONNECT, []);
        callback?.();
    },
    reloginCall(callback?: () => void): void {
        netEventBus.notify(NET_STATUS.GOOD, []);
        callback?.();
    },
};
