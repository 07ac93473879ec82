import { WARE_NAME } from 'zu_common/constant';
import type { SsoClient } from 'zu_common/sso/sso_client';
import { get, write } from 'zu_common/store/local_store';
import { notify } from 'zu_common/store/updates';
import type { PEnv } from 'zu_common/util/env';
import { AuthReturn } from 'zu_pt/base_rpc/rpc_base.struct';
import { getAuthState } from 'zu_pt/base_rpc/rpc_base.topic';
import { ZUSYS } from 'zu_sys/index';
import type { Client } from 'zu_utils/net/mqtt_c';
import { Error as RpcError } from 'zu_utils/net/rpc_r.struct';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { NET_STATUS, OFFLINE_RPC_LIST } from './constant';
import * as mirror from './mirror';
import { checkResult } from './mqtt_mgr/client_result';
import { MqttClientMgr, SubMgr, type Subscription } from './mqtt_mgr/mqtt_client_mgr';
import { netEventBus } from './net_status';
import { encodeKey, type RecordType, readRow } from './util';

const MODULE = 'zu_common/gateway/index';
const CALL_TIMEOUT_MS = 2000;
const DEFAULT_PORT = 1234;
const CLOCK_TOLERANCE_MS = 60000;
const MAX_RECONNECTIONS = 50;
const MIN_RECONNECT_DELAY_S = 1;
const RECONNECT_DELAY_STEP_S = 2;
const MAX_RECONNECT_DELAY_S = 128;

let mqtt: MqttClientMgr | undefined;
/** Client of the last successful connection. */
let rootClient: Client | undefined;
let subs = new SubMgr();
let attempt: Promise<void> | undefined;
/** Number of the latest attempt. An older one that is still signing must not connect any more. */
let attempts = 0;
let nextAttempt: ReturnType<typeof setTimeout> | undefined;
let clockOffset = 0;
let reconnectDelay = MIN_RECONNECT_DELAY_S;
let reconnections = 0;
let isClosedByCaller = false;
let primaryKey: unknown;
let roleId: number | undefined;
let localCalls: string[] = [];
/** Clients that already have a listener for their place in the login queue. */
const receivingPlaces = new WeakSet<Client>();
const receivingRows = new WeakSet<Client>();

const log = (text: string, ...values: unknown[]): void => {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(text, ...values);
};

const manager = (): MqttClientMgr => {
    if (!mqtt) throw new Error('mqtt is not defined');
    return mqtt;
};

/**
 * Makes the first connection to the game server. Does not connect again after a success: a lost connection is replaced
 * automatically.
 */
const connect = (useSSL = false, autoReconnect = true): Promise<void> | undefined => {
    isClosedByCaller = false;
    if (rootClient) return undefined;
    if (!mqtt) prepare(useSSL, autoReconnect);
    return signAndConnect(!autoReconnect);
};

/**
 * Creates the connection manager. Observers run in the order in which they are added: the status is announced first.
 */
const prepare = (useSSL: boolean, autoReconnect: boolean): void => {
    const port = Number(ZUSYS.Env.get('remotePort') ?? DEFAULT_PORT);
    const holder = new MqttClientMgr(ZUSYS.Env.get('remoteBase') as string, port, useSSL);
    mqtt = holder;
    subs = new SubMgr();
    holder.onConLoseObservable.add(() => netEventBus.notify(NET_STATUS.DISCONNECT, []));
    holder.onSuccessObservable.add(() => {
        rootClient = holder.getClient();
        netEventBus.notify(NET_STATUS.GOOD, []);
    });
    netEventBus.add(NET_STATUS.LINE_OVER, () => {
        log('排队结束事件');
        checkAuthentication();
    });
    if (!autoReconnect) return;
    holder.onSuccessObservable.add(() => {
        reconnectDelay = MIN_RECONNECT_DELAY_S;
        checkAuthentication();
    });
    holder.onConLoseObservable.add(reconnectLater);
};

