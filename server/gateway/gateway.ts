import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { Aedes, type AuthenticateError, type Client, type PublishPacket } from 'aedes';
import { createWebSocketStream, WebSocketServer } from 'ws';
import { encodeKey, tableOf } from 'zu_common/gateway/util';
import { AuthReturn } from 'zu_pt/base_rpc/rpc_base.struct';
import { getAuthState, getRandom, getTimestamp } from 'zu_pt/base_rpc/rpc_base.topic';
import { OK_S, Error as RpcError } from 'zu_utils/net/rpc_r.struct';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { gameCalls, type Player, roleTables } from '../game/calls';
import type { Role, Roles } from '../game/roles';
import type { Tokens } from '../login/tokens';
import { logError } from '../minute';
import { UsedNames } from '../records';
import { Connections } from './connections';
import { Credentials } from './credentials';
import { PacketMeter } from './packet_meter';
import { Queue } from './queue';

interface GatewayOptions {
    tokens: Tokens;
    roles: Roles;
    /** Folder for replay protection: each signed sign-in is accepted once. */
    folder: string;
    /** Maximum number of signed-in connections that may play at the same time; the rest are queued. */
    capacity?: number;
    now?: () => number;
}

const MAX_PACKET_BYTES = 64 * 1024;
/** Maximum number of packets per minute and connection. A game sends far fewer. */
const MAX_PACKETS = 500;
const MAX_CLIENT_ID_LENGTH = 128;
/** Maximum number of connections per account: open windows, plus dead ones that haven't timed out yet. */
const MAX_CONNECTIONS = 8;
/**
 * Maximum number of connections without a valid sign-in. They can only call getRandom, getTimestamp and getAuthState.
 */
const MAX_ANONYMOUS_CONNECTIONS = 256;
/** Replaces the topic of every received message. No client may subscribe to it, so the broker forwards nothing. */
const DISCARD_TOPIC = '$calls';
const EMPTY_PAYLOAD = Buffer.alloc(0);
const CALL_HEADER_BYTES = 6;
/** Return code of MQTT's CONNACK: the client retries later. */
const SERVER_UNAVAILABLE = 3;
/** Ignores delivery errors: the receiver has disconnected, and resubscribes when it reconnects. */
const ignore = (): void => {};

const topicOf = (table: string, { rid }: Role): string => `logfile.${table}.${encodeKey(rid)}`;

/** With `id`, the message is the reply to that call. */
const messageOf = (topic: string, value: unknown, id?: number): PublishPacket => {
    const buffer = new BonBuffer();
    buffer.writeU8(0);
    if (id !== undefined) {
        buffer.writeU32(id);
        buffer.writeU8(0);
    }
    buffer.write(value);
    return { cmd: 'publish', topic, payload: Buffer.from(buffer.getBuffer()), qos: 0, retain: false, dup: false };
};

/**
 * Turns an exception (disk full, too many open files) into one refused or closed connection instead of a server crash.
 */
const guard = <T>(work: () => T, done: (error: AuthenticateError | null, result?: T) => void): void => {
    let result: T;
    try {
        result = work();
    } catch (error) {
        logError('A client could not sign in or subscribe', error);
        return void done(Object.assign(error as Error, { returnCode: SERVER_UNAVAILABLE }));
    }
    done(null, result);
};

/**
 * Game gateway: MQTT over WebSocket. A client makes a remote call by publishing to the topic of that name; changed rows
 * are pushed to their owner.
 */
