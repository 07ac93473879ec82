/*
 * Wraps an MQTT socket and passes its events on to lists of listeners. Outgoing payloads get a
 * header byte in `publish`; arriving ones lose their header before the general message listeners,
 * and then those of the topic, receive the body. Socket events and the connecting methods update
 * `connectState` and report it to the change listeners. `forAndAdjust` runs the lists and then
 * removes slots that `deleteListener` has set to null.
 */
import { ZUSYS } from 'zu_sys/index';
import { type ConnectOptions, type Message, MqttSocket, type Outcome, type SubscribeOptions } from './mqtt_socket';

export enum ConnectState {
    Connected = 0,
    DisConnnected = 1,
    ReConnecting = 2,
    Connecting = 3,
}

/**
 * The values are the names of the list fields in `Client`, which `deleteListener` uses to look
 * them up, so both must be renamed together.
 */
export enum ListenerType {
    Connected = 'connectedListeners',
    Disconnected = 'disconnectedListeners',
    SpeedChange = 'speedChangeListeners',
    ConnectChange = 'connectChangeListeners',
}

type Listener = (...args: never[]) => void;
type TopicListener = (body: Uint8Array) => void;
type MessageListener = (topic: string, body: Uint8Array) => void;

const MODULE = 'zu_utils/net/mqtt_c';
const RSYNC_FLAG = 4;
const COMPRESS_TAP = 64;
const UNKNOWN_COMPRESSION = 3;

/**
 * Connection to the gateway. Adds a header byte to each payload, tracks the connection state, and manages listeners by
 * topic.
 */
export class Client {
    readonly mc: MqttSocket;
    readonly tags = new Map<string, Map<string, number>>();
    readonly listeners: (MessageListener | null)[] = [];
    readonly topicListeners = new Map<string, (TopicListener | null)[]>();
    readonly disconnectedListeners: (Listener | null)[] = [];
    readonly connectedListeners: (Listener | null)[] = [];
    readonly connectChangeListeners: (Listener | null)[] = [];
    readonly speedChangeListeners: (Listener | null)[] = [];
    /**
     * Undefined before the first connection attempt. `Connected` is 0, so compare with the enum
     * instead of testing for truth.
     */
    connectState?: ConnectState;

    constructor(
        host: string,
        port: number,
        clientId: string,
        public compressTap = COMPRESS_TAP,
        connectOptions?: ConnectOptions,
    ) {
        this.mc = new MqttSocket(host, port, clientId);
        this.mc.onMessageArrived = (message) => this.onMessageArrived(message);
        this.mc.onConnectionLost = (response) => {
            // These listeners run before the state changes, so they still see the previous
            // `connectState`.
            this.emit(this.disconnectedListeners, response);
            this.setState(response.reconnect ? ConnectState.ReConnecting : ConnectState.DisConnnected);
        };
        this.mc.onConnected = (reconnect, address) => {
            this.emit(this.connectedListeners, reconnect, address);
            this.setState(ConnectState.Connected);
        };
        if (!connectOptions) return;
        this.connectState = ConnectState.Connecting;
        this.mc.connect(connectOptions);
    }

    get connected(): boolean {
        return this.mc.isConnected();
    }

    get clientId(): string {
        return this.mc.clientId;
    }

    set clientId(id: string) {
        this.mc.clientId = id;
    }

    get trace(): MqttSocket['trace'] {
        return this.mc.trace;
    }

    set trace(hook: MqttSocket['trace']) {
        this.mc.trace = hook;
    }

    set disconnectedPublishing(value: boolean) {
        this.mc.disconnectedPublishing = value;
    }

    set disconnectedBufferSize(value: number) {
        this.mc.disconnectedBufferSize = value;
    }

    connect(options: ConnectOptions): void {
        this.mc.connect(options);
        // Comes after the call, so that an exception from the socket leaves the state unchanged. A
        // repeated attempt isn't reported again.
        if (this.connectState !== ConnectState.Connecting) this.setState(ConnectState.Connecting);
    }

    reconnect(): void {
        this.mc.reconnect();
        if (this.connectState !== ConnectState.ReConnecting) this.setState(ConnectState.ReConnecting);
    }

    disconnect(): void {
        // Logs a failure instead of throwing it. The state changes when the socket reports the
        // lost connection, not here.
        try {
            this.mc.disconnect();
        } catch (error) {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('disconnect fail', error);
        }
    }

