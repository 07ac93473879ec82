import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Client } from './mqtt_c';

/** Called once: with the reply, or with the reason why none will come. */
export type Reply = (value: unknown, failure?: Error) => void;

interface Waiting {
    reply: Reply;
    timer: ReturnType<typeof setTimeout>;
}

const LAST_ID = 4294967295;
/** The time that a caller names goes to the server as one byte; a phone in a tunnel gets longer than that. */
const MIN_REPLY_TIMEOUT_MS = 10000;

/** Numbers remote calls, sends them on the topic of their name, and hands each reply to its caller. */
export class MqttRpc {
    static rid = 1;
    readonly wait = new Map<number, Waiting>();

    constructor(readonly client: Client) {
        client.onConnectionLost(() => this.failAll(new Error('the connection was lost before the reply came')));
    }

    /** Gives the frame as it was sent, or nothing when the call was refused. */
    call(topic: string, arg: unknown, reply: Reply, timeout: number, replyTimeout = timeout): Uint8Array | undefined {
        const id = this.nextId();
        const frame = this.serialize(arg, timeout, id).getBuffer();
        this.client.publish(topic, frame, 0, true);
        const giveUp = () => this.settle(id, undefined, new Error(`no reply to ${topic}`));
        const timer = setTimeout(giveUp, Math.max(replyTimeout, MIN_REPLY_TIMEOUT_MS));
        this.wait.set(id, { reply, timer });
        return frame;
    }

    protected nextId(): number {
        const id = MqttRpc.rid++;
        if (MqttRpc.rid === LAST_ID) MqttRpc.rid = 1;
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
            // The caller may have failed, and then it has been told already.
            if (this.wait.has(id)) this.settle(id, undefined, error as Error);
            else throw error;
        }
    }

    private settle(id: number, value: unknown, failure?: Error): void {
        const waiting = this.wait.get(id)!;
        clearTimeout(waiting.timer);
        this.wait.delete(id);
        waiting.reply(value, failure);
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

/** `replyTimeout`: how long the caller waits for the reply, if not as long as the server is told. */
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
