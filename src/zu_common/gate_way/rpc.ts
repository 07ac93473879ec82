import { loadModule } from 'zu_common/scene/util/load_module';
import { Record as Row } from 'zu_common/server_base/datasync.struct';
import { syncDb } from 'zu_common/server_base/datasync.topic';
import { ZUSYS } from 'zu_sys/index';
import type { Item } from 'zu_utils/db/db';
import type { Mgr } from 'zu_utils/db/mgr_impl';
import type { Client } from 'zu_utils/net/mqtt_c';
import { MqttRpc } from 'zu_utils/net/rpc';
import { Error as RpcError } from 'zu_utils/net/rpc_r.struct';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { OfflineCalls } from './offline_calls';

const MODULE = 'zu_common/gate_way/rpc';
const LOCAL_FAILURE = 505;
const SYNC_TIMEOUT_MS = 1000;

export enum CallFailCode {
    DisConnect = 0,
    Waiting = 1,
}

export interface RpcOption {
    /** Whether the calls in `localWhiteRoster` are answered locally, and stored while there is no connection. */
    isActive: boolean;
    userId: string;
    dbMgr: Mgr;
    /** Names of calls that a local handler answers. They are sent to the server too. */
    localWhiteRoster?: Set<string>;
    /** Calls that are refused while an earlier call of the same name waits for its reply. */
    seriesWhiteRoster?: Set<string>;
    /** Called when a call fails: it wasn't sent, or received no readable reply. */
    callFail?(failure: { code: CallFailCode; message: string; name: string }): void;
}

type Callback = (value: unknown) => void;

/** A call that is answered locally. */
interface Answered {
    callback: Callback;
    name: string;
    /** Rows written while the handler ran. Requested from the server if the server refuses the call. */
    dbOperations: Item[];
}

/** A call that the server hasn't replied to yet. */
interface Pending extends Answered {
    buffer: Uint8Array;
}

/** Remote calls that can be answered locally, and that can wait for a connection. */
export class RpcClient extends MqttRpc {
    private readonly pending = new Map<number, Pending>();
    private readonly waitByName = new Set<string>();
    /** Calls whose handlers are running. */
    private readonly handled = new Set<Answered>();
    private readonly offline: OfflineCalls;
    private opening?: Promise<void>;

    constructor(
        client: Client,
        private readonly option: RpcOption,
    ) {
        super(client);
        this.offline = new OfflineCalls(`__$$offline_rpc_list.${option.userId}`);
        option.dbMgr.addListener('__$db_operation_listener', {
            listen: (items) => {
                for (const { dbOperations } of this.handled) dbOperations.push(...items);
            },
        });
    }

    /** Loads the stored calls. Later calls get higher ids, so that no reply goes to the wrong caller. */
    initStore(): Promise<void> {
        this.opening ??= this.offline
            .open()
            .catch((error) => {
                globalThis.alert?.(`store init fail, reason:${(error as Error)?.message ?? error}`);
                return 0;
            })
            .then((highest) => {
                MqttRpc.rid = Math.max(MqttRpc.rid, highest + 1);
                this.client.onConnectionLost(() => this.writeDisConnectCall());
            });
        return this.opening;
    }

    checkRoster(name: string): boolean {
        return this.option.isActive && (this.option.localWhiteRoster?.has(name) ?? false);
    }

    run(name: string, arg: unknown, callback: Callback, timeout: number): void {
        if (this.checkRoster(name)) this.callWithLocal(name, arg, callback, timeout);
        else if (this.option.seriesWhiteRoster?.has(name) && this.waitByName.has(name)) {
            this.refuse(CallFailCode.Waiting, '等待上一次调用返回', name);
        } else this.call(name, arg, callback, timeout);
    }

    override call(name: string, arg: unknown, callback: Callback, timeout: number): Uint8Array | undefined {
        if (!this.client.connected) {
            this.refuse(CallFailCode.DisConnect, '连接丢失', name);
            return undefined;
        }
        const settle = (value: unknown, failure?: Error) => {
            this.waitByName.delete(name);
            if (failure) this.refuse(CallFailCode.DisConnect, '连接丢失', name);
            else callback(value);
        };
        const frame = super.call(name, arg, settle, timeout);
        this.waitByName.add(name);
        return frame;
    }

