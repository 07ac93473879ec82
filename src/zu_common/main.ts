/*
 * Connects a game client to its server and sets up the local database. `login` comes first and
 * provides a client and an `rpc` function; `initGateway` then wraps that client and replaces both,
 * so that calls can be answered from the local tables. The manager from `initBase` is what
 * `initGateway` takes as its database. `NetEnv` is the one shared instance, and a plugin map is
 * shared in the same way.
 */
import { GateWay } from 'zu_common/gate_way/index';
import type { RpcOption } from 'zu_common/gate_way/rpc';
import type { SsoClient } from 'zu_common/sso/sso_client';
import { AutoLoginMgr } from 'zu_common/util/autologin';
import { init } from 'zu_common/util/db';
import { initEnv, type PEnv } from 'zu_common/util/env';
import type { Mgr } from 'zu_utils/db/mgr_impl';
import type { Client } from 'zu_utils/net/mqtt_c';
import type { ConnectOptions } from 'zu_utils/net/mqtt_socket';

const MAX_RECONNECTIONS = 50;
const MAX_RECONNECT_DELAY_S = 128;

interface LoginOptions {
    ssoClient: SsoClient;
    host: string;
    port: number;
    maxReconnectTimes?: number;
    connectOptions?: Partial<ConnectOptions>;
    loginSuccess?: () => void;
}

type Rpc = (name: string, arg: unknown, timeout?: number) => Promise<unknown>;

/** Connection for games that keep a local copy of the server's tables and can answer calls locally. */
class NetEnvironment {
    /** Set by `login`. */
    mqttClient?: Client;
    /** Set by `login`. `initGateway` replaces it by a function that can answer locally. */
    rpc?: Rpc;
    autoLoginMgr?: AutoLoginMgr;
    gateway?: GateWay;

    login({ ssoClient, host, port, maxReconnectTimes, connectOptions, loginSuccess }: LoginOptions): void {
        this.initAutoLogin(ssoClient, host, port, maxReconnectTimes, connectOptions, loginSuccess);
        this.mqttClient = this.autoLoginMgr?.mqttClient;
        this.rpc = this.autoLoginMgr?.rpc;
    }

    /** Signs in, also after a connection loss. Gives up after `maxReconnectTimes` retries in a row. */
    initAutoLogin(
        ssoClient: SsoClient,
        host: string,
        port: number,
        maxReconnectTimes = MAX_RECONNECTIONS,
        connectOptions: Partial<ConnectOptions> = {},
        onSuccess?: () => void,
    ): void {
        // One manager serves the whole lifetime: a later call changes nothing, even with another
        // host or account.
        if (this.autoLoginMgr) return;
        const manager = new AutoLoginMgr(host, port, connectOptions.useSSL ?? true, ssoClient);
        this.autoLoginMgr = manager;
        let pause = 1;
        let failures = 0;
        const succeed = () => {
            onSuccess?.();
            // A success starts the count and the pauses afresh, so only failures in a row add up.
            pause = 1;
            failures = 0;
        };
        // Handles a failed attempt as well as a lost connection. The pauses are 1, 2, 4 and so on
        // up to 128 seconds, and then stay there. With the default of 50 retries that is 127
        // seconds for the first seven and 43 times 128 for the others, about 94 minutes of waiting
        // in all.
        const tryLater = () => {
            failures++;
            // The count is raised first, so with a limit of 50 the 51st failure ends the retries,
            // and a limit of 0 allows none.
            if (failures > maxReconnectTimes) return;
            setTimeout(() => manager.connect(), pause * 1000);
            if (pause < MAX_RECONNECT_DELAY_S) pause *= 2;
        };
        manager.firstConnect(connectOptions, succeed, tryLater, tryLater);
    }

    initGateway(dbMgr: Mgr, userId: string, callOptions?: Partial<RpcOption>): void {
        // The first gateway stays: later calls ignore their database, user and options.
        if (this.gateway) return;
        if (!this.mqttClient) throw new Error('the gateway needs a connection: log in first');
        const gateway = new GateWay();
        gateway.init(dbMgr, userId, this.mqttClient, callOptions);
        this.gateway = gateway;
        // Code that took `mqttClient` or `rpc` before this point still holds the ones without
        // local answers, so read them from `NetEnv` at each use.
        this.mqttClient = gateway.mqttClient;
        this.rpc = gateway.rpc;
        // Calls made while offline wait in the gateway's `rpcClient` and can go out only once the
        // session is signed in again.
        this.autoLoginMgr?.onLogined(() => gateway.rpcClient.sendDisConnectCall());
    }
}

export const NetEnv = new NetEnvironment();

interface Plugin<A extends unknown[]> {
    install(shared: Map<string, unknown>, ...args: A): void;
}

/**
 * Every plugin gets this same map, so what one installs is visible to the others and equal keys
 * overwrite each other.
 */
const shared = new Map<string, unknown>();

export const PluginManager = {
    use<A extends unknown[]>(plugin: Plugin<A>, ...args: A): void {
        plugin.install(shared, ...args);
    },
};

/** Creates the database for the server's records, and the environment in which handlers find them. */
export const initBase = (tables: { name: string }[]): { dbMgr: Mgr; env: PEnv } => {
    // The environment is built on the database, so the database has to come first.
    const dbMgr = init(tables);
    return { dbMgr, env: initEnv(dbMgr) };
};
