import { secp256k1 } from '@noble/curves/secp256k1.js';
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { ZUSYS } from 'zu_sys/index';

/** Account types of the login service. */
export const LoginType = {
    VISITORS: '1',
    ACCOUNT: '2',
    PHONE: '3',
    WX: '4',
    QQ: '5',
    WB: '6',
    APPLE: '7',
    STEAM: '8',
    QUICKSDK: '9',
    QARNEL: '10',
    MENG_YOU: '11',
    XIAN_DOU: '12',
    AI_WAN: '13',
} as const;
export type LoginType = (typeof LoginType)[keyof typeof LoginType];

export interface RandomAnswer {
    return_code: string;
    salt?: string;
    hash_count?: number;
    random: string;
}

interface TokenAnswer {
    return_code: string;
    token: { uuid: string; overtime: number; sign: string };
}

/** Identifies a player to the game server. */
export interface AuthRecord {
    token: { uuid?: string; overtime?: number; pk?: string; sign?: string };
    timestamp: number;
    app: string;
    sign: string;
}

const TIMEOUT_MS = 10000;
const NEW_SALT_LENGTH = 8;
const NEW_HASH_COUNT = 1000;
const NEVER_SIGNED = ['pfx', 'partner_key', 'sign', 'key'];
const SALT_CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Fields of an exported certificate, in their order. */
const CERT_FIELDS = [
    'url',
    'user',
    'privateKey',
    'publicKey',
    'uuid',
    'login_type',
    'overtime',
    'serSign',
    'random',
    'salt',
    'hash_count',
] as const;

/** An account at the login service, with its keys and token. Signs the records that identify the player. */
export class SsoClient {
    url: string;
    user?: string;
    privateKey?: string;
    publicKey?: string;
    uuid?: string;
    login_type?: string;
    overtime?: number;
    serSign?: string;
    random?: string;
    salt?: string;
    hash_count?: number;

    constructor(host: string, port: number, tls: boolean) {
        this.url = `${tls ? 'https' : 'http'}://${host}:${port}`;
    }

    /** Returns the account's certificate. It contains the private key, so it must only be stored on this device. */
    export(): string {
        return JSON.stringify(Object.fromEntries(CERT_FIELDS.map((name) => [name, this[name]])));
    }

    import(certificate: string): void {
        const fields = JSON.parse(certificate);
        for (const name of CERT_FIELDS) (this as Record<string, unknown>)[name] = fields[name];
    }

    async getRandom(kind: string, user: string): Promise<RandomAnswer> {
        this.login_type = kind;
        this.user = user;
        const text = await this.request('/api/sso/random', { login_type: kind, user });
        const answer: RandomAnswer = JSON.parse(text);
        if (answer.return_code === '0') {
            this.salt = answer.salt;
            this.hash_count = answer.hash_count;
        } else if (answer.return_code === 'NOT_REG') {
            this.salt = this.randomString(NEW_SALT_LENGTH);
            this.hash_count = NEW_HASH_COUNT;
        } else {
            throw new Error(text);
        }
        this.random = answer.random;
        return answer;
    }

    sendCode(phone: string): Promise<string> {
        return this.request('/api/sso/sendCode', { phone });
    }

    async phoneLogin(phone: string, code: string): Promise<true> {
        await this.getRandom(LoginType.PHONE, phone);
        return this.resetPk(LoginType.PHONE, phone, code);
    }

    login(kind: string, user: string, password: string): Promise<true> {
        this.deriveKeysOnce(password);
        return this.takeToken('/api/sso/login', { login_type: kind, user, sign: this.sign(this.random!) });
    }

    register(kind: string, user: string, password: string): Promise<true> {
        this.deriveKeysOnce(password);
        const { salt, hash_count, publicKey: pk } = this;
        return this.takeToken('/api/sso/register', { login_type: kind, user, salt, hash_count, pk });
    }

    /**
     * Replaces the account's key by that of this client, which is created at random if there is none. The code proves
     * that the account belongs to the caller.
     */
    resetPk(kind: string, user: string, code: string): Promise<true> {
        this.login_type = kind;
        this.user = user;
        this.deriveKeysOnce(this.randomString(NEW_SALT_LENGTH));
        const { salt, hash_count, publicKey: pk } = this;
        return this.takeToken('/api/sso/reset_pk', { login_type: kind, user, code, pk, salt, hash_count });
    }

    async updateAuth(): Promise<true> {
        if (!this.publicKey && !this.privateKey) throw new Error('account not exist');
        const { random } = await this.getRandom(this.login_type!, this.user!);
        const { login_type, user } = this;
        return this.takeToken('/api/sso/login', { login_type, user, sign: this.sign(random) });
    }

    async getAuth(app: string, time = Date.now()): Promise<AuthRecord> {
        if (this.overtime && this.overtime < time) await this.updateAuth();
        const { uuid, overtime, publicKey: pk, serSign: sign } = this;
        return {
            token: { uuid, overtime, pk, sign },
            timestamp: time,
            app,
            sign: this.sign({ timestamp: time, app }),
        };
    }

    createSecret(salt: string, count: number, password: string): void {
        const secret = pbkdf2(sha256, utf8ToBytes(password), utf8ToBytes(salt), { c: count, dkLen: 32 });
        const key = BigInt(`0x${bytesToHex(secret)}`) % secp256k1.Point.Fn.ORDER;
        this.privateKey = key.toString(16);
        this.publicKey = bytesToHex(secp256k1.getPublicKey(keyBytes(this.privateKey), false));
    }

    sign(data: string | Record<string, unknown>): string {
        const text = typeof data === 'string' ? data : this.jsonUriSort(data);
        const digest = sha256(utf8ToBytes(text));
        return bytesToHex(secp256k1.sign(digest, keyBytes(this.privateKey!), { prehash: false, format: 'der' }));
    }

    jsonUriSort(data: Record<string, unknown>): string {
        return jsonUriSort(data);
    }

    randomString(length: number): string {
        return randomString(length);
    }

    private deriveKeysOnce(password: string): void {
        if (!this.publicKey) this.createSecret(this.salt!, this.hash_count!, password);
    }

    private request(path: string, parameters: Record<string, unknown>): Promise<string> {
        return ZUSYS.HTTP.get(this.url + path, null, parameters, 'text', TIMEOUT_MS) as Promise<string>;
    }

    private async takeToken(path: string, parameters: Record<string, unknown>): Promise<true> {
        const text = await this.request(path, parameters);
        const answer: TokenAnswer = JSON.parse(text);
        if (answer.return_code !== '0') throw new Error(text);
        const { uuid, overtime, sign } = answer.token;
        this.uuid = uuid;
        this.overtime = overtime;
        this.serSign = sign;
        return true;
    }
}

/**
 * Returns the text that is signed for a record: its fields sorted by name, as in "app=x&timestamp=5". Leaves out
 * empty fields and those in `NEVER_SIGNED`. Values are not escaped.
 */
export const jsonUriSort = (data: Record<string, unknown>): string =>
    Object.keys(data)
        .filter((name) => data[name] !== undefined && data[name] !== null && data[name] !== '')
        .filter((name) => !NEVER_SIGNED.includes(name))
        .sort()
        .map((name) => `${name}=${data[name]}`)
        .join('&');

export const randomString = (length: number): string =>
    Array.from(randomBytes(length), (byte) => SALT_CHARACTERS[byte % SALT_CHARACTERS.length]).join('');

const keyBytes = (hex: string): Uint8Array => hexToBytes(hex.padStart(64, '0'));