    /** Calls `callback` with the handler's answer and, if there is a connection, also with the server's reply. */
    callWithLocal(name: string, arg: unknown, callback: Callback, timeout: number): void {
        const call: Answered = { callback, name, dbOperations: [] };
        const encode = () => {
            const id = this.nextId();
            return { id, buffer: this.serialize(arg, timeout, id).getBuffer() };
        };
        if (this.client.connected) {
            const { id, buffer } = encode();
            this.send(id, { ...call, buffer });
        } else {
            // Waits until the calls of earlier runs are loaded: they are sent first, and new calls need higher ids.
            this.initStore().then(() => this.offline.add([{ name, ...encode() }]));
        }
        this.answerLocally(call, arg);
    }

    /** Called when the connection is lost. Stores the locally answered calls without a reply from the server. */
    writeDisConnectCall(): void {
        if (!this.option.isActive) return;
        this.offline.add([...this.pending].map(([id, { name, buffer }]) => ({ id, name, buffer })));
    }

    /** Called after each login. Sends the stored calls in their order. */
    async sendDisConnectCall(): Promise<void> {
        if (!this.option.isActive) return;
        await this.initStore();
        const calls = this.offline.list();
        try {
            for (const { id, name, buffer } of calls) {
                this.send(id, this.pending.get(id) ?? { callback: () => {}, buffer, name, dbOperations: [] });
            }
            await this.offline.remove(calls);
        } catch (error) {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('sendDisConnectCall fail, iterate error', error);
        }
    }

    override onReply(body: Uint8Array): void {
        const buffer = new BonBuffer(body);
        const id = buffer.readU32();
        buffer.readU8();
        const call = this.pending.get(id);
        if (!call) {
            super.onReply(body);
            return;
        }
        this.pending.delete(id);
        const value = buffer.read();
        if (value instanceof RpcError) this.syncRows(call.dbOperations);
        call.callback(value);
    }

    private send(id: number, call: Pending): void {
        this.pending.set(id, call);
        this.client.publish(call.name, call.buffer, 0, true);
    }

    private async answerLocally(call: Answered, arg: unknown): Promise<void> {
        const [module, fun, ...more] = call.name.split('.');
        if (!fun || more.length) return;
        this.handled.add(call);
        let answer: unknown;
        try {
            const handler = (await loadModule(`${module}.event`))[fun] as ((arg: unknown) => unknown) | undefined;
            if (!handler) return;
            answer = await handler(arg);
        } catch (error) {
            const reason = JSON.stringify(error instanceof Error ? error.message : error);
            answer = new RpcError({ code: LOCAL_FAILURE, info: `call local rpc fail, e:${reason}` });
        } finally {
            this.handled.delete(call);
        }
        call.callback(answer);
    }

    /**
     * Requests the server's version of each written row. Sends one request per write, even for the same row:
     * `updateCDB` expects one received row for each local write.
     */
    private syncRows(items: Item[]): void {
        for (const { ware, tab, key } of items) {
            super.call(syncDb, new Row({ ware, tab, key: String(key) }), () => {}, SYNC_TIMEOUT_MS);
        }
    }

    private refuse(code: CallFailCode, message: string, name: string): void {
        this.option.callFail?.({ code, message, name });
    }
}

type Rpc = (name: string, arg: unknown, timeout?: number) => Promise<unknown>;

/**
 * Returns a function for remote calls and its client. A call resolves with its first answer, which can be an error. If
 * `callFail` is called instead, the promise stays pending.
 */
export const create = (client: Client, option: RpcOption): [Rpc, RpcClient] => {
    const rpc = new RpcClient(client, option);
    client.onMessageWithTopic('$r', (body) => rpc.onReply(body));
    if (option.isActive) rpc.initStore();
    const call: Rpc = (name, arg, timeout = 10000) =>
        new Promise((resolve) => {
            rpc.run(name, arg, resolve, timeout);
        });
    return [call, rpc];
};
