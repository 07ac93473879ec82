/*
 * Signs a client in to a server over MQTT by answering a challenge. `firstConnect` creates the
 * client, and its `onSuccess` handler runs after each connection: without a challenge it fetches
 * one and disconnects, otherwise it asks whether the server has accepted the signature. The class
 * doesn't reconnect by itself; its owner does so by calling `connect`, which signs the challenge
 * held in `random`. Remote calls share the same connection, and slow ones are counted for the
 * state listeners.
 */
import type { SsoClient } from 'zu_common/sso/sso_client';
import { AuthReturn } from 'zu_pt/base_rpc/rpc_base.struct';
import { getAuthState, getRandom, getTimestamp } from 'zu_pt/base_rpc/rpc_base.topic';
import { ZUSYS } from 'zu_sys/index';
import { Client } from 'zu_utils/net/mqtt_c';
import type { ConnectOptions } from 'zu_utils/net/mqtt_socket';
import { createRpc } from 'zu_utils/net/rpc';

const MODULE = 'zu_common/util/autologin';
const CALL_TIMEOUT_MS = 2000;
const CONNECT_TIMEOUT_S = 100;
const KEEP_ALIVE_S = 300;
/**
 * Protocol level 3 stands for MQTT 3.1; version 3.1.1 has level 4.
 */
const MQTT_3_1 = 3;
/** `doClientRpc` waits this multiple of `waitTimeout` for a reply. */
const REPLY_TIMEOUT_FACTOR = 3;

export enum ReLoginState {
    START = 0,
    ING = 1,
    END = 2,
    ERROR = 3,
}

/**
 * Snapshot for the listeners. Each one gets its own object, so changing it doesn't affect the
 * manager.
 */
interface ConnectionState {
    slowReq: number;
    con: boolean;
    login: boolean;
}
type StateListener = (state: ConnectionState) => void;

/**
 * Signs in one client. A connection without a challenge only fetches one from the server; the next connection signs it.
 */
export class AutoLoginMgr {
    conState = false;
    loginState = false;
    /** Number of calls that have been waiting for more than `waitTimeout` milliseconds. */
    slowReq = 0;
    /**
     * In milliseconds. With 20000, a call counts as slow after 20 seconds, and the limit for its
     * reply is 60.
     */
    waitTimeout = 20000;
    /**
     * Kept across connections until `get_random` receives another one.
     */
    random?: string;
    /** Number of logins with the current challenge. Signed together with it. */
    random_count = 0;
    /** Account that signed the last connection. */
    uuid?: string;
    mqttClient?: Client;
    rpc?: ReturnType<typeof createRpc>;
    /**
     * `connect` changes and reuses this object, so the handlers set in `firstConnect` serve later
     * connections too.
     */
    private options!: ConnectOptions;
    private readonly stateListeners: (StateListener | undefined)[] = [];
    /**
     * Called after each accepted login, not just the first.
     */
    private readonly loginListeners: (() => void)[] = [];
    /** Function from `setLoginFun`. It is stored, but never called. */
    loginFun?: () => void;

    constructor(
        readonly server: string,
        readonly port: number,
        readonly useSSL: boolean,
        readonly ssoClient: SsoClient,
    ) {}

    firstConnect(
        options: Partial<ConnectOptions> | undefined,
        onAuth: () => void,
        onLost: () => void,
        onFail: (reason: Error) => void,
    ): Client {
        // Entries after the spread override the caller's options, so a caller can change the
        // keep-alive interval but not, for example, the protocol version.
        this.options = {
            keepAliveInterval: KEEP_ALIVE_S,
            ...options,
            userName: '',
            password: '',
            reconnect: false,
            timeout: CONNECT_TIMEOUT_S,
            cleanSession: true,
            useSSL: this.useSSL,
            mqttVersion: MQTT_3_1,
            onSuccess: () => {
                this.conState = true;
                if (this.random) this.get_auth(onAuth);
                else this.get_random();
            },
            onFailure: onFail,
        };
        const client = new Client(this.server, this.port, this.getClientId(Date.now()), undefined, this.options);
        client.onConnectionLost(() => {
            // Both flags are reset before `onLost`, so the owner already sees the lost state
            // there.
            this.conState = false;
            this.loginState = false;
            onLost();
        });
        this.mqttClient = client;
        // The handler for a successful connection needs this: without it, `request` returns
        // undefined and no challenge is fetched.
        this.rpc = createRpc(client);
        return client;
    }

    /** Connects again with the same client. Calls `onFailure` if the challenge can't be signed. */
    async connect(): Promise<void> {
        const { mqttClient: client, options } = this;
        // Before `firstConnect` there is nothing to connect, and no handler is called.
        if (!client) return;
        // Replaces the time after the "@" instead of adding another: "clientId-abc@1" becomes
        // "clientId-abc@2".
        client.clientId = `${client.clientId.split('@')[0]}@${Date.now()}`;
        try {
            // Without a challenge, the credentials of the previous connection have to be cleared,
            // since `options` is reused.
            Object.assign(options, this.random ? await this.sign() : { userName: '', password: '' });
        } catch (error) {
            // Reported like a failed connection, so the owner can handle both in one place.
            options.onFailure?.(error as Error);
            return;
        }
        client.connect(options);
    }

