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
    /** Where it is noted which sign-ins have been used. */
    folder: string;
    /** Players at once; the others wait in line. */
    capacity?: number;
    now?: () => number;
}

const MAX_PACKET_BYTES = 64 * 1024;
/** Per minute and connection. A game sends about ten packets at the start, and then one for each step of the guide. */
const MAX_PACKETS = 500;
const MAX_CLIENT_ID_LENGTH = 128;
/** Of one player: open windows, and lines that broke without a word. */
const MAX_CONNECTIONS = 8;
/** Who has proven nothing only hears so, and goes. */
const MAX_ANONYMOUS_CONNECTIONS = 256;
/** Requests are answered and go nowhere else: nobody can follow a topic below this one. */
const DISCARD_TOPIC = '$calls';
const EMPTY_PAYLOAD = Buffer.alloc(0);
const CALL_HEADER_BYTES = 6;
/** Tells a client to come again later. */
const SERVER_UNAVAILABLE = 3;
/** A message to somebody who has left is nobody's loss: they ask again when they are back. */
const ignore = (): void => {};

const topicOf = (table: string, { rid }: Role): string => `logfile.${table}.${encodeKey(rid)}`;

/** `id` names the call that is answered. */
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

/** A disk that is full, or a machine out of open files, costs the player this line and not all of them the server. */
const guard = <T>(work: () => T, done: (error: AuthenticateError | null, result?: T) => void): void => {
    let result: T;
    try {
        result = work();
    } catch (error) {
        logError('a player was turned away', error);
        return void done(Object.assign(error as Error, { returnCode: SERVER_UNAVAILABLE }));
    }
    done(null, result);
};

/** The game server's side of the line: MQTT over WebSockets, remote calls by topic, tables pushed to their owner. */
export class Gateway {
    private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_PACKET_BYTES });
    private readonly accounts = new WeakMap<Client, string>();
    private readonly connections = new Connections<Client>(MAX_CONNECTIONS, MAX_ANONYMOUS_CONNECTIONS);
    /** What a client may follow, while one of its packets is read: a packet can name thousands of topics. */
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
        // All answers and news pass here, and what nobody reads would be kept.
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
        // Nobody waits for those who take their time to read.
        const broker = await Aedes.createBroker({ maxClientsIdLength: MAX_CLIENT_ID_LENGTH, concurrency: 0 });
        return new Gateway(broker, options);
    }

    /** Takes over a connection that the HTTP server was asked to upgrade. */
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
        this.sockets.handleUpgrade(request, socket, head, (webSocket) => {
            const stream = createWebSocketStream(webSocket, {
                // The broker writes a packet in several parts.
                writev: (parts, done) => webSocket.send(Buffer.concat(parts.map(({ chunk }) => chunk)), done),
            });
            const meter = new PacketMeter(MAX_PACKET_BYTES, MAX_PACKETS);
            webSocket.on('message', (bytes: Buffer) => {
                if (meter.admits(bytes)) return;
                stream.destroy();
                // Discards the message: the broker can also read from a destroyed stream.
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

    /** Who proves nothing is connected all the same, and learns from the first call that no other is open to them. */
    private admit(client: Client, account?: string): void {
        if (account) this.accounts.set(client, account);
        // Who takes the name of another connection ends it: only its own player may.
        client.id = account ? `${account} ${client.id}` : randomUUID();
        // Nothing is kept for a line that is over, whatever its client asks for.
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
            // Bytes that are no call: whoever speaks like that is no game.
            client.close();
        }
    }

    /** What a call brings along is read only when its sender may make it. */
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
            // What has been answered holds, also after a power cut.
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

    /** Tells a player that a row of theirs has changed. */
    push(uuid: string, row: object): void {
        this.broker.publish(messageOf(topicOf(tableOf(row), this.options.roles.of(uuid)), row), ignore);
    }

    /** Players follow the rows of their own role, and nothing else. */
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