const signAndConnect = (mqttReconnects: boolean): Promise<void> => {
    if (attempt) return attempt;
    const own = tryOnce(mqttReconnects).finally(() => {
        if (attempt === own) attempt = undefined;
    });
    attempt = own;
    return own;
};

const tryOnce = async (mqttReconnects: boolean): Promise<void> => {
    const holder = manager();
    const number = ++attempts;
    const account = ZUSYS.Env.get('sso') as SsoClient | undefined;
    if (!account) return holder.connection(mqttReconnects);
    let password: string;
    try {
        const app = (ZUSYS.Env.get('name') as string) ?? '';
        password = JSON.stringify(await account.getAuth(app, Math.floor(ZUSYS.Time.now() + clockOffset)));
    } catch (error) {
        if (number !== attempts) return;
        // Counts as a failed connection: the next attempt may be able to renew the token.
        log('the connection could not be signed', (error as Error).message);
        return holder.onConnectLose();
    }
    // The gateway may have been closed while the account was signing.
    if (isClosedByCaller || number !== attempts) return;
    const { login_type, user } = account;
    return holder.connection(mqttReconnects, JSON.stringify({ login_type, user }), password);
};

const reconnectLater = (): void => {
    reconnections++;
    if (reconnections > MAX_RECONNECTIONS || isClosedByCaller) return;
    clearTimeout(nextAttempt);
    nextAttempt = setTimeout(() => {
        log('_--------closeCb   mqtt.connect');
        if (!isClosedByCaller && !mqtt?.getClient()?.connected) signAndConnect(false);
    }, reconnectDelay * 1000);
    if (reconnectDelay < MAX_RECONNECT_DELAY_S) reconnectDelay += RECONNECT_DELAY_STEP_S;
    log('_--------closeCb   连接关闭或异常');
};

/**
 * Resets the back-off and reconnects immediately. An open connection is closed and replaced a second later, because a
 * connection is only signed when it is opened.
 */
const reconnectNow = (): void => {
    reconnections = 0;
    reconnectDelay = MIN_RECONNECT_DELAY_S;
    const client = mqtt?.getClient();
    if (client?.connected) client.disconnect();
    else if (mqtt && !isClosedByCaller) {
        // Replaces a running attempt, since it may hang.
        if (attempt) client?.disconnect();
        attempt = undefined;
        signAndConnect(false);
    }
};

const checkAuthentication = (): void => {
    const client = rootClient;
    mqtt?.rpc?.(
        getAuthState,
        '',
        (reply, failure) => {
            if (failure) closeUnresponsive(client, failure);
            else handleAuthState(client!, reply);
        },
        CALL_TIMEOUT_MS,
    );
};

/** Closes a connection that doesn't reply to the request for the sign-in state. It is then replaced automatically. */
const closeUnresponsive = (client: Client | undefined, failure: Error): void => {
    log('get_auth fail', failure.message);
    if (client?.connected) client.disconnect();
};

const handleAuthState = (client: Client, reply: unknown): void => {
    log('get_auth!!!!!!!!!!!r:', reply);
    if (reply instanceof RpcError && reply.code === 0 && reply.info === 'In line') {
        netEventBus.notify(NET_STATUS.LINE_ING, []);
        followQueue(client);
        return;
    }
    if (!(reply instanceof AuthReturn)) return;
    if (reply.auth_state) {
        log('get_auth!!!!!!!!!!!true');
        resubscribe(client);
        netEventBus.notify(NET_STATUS.AUTH, []);
        return;
    }
    // Milliseconds by which the corrected device clock is behind the server's. A wrong clock makes the sign-in invalid.
    const error = reply.timestamp && reply.timestamp - (ZUSYS.Time.now() + clockOffset);
    if (Math.abs(error) > CLOCK_TOLERANCE_MS) {
        clockOffset += error;
        client.disconnect();
    } else netEventBus.notify(NET_STATUS.DO_RELOGIN, []);
};

