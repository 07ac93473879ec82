import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Client } from './mqtt_c';

/** Receives the reply to a remote call, or the reason why there is none. */
export type Reply = (value: unknown, failure?: Error) => void;

interface PendingCall {
    reply: Reply;
    timer: ReturnType<typeof setTimeout>;
}

const MAX_ID = 4294967295;
/** Minimum time to wait for a reply, even if the caller's timeout is shorter: a phone in a tunnel needs it. */
const MIN_REPLY_TIMEOUT_MS = 10000;

/** Publishes remote calls to the topic of their name, and matches the replies by id. */
export class MqttRpc {
    static rid = 1;
    readonly wait = new Map<number, PendingCall>();

    constructor(readonly client: Client) {
        client.onConnectionLost(() => this.failAll(new Error('the connection was lost before the reply came')));
    }

    /** Returns the sent message. Subclasses return undefined if they refuse the call. */
    call(topic: string, arg: unknown, reply: Reply, timeout: number, replyTimeout = timeout): Uint8Array | undefined {
        const id = this.nextId();
        const frame = this.serialize(arg, timeout, id).getBuffer();
        this.client.publish(topic, frame, 0, true);
        const onTimeout = () => this.settle(id, undefined, new Error(`no reply to ${topic}`));
        const timer = setTimeout(onTimeout, Math.max(replyTimeout, MIN_REPLY_TIMEOUT_MS));
        this.wait.set(id, { reply, timer });
        return frame;
    }

    protected nextId(): number {
        const id = MqttRpc.rid++;
        if (MqttRpc.rid === MAX_ID) MqttRpc.rid = 1;
        return id;
    }

    serialize(arg: unknown, timeout: number, id: number): BonBuffer {
        const buffer = new BonBuffer();
        buffer.writeU32(id);
        buffer.writeU8(timeout);
        buffer.write(arg);
        return buffer;
    }

    onReply(body: Uint8Array): void {
        const buffer = new BonBuffer(body);
        const id = buffer.readU32();
        buffer.readU8();
        if (!this.wait.has(id)) return;
        try {
            this.settle(id, buffer.read());
        } catch (error) {
            // If the call is no longer pending, the error comes from the caller's callback, not from decoding.
            if (this.wait.has(id)) this.settle(id, undefined, error as Error);
            else throw error;
        }
    }

    private settle(id: number, value: unknown, failure?: Error): void {
        const pending = this.wait.get(id)!;
        clearTimeout(pending.timer);
        this.wait.delete(id);
        pending.reply(value, failure);
    }

    private failAll(reason: Error): void {
        for (const id of [...this.wait.keys()]) this.settle(id, undefined, reason);
    }
}

export const createMqttRpcClient = (client: Client): MqttRpc => {
    const rpc = new MqttRpc(client);
    client.onMessageWithTopic('$r', (body) => rpc.onReply(body));
    return rpc;
};

/**
 * `replyTimeout`: milliseconds to wait for the reply (at least 10000), if different from the `timeout` that is sent to
 * the server.
 */
export type Call = (name: string, arg: unknown, reply: Reply, timeout: number, replyTimeout?: number) => void;

export const create = (client: Client): Call => {
    const rpc = createMqttRpcClient(client);
    return (name, arg, reply, timeout, replyTimeout) => {
        rpc.call(name, arg, reply, timeout, replyTimeout);
    };
};

export const createRpc = (client: Client) => {
    const call = create(client);
    return (name: string, arg: unknown, timeout = 10000, replyTimeout?: number): Promise<unknown> =>
        new Promise((resolve, reject) => {
            call(name, arg, (value, failure) => (failure ? reject(failure) : resolve(value)), timeout, replyTimeout);
        });
};