export class Gateway {
    private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_PACKET_BYTES });
    private readonly accounts = new WeakMap<Client, string>();
    private readonly connections = new Connections<Client>(MAX_CONNECTIONS, MAX_ANONYMOUS_CONNECTIONS);
    /** Allowed topics by client, cached while one SUBSCRIBE packet is checked: it can list thousands of topics. */
    private readonly allowedTopics = new Map<Client, string[]>();
    private readonly queue: Queue<Client>;
    private readonly calls: ReturnType<typeof gameCalls>;

    private constructor(
        private readonly broker: Aedes,
        private readonly options: GatewayOptions,
    ) {
        const { tokens, roles } = options;
        const credentials = new Credentials(tokens, roles, new UsedNames(options.folder), options.now);
        this.queue = new Queue(
            options.capacity ?? 1000,
            (client, place) => this.send(client, '$line', { code: place }),
            (client) => client.req?.socket.remoteAddress,
            (client) => client.close(),
        );
        this.calls = gameCalls(roles, (auth) => credentials.read(auth));

        broker.authenticate = (client, _user, password, done) => {
            const admit = () => this.admit(client, credentials.accountOf(password?.toString() ?? ''));
            guard(admit, (error) => done(error, !error));
        };
        broker.authorizePublish = (client, packet, done) => {
            if (client) this.receive(client, packet);
            packet.topic = DISCARD_TOPIC;
            packet.payload = EMPTY_PAYLOAD;
            packet.retain = false;
            done(null);
        };
        broker.authorizeSubscribe = (client, subscription, done) => {
            guard(() => (this.maySubscribe(client, subscription.topic) ? subscription : null), done);
        };
        // Called for every outgoing message. Closes clients that don't read, since their unread messages would fill the
        // memory.
        broker.authorizeForward = (client, packet) => {
            if ((client.conn as Duplex).writableLength <= MAX_PACKET_BYTES) return packet;
            client.close();
            return null;
        };
        broker.on('client', (client) => {
            this.connections.open(this.accounts.get(client), client)?.close();
        });
        broker.on('clientDisconnect', (client) => {
            this.connections.close(this.accounts.get(client), client);
            this.queue.leave(client);
        });
        broker.on('clientError', (client) => client.close());
    }

    static async open(options: GatewayOptions): Promise<Gateway> {
        // `concurrency: 0` removes the limit on simultaneous deliveries, so a slow client can't hold up the others.
        const broker = await Aedes.createBroker({ maxClientsIdLength: MAX_CLIENT_ID_LENGTH, concurrency: 0 });
        return new Gateway(broker, options);
    }

    /** Takes over a connection that the HTTP server was asked to upgrade. */
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
        this.sockets.handleUpgrade(request, socket, head, (webSocket) => {
            const stream = createWebSocketStream(webSocket, {
                // The broker writes a packet in parts, which are joined into one WebSocket message.
                writev: (parts, done) => webSocket.send(Buffer.concat(parts.map(({ chunk }) => chunk)), done),
            });
            // The broker reads once for all that has arrived, but since Node.js 26, `read` returns one part at a time.
            const readPart = stream.read.bind(stream);
            stream.read = (size) => {
                // The stream itself reads 0 bytes to request more data. What it already holds is for the broker.
                if (size === 0) return readPart(0);
                const parts: Buffer[] = [];
                for (let part = readPart(); part; part = readPart()) parts.push(part);
                return parts.length ? Buffer.concat(parts) : null;
            };
            const meter = new PacketMeter(MAX_PACKET_BYTES, MAX_PACKETS);
            webSocket.on('message', (bytes: Buffer) => {
                if (meter.admits(bytes)) return;
                stream.destroy();
                // Discards the message: the broker would read it even from a destroyed stream.
                stream.read();
            });
            stream.on('error', () => stream.destroy());
            this.broker.handle(stream, request);
        });
    }

    close(): Promise<void> {
        for (const socket of this.sockets.clients) socket.terminate();
        return new Promise((resolve) => {
            this.broker.close(() => resolve());
        });
    }

    /**
     * Accepts clients without a valid sign-in too: they must be connected to fetch a random challenge and their sign-in
     * state. Game calls return null for them.
     */
    private admit(client: Client, account?: string): void {
        if (account) this.accounts.set(client, account);
        // The broker closes an existing connection with the same client id. The id contains the account, so a client
        // can only replace its own.
        client.id = account ? `${account} ${client.id}` : randomUUID();
        // Forces a clean session: subscriptions must not survive a disconnect.
        client.clean = true;
    }

    private async receive(client: Client, packet: PublishPacket): Promise<void> {
        const payload = packet.payload as Buffer;
        if (!Buffer.isBuffer(payload) || payload.length <= CALL_HEADER_BYTES) return;
        try {
            const buffer = new BonBuffer(new Uint8Array(payload), 1);
            const id = buffer.readU32();
            buffer.readU8();
            const answer = await this.call(client, packet.topic, buffer);
            if (answer !== undefined) this.send(client, '$r', answer, id);
        } catch {
            // The call is malformed (not from a game client), or the player's role can't be read.
            client.close();
        }
    }

    /** Decodes the argument only after the caller has been authorised. */
    private call(client: Client, name: string, buffer: BonBuffer): unknown {
        if (name === getAuthState) return this.authState(client);
        if (name === getTimestamp) return this.now();
        if (name === getRandom) return new OK_S({ value: randomUUID() });
        const uuid = this.accounts.get(client);
        if (!uuid || !this.queue.enter(client)) return null;
        if (!Object.hasOwn(this.calls, name)) return undefined;
        return this.play(name, { uuid, push: (row) => this.push(uuid, row) }, buffer.read());
    }

    private async play(name: string, player: Player, arg: unknown): Promise<unknown> {
        try {
            const answer = this.calls[name](player, arg);
            // Replies only once the data is on disk: a confirmed change must survive a power cut.
            await this.options.roles.saved();
            return answer;
        } catch (error) {
            logError(`${name} failed`, error);
            return undefined;
        }
    }

    private authState(client: Client): object {
        const uuid = this.accounts.get(client);
        if (uuid && !this.queue.enter(client)) return new RpcError({ code: 0, info: 'In line' });
        return new AuthReturn({
            uuid: uuid ?? '',
            auth_state: uuid !== undefined,
            new_user: uuid !== undefined && !this.options.roles.find(uuid),
            timestamp: this.now(),
        });
    }

    private now(): number {
        return (this.options.now ?? Date.now)();
    }

    private send(client: Client, topic: string, value: unknown, id?: number): void {
        client.publish(messageOf(topic, value, id), ignore);
    }

    /** Sends a changed row to the player who owns it. */
    push(uuid: string, row: object): void {
        this.broker.publish(messageOf(topicOf(tableOf(row), this.options.roles.of(uuid)), row), ignore);
    }

    /** Players may only subscribe to the rows of their own role. */
    private maySubscribe(client: Client, topic: string): boolean {
        const uuid = this.accounts.get(client);
        if (!uuid) return false;
        if (!this.allowedTopics.has(client)) {
            this.allowedTopics.set(client, this.allowedTopicsOf(uuid));
            setImmediate(() => this.allowedTopics.delete(client));
        }
        return this.allowedTopics.get(client)!.includes(topic);
    }

    private allowedTopicsOf(uuid: string): string[] {
        const role = this.options.roles.find(uuid);
        return role ? roleTables.map((table) => topicOf(table, role)) : [];
    }
}