const followQueue = (client: Client): void => {
    if (receivingPlaces.has(client)) return;
    receivingPlaces.add(client);
    client.onMessageWithTopic('$line', (body) => {
        const place = new BonBuffer(body).read() as { code?: number };
        log('line info:', place);
        if (place?.code === 0) netEventBus.notify(NET_STATUS.LINE_OVER, []);
        else netEventBus.notify(NET_STATUS.LINE_QUEUE, [place]);
    });
};

const disconnect = (): void => {
    isClosedByCaller = true;
    mqtt?.getClient()?.disconnect();
};

const on = (event: 'onSuccessObservable' | 'onConLoseObservable', listener: () => void): void => {
    manager()[event].add(listener);
};

const once = (event: 'onSuccessObservable' | 'onConLoseObservable', listener: () => void): void => {
    manager()[event].addOnce(listener);
};

/**
 * Calls the server. If the reply contains a known error code, shows its text to the player and rejects. Once the mirror
 * exists, calls in the proxy list resolve with the answer of the local handler instead.
 */
const request = (name: string, arg?: unknown, timeout = CALL_TIMEOUT_MS): Promise<unknown> => {
    if (!checkRpcProxy(name)) return remoteCall(name, arg, timeout);
    // Sends the call in a later task, so that the local handler starts first.
    setTimeout(() => remoteCall(name, arg, timeout).catch((error) => log(`${name} fail`, error?.message)));
    return doLocalRpc(name, arg) ?? Promise.resolve(undefined);
};

const remoteCall = (name: string, arg: unknown, timeout: number): Promise<unknown> =>
    new Promise((resolve, reject) => {
        if (!mqtt?.rpc) throw new Error('the gateway is not connected');
        mqtt.rpc(
            name,
            arg,
            (reply, failure) => {
                if (failure) return reject(failure);
                const answer = reply as { value?: unknown; result?: unknown } | null | undefined;
                const code = answer?.value || answer?.result;
                if (code && checkResult(code)) reject(reply);
                else resolve(reply);
            },
            timeout,
        );
    });

const setProxyList = (names: string[]): void => {
    localCalls = names;
};

const checkRpcProxy = (name: string): boolean => mirror.proxyEnv() !== undefined && localCalls.includes(name);

const handlersOf = (module: string) => {
    try {
        return ZUSYS.Module.requireSync(`${module}.event`);
    } catch {
        // No error: a call doesn't need a local handler.
        return undefined;
    }
};

/** Calls the game's own handler for a remote call. Returns undefined if there is none. */
const doLocalRpc = (name: string, arg: unknown): Promise<unknown> | undefined => {
    const [module, fun, ...more] = name.split('.');
    if (!fun || more.length) return undefined;
    const handler = handlersOf(module)?.[fun];
    // Resolves with undefined if the handler fails.
    return handler && (async () => handler(arg))().catch((error) => log(`${name} fail`, error?.message));
};

interface StoredCall {
    name: string;
    req: Uint8Array;
    head: number;
    tail: number;
}

/** Sends the calls that were stored while offline. Those without a reply stay stored; a refusal is a reply. */
const doOffLineRpc = async (): Promise<void> => {
    const calls = (await get(OFFLINE_RPC_LIST)) as StoredCall[] | undefined;
    if (!calls) return;
    const sent = calls.map(({ name, req, head, tail }) =>
        remoteCall(name, new BonBuffer(req, head, tail).read(), CALL_TIMEOUT_MS),
    );
    const outcomes = await Promise.allSettled(sent);
    await write(
        OFFLINE_RPC_LIST,
        calls.filter((_, i) => {
            const outcome = outcomes[i];
            return outcome.status === 'rejected' && outcome.reason instanceof Error;
        }),
    );
};

const setDefaultPrimaryKey = (key: unknown): void => {
    primaryKey = key;
};

const getEncodePrimaryKey = (): string => encodeKey(primaryKey);

