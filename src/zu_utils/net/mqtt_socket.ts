import mqtt, { type MqttClient } from 'mqtt';
import { reportFailure } from 'zu_utils/util/failure';

export interface ConnectOptions {
    /** Timeout of one connection attempt, in seconds. */
    timeout: number;
    mqttVersion: number;
    reconnect: boolean;
    cleanSession: boolean;
    useSSL: boolean;
    keepAliveInterval: number;
    userName?: string;
    password?: string;
    onSuccess?(): void;
    onFailure?(reason: Error): void;
}

export interface Message {
    payloadBytes: Uint8Array;
    destinationName: string;
}

const MQTT_3_1 = { protocolId: 'MQIsdp', protocolVersion: 3 } as const;
const RECONNECT_INTERVAL_MS = 1000;

/** Codes in trace records for the cause of a lost or failed connection. */
const Loss = { connectTimeout: 1, closed: 8 } as const;

/** Packet types by their number in the protocol. */
const PACKETS = [
    ...['', 'connect', 'connack', 'publish', 'puback', 'pubrec', 'pubrel', 'pubcomp'],
    ...['subscribe', 'suback', 'unsubscribe', 'unsuback', 'pingreq', 'pingresp', 'disconnect'],
];

interface QueuedMessage {
    topic: string;
    payload: Uint8Array;
    qos: 0 | 1 | 2;
    retain: boolean;
}

/** MQTT client over a WebSocket, with callbacks for messages, connection and disconnection. */
export class MqttSocket {
    onMessageArrived?: (message: Message) => void;
    onConnectionLost?: (response: { reconnect: boolean }) => void;
    onConnected?: (reconnect: boolean, address: string) => void;
    /** Called for received packets, reconnects and disconnects, with the operation's name and arguments. */
    trace?: (record: { message: unknown[] }) => void;
    /** Whether messages are queued while there is no connection. */
    disconnectedPublishing = false;
    disconnectedBufferSize = 5000;
    private readonly queue: QueuedMessage[] = [];
    private client?: MqttClient;
    private address = '';

    constructor(
        readonly host: string,
        readonly port: number,
        /** MQTT client id. Changes take effect at the next call of `connect`, not at automatic reconnects. */
        public clientId: string,
    ) {}

    get serverAddress(): string {
        return this.address;
    }

    isConnected(): boolean {
        return this.client?.connected ?? false;
    }

    connect(options: ConnectOptions): void {
        this.address = `${options.useSSL ? 'wss' : 'ws'}://${this.host}:${this.port}/mqtt`;
        const client = mqtt.connect(this.address, {
            ...MQTT_3_1,
            clientId: this.clientId,
            clean: options.cleanSession,
            keepalive: options.keepAliveInterval,
            connectTimeout: options.timeout * 1000,
            reconnectPeriod: options.reconnect ? RECONNECT_INTERVAL_MS : 0,
            username: options.userName,
            password: options.password,
            queueQoSZero: false,
            resubscribe: false,
            // In browsers, the keep-alive timer runs in a worker, since timers of hidden pages are throttled.
            timerVariant: typeof Worker === 'undefined' ? 'native' : 'auto',
        });
        this.client = client;
        let hasConnected = false;
        let up = false;
        let reason = new Error('the connection was closed before it was established');
        client.on('connect', () => {
            up = true;
            reason = new Error('the connection was closed');
            this.onConnected?.(hasConnected, this.address);
            if (!hasConnected) options.onSuccess?.();
            hasConnected = true;
            for (const message of this.queue.splice(0)) this.send(message);
        });
        client.on('packetreceive', ({ cmd }) => this.logTrace('Client._handleMessage', { type: PACKETS.indexOf(cmd) }));
        client.on('reconnect', () => this.logTrace('Client._reconnect'));
        client.on('message', (topic, payload) => {
            try {
                this.onMessageArrived?.({ payloadBytes: payload, destinationName: topic });
            } catch (error) {
                reportFailure(`message on ${topic}`, error);
            }
        });
        client.on('error', (error) => {
            reason = error;
        });
        client.on('close', () => {
            const loss = reason.message === 'connack timeout' ? Loss.connectTimeout : Loss.closed;
            this.logTrace('Client._disconnected', loss, reason.message);
            if (up) {
                up = false;
                this.onConnectionLost?.({ reconnect: options.reconnect && !client.disconnecting });
            } else if (!hasConnected) {
                // Stops the retries of the MQTT library: automatic reconnects are only wanted after a first successful
                // connection.
                client.end(true);
                options.onFailure?.(reason);
            }
        });
    }

    reconnect(): void {
        this.client?.reconnect();
    }

    /** Closes the connection. `onConnectionLost` is called as for any other loss. */
    disconnect(): void {
        if (!this.client) throw new Error('there is no connection to close');
        this.logTrace('Client.disconnect');
        this.client.end(true);
    }

    publish(topic: string, payload: Uint8Array, qos: 0 | 1 | 2, retain: boolean): void {
        const message = { topic, payload, qos, retain };
        if (this.isConnected()) this.send(message);
        else if (!this.disconnectedPublishing) throw new Error('the gateway is not connected');
        else if (this.queue.length >= this.disconnectedBufferSize)
            throw new Error('too many messages are queued for the gateway');
        else this.queue.push(message);
    }

    subscribe(topic: string, options: SubscribeOptions): void {
        this.client?.subscribe(topic, { qos: options.qos ?? 0 }, outcomeFor(options));
    }

    unsubscribe(topic: string, options: Outcome): void {
        this.client?.unsubscribe(topic, outcomeFor(options));
    }

    private send({ topic, payload, qos, retain }: QueuedMessage): void {
        this.client!.publish(topic, payload as Buffer, { qos, retain });
    }

    private logTrace(...message: unknown[]): void {
        this.trace?.({ message });
    }
}

/** Callbacks for the result of a request. */
export interface Outcome {
    onSuccess?(): void;
    onFailure?(reason: Error): void;
}

export interface SubscribeOptions extends Outcome {
    qos?: 0 | 1 | 2;
}

const outcomeFor =
    ({ onSuccess, onFailure }: Outcome) =>
    (error?: Error | null) => {
        if (error) onFailure?.(error);
        else onSuccess?.();
    };
