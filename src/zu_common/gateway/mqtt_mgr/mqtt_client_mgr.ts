import type { RecordType } from 'zu_common/gateway/util';
import { Observable } from 'zu_common/util/observer';
import { ZUSYS } from 'zu_sys/index';
import { Client } from 'zu_utils/net/mqtt_c';
import { type Call, create } from 'zu_utils/net/rpc';

const MODULE = 'zu_common/gateway/mqtt_mgr/mqtt_client_mgr';
const MQTT_3_1 = 3;
const KEEP_ALIVE_S = 300;

const log = (text: string, ...values: unknown[]): void => {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log(text, ...values);
};

/** Manages the connection to the gateway. `connection` creates a new client each time; the observers stay the same. */
export class MqttClientMgr {
    readonly onConLoseObservable = new Observable();
    readonly onSuccessObservable = new Observable();
    clientId: string;
    rootClient?: Client;
    rpc?: Call;
    onConnectFailFunc?: () => void;

    constructor(
        readonly server: string,
        readonly port: number,
        readonly useSSL = false,
    ) {
        const tag = Date.now() + 10000000 * Math.floor(Math.random() * 1000000);
        this.clientId = `clientId-${tag.toString(36)}`;
    }

    /** Returns the client id of the next attempt: only the part after the "@" changes. */
    getClientId(time: number): string {
        return `${this.clientId.split('@')[0]}@${time}`;
    }

    /** Makes one attempt to connect. Resolves when it has succeeded or failed, and notifies the observers. */
    connection(reconnect = true, userName?: string, password?: string, timeout = 30): Promise<void> {
        this.clientId = this.getClientId(Date.now());
        const trace = this.rootClient?.trace;
        trace?.({ message: ['Client._reconnect'] });
        return new Promise((resolve) => {
            const client = new Client(this.server, this.port, this.clientId, undefined, {
                timeout,
                mqttVersion: MQTT_3_1,
                reconnect,
                cleanSession: true,
                useSSL: this.useSSL,
                keepAliveInterval: KEEP_ALIVE_S,
                userName,
                password,
                onSuccess: () => {
                    this.onConnectSuccess();
                    resolve();
                },
                onFailure: () => {
                    // The failure of a replaced client can be reported after the new client has been created.
                    if (client === this.rootClient) {
                        this.onConnectFailFunc?.();
                        this.onConnectLose();
                    }
                    resolve();
                },
            });
            // Each new client reports to the same trace function.
            client.trace = trace;
            this.rootClient = client;
            client.onConnectionLost(() => this.onConnectLose());
        });
    }

    onConnectSuccess(): void {
        log('connect 连接成功！！！！！！！通信正常');
        this.rpc = create(this.rootClient!);
        this.onSuccessObservable.notifyObservers();
    }

    onConnectLose(): void {
        log('连接断开！！！');
        this.onConLoseObservable.notifyObservers();
    }

    reconnect(): void {
        log('发起重连！！！！！！！！');
        this.rootClient?.reconnect();
    }

    getClient(): Client | undefined {
        return this.rootClient;
    }
}

export interface Subscription {
    returnStruct?: RecordType;
    cb(row: object | null): void;
}

/** The player's subscriptions, which outlast a connection. */
export class SubMgr {
    private readonly subs = new Map<string, Subscription>();

    update(topic: string, returnStruct: RecordType | undefined, cb: Subscription['cb']): void {
        this.subs.set(topic, { returnStruct, cb });
    }

    del(topic: string): void {
        this.subs.delete(topic);
    }

    getSubs(): Map<string, Subscription> {
        return this.subs;
    }

    reSubs(client?: Client): void {
        for (const topic of this.subs.keys()) this.doReSubscribe(client, topic);
    }

    doReSubscribe(client: Client | undefined, topic: string): void {
        client?.subscribe(topic, {
            qos: 0,
            onSuccess: () => log('subsuccess!==============================='),
            onFailure: (reason) => log('subfail!=============================== ', reason),
        });
    }
}