    onLogined(listener: () => void): void {
        this.loginListeners.push(listener);
    }

    /** Fetches a challenge and disconnects: the next connection signs it. */
    async get_random(): Promise<void> {
        const reply = (await this.request(getRandom)) as { value?: string } | undefined;
        // If the request failed, the old challenge and its count stay. The client disconnects in
        // either case.
        if (reply?.value) {
            this.random = reply.value;
            this.random_count = 0;
        }
        this.mqttClient?.disconnect();
    }

    async get_auth(onAuth: () => void): Promise<void> {
        const reply = await this.request(getAuthState);
        // A failed request yields undefined, which the `instanceof` check treats as not signed in.
        this.loginState = reply instanceof AuthReturn && !!reply.auth_state;
        if (!this.loginState) {
            // The server didn't confirm the login, so the next connection should sign a new
            // challenge.
            await this.get_random();
            return;
        }
        // Makes the next signature differ: after "abc0" comes "abc1" for the challenge "abc".
        this.random_count++;
        onAuth();
        for (const listener of this.loginListeners) listener();
    }

    /**
     * The callback gets undefined if the request fails.
     */
    async get_service_time(callback: (time: unknown) => void): Promise<void> {
        callback(await this.request(getTimestamp));
    }

    getClient(): Client | undefined {
        return this.mqttClient;
    }

    /** Makes a remote call. Notifies the state listeners when the call becomes slow, and when a slow call ends. */
    async doClientRpc(name: string, arg: unknown, callback: (reply: unknown) => void, timeout?: number): Promise<void> {
        // Before `firstConnect` the call is dropped without calling `callback`.
        if (!this.rpc) return;
        let isSlow = false;
        const count = (change: number) => {
            this.slowReq += change;
            this.notifyState();
        };
        const timer = setTimeout(() => {
            // Remembers that the call was counted, so that `finally` subtracts only what was
            // added.
            isSlow = true;
            count(1);
        }, this.waitTimeout);
        let reply: unknown;
        try {
            reply = await this.rpc(name, arg, timeout, REPLY_TIMEOUT_FACTOR * this.waitTimeout);
        } catch (error) {
            warn(name, error);
            // A failed call is just logged and `callback` isn't called, but `finally` still
            // corrects the count.
            return;
        } finally {
            clearTimeout(timer);
            if (isSlow) count(-1);
        }
        // Stands outside the `try`, so an exception in the callback isn't logged as a failed call.
        // The listeners have heard of the end by now.
        callback(reply);
    }

    /**
     * Sets only the flag. It neither touches the connection nor notifies the listeners.
     */
    setState(connected: boolean): void {
        this.conState = connected;
    }

    getState(): boolean {
        return this.conState;
    }

    setLoginFun(login: () => void): void {
        this.loginFun = login;
    }

    /**
     * The returned index is needed to remove the listener.
     */
    stateChangeRegister(listener: StateListener): number {
        return this.stateListeners.push(listener) - 1;
    }

    /** Removes a listener. The indices of the others stay the same. */
    stateChangeUnregister(index: number): void {
        this.stateListeners[index] = undefined;
    }

    getClientId(time: number): string {
        // Adds a random multiple of 10^7, below 10^13, to the time, so clients started in the same
        // millisecond rarely share an ID. Base 36 contains no "@", on which `connect` relies when
        // it splits the ID.
        return `clientId-${(time + 10 ** 7 * Math.floor(Math.random() * 10 ** 6)).toString(36)}`;
    }

    private async sign() {
        const { ssoClient, random, random_count } = this;
        // The challenge "abc" with a count of 2 is signed as "abc2".
        const record = await ssoClient.getAuth(`${random}${random_count}`);
        this.uuid = record.token.uuid;
        const { login_type, user } = ssoClient;
        return { userName: JSON.stringify({ login_type, user }), password: JSON.stringify(record) };
    }

    /**
     * Never rejects because of a failed call: it logs the error and returns undefined, so callers
     * only have to check the reply.
     */
    private async request(name: string): Promise<unknown> {
        try {
            return await this.rpc?.(name, '', CALL_TIMEOUT_MS);
        } catch (error) {
            return warn(name, error);
        }
    }

    private notifyState(): void {
        const { slowReq, conState: con, loginState: login } = this;
        // The `?.` skips the places of removed listeners.
        for (const listener of this.stateListeners) listener?.({ slowReq, con, login });
    }
}

const warn = (name: string, error: unknown): void => {
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`${name} fail`, (error as Error).message);
};