type RowCallback = (row: never) => void;
/**
 * Callbacks by topic. They are stored in sets, so that a callback that is subscribed again after a reconnect is still
 * called once per change.
 */
const callbacksByTopic = new Map<string, Set<RowCallback>>();

interface SubOptions {
    primaryKey?: unknown;
    customKey?: boolean;
    subStruct?: RecordType;
    wareType?: string;
    subFn?: RowCallback;
}

/** Subscribes to one row of a server table. Handlers registered in `zu_common/store` receive changes before `subFn`. */
const sub = ({ primaryKey: key, customKey, subStruct, wareType, subFn }: SubOptions): void => {
    const own = key || primaryKey;
    const byRecord = subStruct && !customKey;
    const topic = byRecord ? `${wareType || WARE_NAME}.${subStruct._$info.name}.${encodeKey(own)}` : String(own);
    const callbacks = callbacksByTopic.get(topic) ?? new Set();
    callbacksByTopic.set(topic, callbacks);
    if (subFn) callbacks.add(subFn);
    subscribe(topic, subStruct, (row) => {
        log(`listen ${topic} db success!`);
        if (row) notify(row);
        for (const callback of callbacks) callback(row as never);
    });
};

const subscribe = (topic: string, type: RecordType | undefined, cb: Subscription['cb'], register = true): void => {
    if (!rootClient) return;
    const client = rootClient;
    if (register) {
        subs.update(topic, type, cb);
        listenToTables(client);
    } else {
        client.onMessageWithTopic(topic, (body) => handleRow(topic, body, cb));
    }
    client.subscribe(topic);
};

/** Repeats the registered subscriptions, since a new connection has none. */
const resubscribe = (client: Client): void => {
    if (!subs.getSubs().size) return;
    listenToTables(client);
    subs.reSubs(client);
};

const listenToTables = (client: Client): void => {
    if (receivingRows.has(client)) return;
    receivingRows.add(client);
    client.onMessage((topic, body) => {
        const subscription = subs.getSubs().get(topic);
        if (subscription) handleRow(topic, body, subscription.cb);
    });
};

const handleRow = (topic: string, body: Uint8Array, cb: Subscription['cb']): void => {
    const row = decodeRow(topic, body);
    const [, module, type, key] = topic.split('.');
    const table = `${module}.${type}`;
    if (!mirror.isMirrored(table) || mirror.takePush(table, key, row)) cb(row);
};

const decodeRow = (topic: string, body: Uint8Array): object | null => {
    try {
        return readRow(body);
    } catch (error) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`the row on ${topic} cannot be read`, (error as Error).message);
        return null;
    }
};

const initProxy = (rid: number, seed: number, tables: mirror.MirrorRow[]): void => {
    roleId = rid;
    mirror.fillMirror(rid, seed, tables, subs.getSubs());
};

const getData = <T extends object>(type: RecordType<T>, key?: string): T | undefined =>
    mirror.getData(type, key || getEncodePrimaryKey()) as T | undefined;

/** The connection to the game server: remote calls, and subscriptions to rows of its tables. */
export const GateWay = {
    get mqtt(): MqttClientMgr | undefined {
        return mqtt;
    },
    get rootClient(): Client | undefined {
        return rootClient;
    },
    get rid(): number | undefined {
        return roleId;
    },
    get env(): PEnv | undefined {
        return mirror.proxyEnv();
    },
    connect,
    disconnect,
    reconnectNow,
    on,
    once,
    request,
    setProxyList,
    checkRpcProxy,
    doLocalRpc,
    doOffLineRpc,
    setDefaultPrimaryKey,
    getEncodePrimaryKey,
    sub,
    subscribe,
    initProxy,
    getData,
};

// Node.js has no global `addEventListener`.
(globalThis as { addEventListener?: typeof addEventListener }).addEventListener?.('online', () => {
    if (!mqtt?.getClient()?.connected) reconnectNow();
});
