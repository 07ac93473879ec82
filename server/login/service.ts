import { randomBytes, randomUUID } from 'node:crypto';
import { LoginType } from 'zu_common/sso/sso_client';
import { RecordFolder } from '../records';
import { OneTimeCodes } from './one_time_codes';
import { platformKinds, type VerifyProof } from './platforms';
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
/** Return code for requests that aren't offered for a kind of account. Phone codes, for example, need text messages. */
const NOT_OFFERED = '-1004';

const CHALLENGE_LIFETIME_MS = 60000;
const MAX_HASH_ROUNDS = 100000;
const MAX_PROOF_LENGTH = 4096;
/** Kinds of account that can be registered without a platform that confirms the user. */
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

/** Accounts of players: a name, and the public key that verifies its owner. Passwords never reach the server. */
export class LoginService {
    readonly tokens: Tokens;
    private readonly accounts: RecordFolder<Account>;
    /** Random text by account, which the owner signs to log in. */
    private readonly challenges: OneTimeCodes<string>;
    /** Accounts whose owners a platform has confirmed, by one-time code. */
    private readonly sessions: OneTimeCodes<string>;

    constructor(
        folder: string,
        private readonly now: () => number = Date.now,
        private readonly verifyProof?: VerifyProof,
    ) {
        this.challenges = new OneTimeCodes(CHALLENGE_LIFETIME_MS, now);
        this.sessions = new OneTimeCodes(CHALLENGE_LIFETIME_MS, now);
        this.accounts = new RecordFolder(folder);
        const secrets = new RecordFolder<{ secret: string }>(folder);
        this.tokens = new Tokens(secrets.readOrMake('tokens', () => ({ secret: Tokens.newSecret() })).secret);
    }

    /** Returns the response to a request, or undefined if the path isn't one of this service. */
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

    /** Resolves once new accounts and keys are on disk. Responses must wait for that. */
    saved(): Promise<void> {
        return this.accounts.saved();
    }

    private random({ login_type, user }: Query): Answer {
        const key = keyOf(login_type, user);
        // Keeps an unused challenge: anyone can request one for this account, and a new one would make the owner's
        // login fail.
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

    /** Exchanges a platform's proof of login for a code that allows one new key. */
    private exchange(platform: string, { clientId = '', code, identityToken }: Query): Answer | undefined {
        if (!Object.hasOwn(platformKinds, platform)) return undefined;
        if (!this.verifyProof) return { return_code: NOT_OFFERED };
        const proof = code ?? identityToken ?? '';
        if (!proof || proof.length > MAX_PROOF_LENGTH) return { return_code: BAD_REQUEST };
        const user = this.verifyProof(platform, clientId, proof);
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