    setTag(topic: string, tag: string, value: number): void {
        const tags = this.tags.get(topic) ?? new Map<string, number>();
        this.tags.set(topic, tags.set(tag, value));
    }

    setCompressTap(bytes: number): void {
        this.compressTap = bytes;
    }

    publish(topic: string, bytes: Uint8Array, qos: 0 | 1 | 2 = 0, retained = false): void {
        const payload = new Uint8Array(bytes.length + 1);
        // The bytes 7 and 8 become 0, 7, 8, or 4, 7, 8 if the topic has a truthy `isRsync` tag.
        // Both headers leave the upper two bits 0, so `withoutHeader` strips one byte.
        payload[0] = this.tags.get(topic)?.get('isRsync') ? RSYNC_FLAG : 0;
        payload.set(bytes, 1);
        this.mc.publish(topic, payload, qos, retained);
    }

    subscribe(topic: string, options: SubscribeOptions = {}): void {
        // The default comes after the spread, so it also replaces a `qos` that is explicitly
        // undefined.
        this.mc.subscribe(topic, { ...options, qos: options.qos ?? 0 });
    }

    unsubscribe(topic: string, options: Outcome = {}): void {
        this.mc.unsubscribe(topic, options);
    }

    onConnectionLost(listener: (response: { reconnect: boolean }) => void): void {
        this.disconnectedListeners.push(listener);
    }

    /** Adds a listener. Calls it immediately if the connection is already open. */
    onConnected(listener: (reconnect: boolean, address: string) => void): void {
        this.connectedListeners.push(listener);
        if (this.connected) listener(false, this.mc.serverAddress);
    }

    onConnectChange(listener: (state: ConnectState) => void): void {
        this.connectChangeListeners.push(listener);
    }

    onSpeedChange(listener: (value: number) => void): void {
        this.speedChangeListeners.push(listener);
    }

    onMessage(listener: MessageListener): void {
        this.listeners.push(listener);
    }

    onMessageWithTopic(topic: string, listener: TopicListener): void {
        // Topics are compared as whole strings when a message arrives, so a wildcard doesn't match
        // here. The caller has to subscribe separately.
        const list = this.topicListeners.get(topic);
        if (list) list.push(listener);
        else this.topicListeners.set(topic, [listener]);
    }

    /** Removes a listener by replacing it by null, so that indices stay valid while the list is being iterated. */
    deleteListener(type: ListenerType | 'listeners', listener: Listener): boolean {
        // Covers the general lists, not those by topic. Of a listener added twice, the first entry
        // goes.
        const list = this[type] as (Listener | null)[];
        const at = list.indexOf(listener);
        if (at < 0) return false;
        list[at] = null;
        return true;
    }

    forAndAdjust<T>(list: (T | null)[], each: (item: T) => void): void {
        // The length is read again in each round, so a listener added meanwhile is still called.
        // If one throws, the rest are skipped and the null slots stay until a later run.
        for (let i = 0; i < list.length; i++) {
            const item = list[i];
            if (item !== null) each(item);
        }
        // Goes backwards, so that removing a slot doesn't shift those still to be checked.
        for (let i = list.length - 1; i >= 0; i--) if (list[i] === null) list.splice(i, 1);
    }

    private emit(list: (Listener | null)[], ...args: unknown[]): void {
        this.forAndAdjust(list, (listener) => listener(...(args as never[])));
    }

    private setState(state: ConnectState): void {
        // Stored first, so that listeners reading `connectState` find the new value.
        this.connectState = state;
        this.emit(this.connectChangeListeners, state);
    }

    private onMessageArrived({ payloadBytes, destinationName: topic }: Message): void {
        // The listeners share one view of the payload, so one that writes to it changes the data
        // for those after it.
        const body = withoutHeader(payloadBytes);
        this.forAndAdjust(this.listeners, (listener) => listener(topic, body));
        this.forAndAdjust(this.topicListeners.get(topic) ?? [], (listener) => listener(body));
    }
}

/**
 * Removes the header without decompressing the body. The upper two bits of the first byte are the compression mode. If
 * it isn't 0, the header has four more bytes.
 */
const withoutHeader = (payload: Uint8Array): Uint8Array => {
    // A first byte of 0x40 gives mode 1 and thus 5 bytes of header. An empty payload gives mode 0,
    // since undefined shifts to 0, and an empty body.
    const mode = (payload[0] >> 6) & 3;
    if (mode === UNKNOWN_COMPRESSION) throw new Error(`压缩方式不支持，mode：${mode}`);
    return payload.subarray(mode ? 5 : 1);
};
