import { randomBytes, randomUUID } from 'node:crypto';
import { LoginType } from 'zu_common/sso/sso_client';
import { RecordFolder } from '../records';
import { OneTimeCodes } from './one_time_codes';
import { type AskPlatform, platformKinds } from './platforms';
import { isPublicKey, isSignedBy, Tokens } from './tokens';

interface Account {
    uuid: string;
    salt: string;
    hash_count: number;
    pk: string;
}

type Query = Record<string, string>;
type Answer = { return_code: string } & Record<string, unknown>;

const EXCHANGE_PATH = '/oauth/';

const OK = '0';
const NOT_REGISTERED = 'NOT_REG';
const WRONG_CREDENTIAL = '-1003';
const BAD_REQUEST = '-1001';
const NAME_TAKEN = '-1002';
/** Phone codes come by text message, and this server sends none. */
const NOT_OFFERED = '-1004';

const CHALLENGE_LIFETIME_MS = 60000;
const MAX_HASH_ROUNDS = 100000;
const MAX_PROOF_LENGTH = 4096;
/** Anybody may take a free name of these kinds. All others belong to whom somebody else vouches for. */
const FREE_KINDS: string[] = [LoginType.VISITORS, LoginType.ACCOUNT];
const PLATFORM_KINDS = Object.values(platformKinds);

const PARAMETER_FORMATS: Record<string, RegExp> = {
    login_type: /^\d{1,2}$/,
    user: /^[\w-]{1,64}$/,
    salt: /^\w{1,64}$/,
    hash_count: /^\d{1,6}$/,
    sign: /^[0-9a-f]{16,160}$/,
    pk: /^[0-9a-f]{130}$/,
};

/** Accounts of players: a name, the public key that proves it, and no password at all. */
export class LoginService {
    readonly tokens: Tokens;
    private readonly accounts: RecordFolder<Account>;
    /** What the owner of an account has to sign next. */
    private readonly challenges: OneTimeCodes<string>;
    /** Accounts whose owners a platform has vouched for. */
    private readonly sessions: OneTimeCodes<string>;

    constructor(
        folder: string,
        private readonly now: () => number = Date.now,
        private readonly askPlatform?: AskPlatform,
    ) {
        this.challenges = new OneTimeCodes(CHALLENGE_LIFETIME_MS, now);
        this.sessions = new OneTimeCodes(CHALLENGE_LIFETIME_MS, now);
        this.accounts = new RecordFolder(folder);
        const secrets = new RecordFolder<{ secret: string }>(folder);
        this.tokens = new Tokens(secrets.readOrMake('tokens', () => ({ secret: Tokens.newSecret() })).secret);
    }

    /** The answer to a request, or nothing when the path is not one of this service. */
    answer(path: string, query: Query): Answer | undefined {
        if (path.startsWith(EXCHANGE_PATH)) return this.exchange(path.slice(EXCHANGE_PATH.length), query);
        const requests: Record<string, { required: string[]; run: (query: Query) => Answer }> = {
            '/api/sso/random': { required: ['login_type', 'user'], run: (q) => this.random(q) },
            '/api/sso/login': { required: ['login_type', 'user', 'sign'], run: (q) => this.login(q) },
            '/api/sso/register': {
                required: ['login_type', 'user', 'salt', 'hash_count', 'pk'],
                run: (q) => this.register(q),
            },
            '/api/sso/reset_pk': {
                required: ['login_type', 'user', 'salt', 'hash_count', 'pk'],
                run: (q) => this.resetKey(q),
            },
            '/api/sso/sendCode': { required: [], run: () => ({ return_code: NOT_OFFERED }) },
        };
        const request = Object.hasOwn(requests, path) ? requests[path] : undefined;
        if (!request) return undefined;
        const sound = request.required.every((name) => PARAMETER_FORMATS[name].test(query[name] ?? ''));
        return sound ? request.run(query) : { return_code: BAD_REQUEST };
    }

    /** Resolves when the disk has all accounts that were answered until now: only then the answer may be given. */
    saved(): Promise<void> {
        return this.accounts.saved();
    }

    private random({ login_type, user }: Query): Answer {
        const key = keyOf(login_type, user);
        // Anybody can ask in anybody's name: who is just signing keeps what they were given.
        const random = this.challenges.peek(key) ?? randomBytes(16).toString('hex');
        const account = this.accounts.read(key);
        if (!account) return { return_code: NOT_REGISTERED, random };
        this.challenges.keep(key, random);
        const { salt, hash_count } = account;
        return { return_code: OK, salt, hash_count, random };
    }

    private login({ login_type, user, sign }: Query): Answer {
        const key = keyOf(login_type, user);
        const account = this.accounts.read(key);
        const random = this.challenges.peek(key);
        if (!account || !random || !isSignedBy(account.pk, random, sign)) return { return_code: WRONG_CREDENTIAL };
        this.challenges.consume(key);
        return this.issueToken(account);
    }

    private register({ login_type, user, ...key }: Query): Answer {
        if (!FREE_KINDS.includes(login_type)) return { return_code: NOT_OFFERED };
        const account = this.newAccount(key);
        if (!account) return { return_code: BAD_REQUEST };
        if (!this.accounts.add(keyOf(login_type, user), account)) return { return_code: NAME_TAKEN };
        return this.issueToken(account);
    }

    /** Whoever has logged in at a platform gets a code that is good for one new key. */
    private exchange(platform: string, { clientId = '', code, identityToken }: Query): Answer | undefined {
        if (!Object.hasOwn(platformKinds, platform)) return undefined;
        if (!this.askPlatform) return { return_code: NOT_OFFERED };
        const proof = code ?? identityToken ?? '';
        if (!proof || proof.length > MAX_PROOF_LENGTH) return { return_code: BAD_REQUEST };
        const user = this.askPlatform(platform, clientId, proof);
        if (!user) return { return_code: WRONG_CREDENTIAL };
        return { return_code: OK, id: user, session: this.sessions.issue(keyOf(platformKinds[platform], user)) };
    }

    private resetKey({ login_type, user, code, ...key }: Query): Answer {
        if (!PLATFORM_KINDS.includes(login_type)) return { return_code: NOT_OFFERED };
        const name = keyOf(login_type, user);
        const account = this.newAccount(key);
        if (!account) return { return_code: BAD_REQUEST };
        if (this.sessions.consume(code) !== name) return { return_code: WRONG_CREDENTIAL };
        const renewed = { ...account, uuid: this.accounts.readOrMake(name, () => account).uuid };
        this.accounts.write(name, renewed);
        return this.issueToken(renewed);
    }

    private newAccount({ salt, hash_count, pk }: Query): Account | undefined {
        const rounds = Number(hash_count);
        const sound = rounds > 0 && rounds <= MAX_HASH_ROUNDS && isPublicKey(pk);
        return sound ? { uuid: randomUUID(), salt, hash_count: rounds, pk } : undefined;
    }

    private issueToken({ uuid, pk }: Account): Answer {
        return { return_code: OK, token: this.tokens.issue(uuid, pk, this.now()) };
    }
}

const keyOf = (kind: string, user: string): string => `${kind}-${user}`;
