import { randomBytes, randomUUID } from 'node:crypto';
import { RecordFolder } from '../records';
import { isPublicKey, isSignedBy, Tokens } from './tokens';

interface Account {
    uuid: string;
    salt: string;
    hash_count: number;
    pk: string;
}

type Query = Record<string, string>;
type Answer = { return_code: string } & Record<string, unknown>;

const OK = '0';
const NOT_REGISTERED = 'NOT_REG';
const WRONG_CREDENTIAL = '-1003';
const BAD_REQUEST = '-1001';
const TAKEN = '-1002';
/** Codes come by text message, and this server sends none. */
const NOT_OFFERED = '-1004';

const CHALLENGE_LIVES = 60000;
const MOST_CHALLENGES = 10000;
const MOST_ROUNDS = 100000;

const NAMES: Record<string, RegExp> = {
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
    private readonly challenges = new Map<string, { random: string; until: number }>();

    constructor(
        folder: string,
        private readonly now: () => number = Date.now,
    ) {
        this.accounts = new RecordFolder(folder);
        const secrets = new RecordFolder<{ secret: string }>(folder);
        this.tokens = new Tokens(secrets.readOrMake('tokens', () => ({ secret: Tokens.newSecret() })).secret);
    }

    /** The answer to a request, or nothing when the path is not one of this service. */
    answer(path: string, query: Query): Answer | undefined {
        const requests: Record<string, { needs: string[]; run: (query: Query) => Answer }> = {
            '/api/sso/random': { needs: ['login_type', 'user'], run: (q) => this.random(q) },
            '/api/sso/login': { needs: ['login_type', 'user', 'sign'], run: (q) => this.login(q) },
            '/api/sso/register': {
                needs: ['login_type', 'user', 'salt', 'hash_count', 'pk'],
                run: (q) => this.register(q),
            },
            '/api/sso/reset_pk': { needs: [], run: () => ({ return_code: NOT_OFFERED }) },
            '/api/sso/sendCode': { needs: [], run: () => ({ return_code: NOT_OFFERED }) },
        };
        const request = Object.hasOwn(requests, path) ? requests[path] : undefined;
        if (!request) return undefined;
        const sound = request.needs.every((name) => NAMES[name].test(query[name] ?? ''));
        return sound ? request.run(query) : { return_code: BAD_REQUEST };
    }

    private random({ login_type, user }: Query): Answer {
        const random = randomBytes(16).toString('hex');
        const account = this.accounts.read(keyOf(login_type, user));
        if (!account) return { return_code: NOT_REGISTERED, random };
        this.forgetOldChallenges();
        this.challenges.set(keyOf(login_type, user), { random, until: this.now() + CHALLENGE_LIVES });
        const { salt, hash_count } = account;
        return { return_code: OK, salt, hash_count, random };
    }

    private login({ login_type, user, sign }: Query): Answer {
        const key = keyOf(login_type, user);
        const account = this.accounts.read(key);
        const challenge = this.challenges.get(key);
        this.challenges.delete(key);
        if (!account || !challenge || challenge.until < this.now()) return { return_code: WRONG_CREDENTIAL };
        if (!isSignedBy(account.pk, challenge.random, sign)) return { return_code: WRONG_CREDENTIAL };
        return { return_code: OK, token: this.tokens.issue(account.uuid, account.pk, this.now()) };
    }

    private register({ login_type, user, salt, hash_count, pk }: Query): Answer {
        const rounds = Number(hash_count);
        if (!rounds || rounds > MOST_ROUNDS || !isPublicKey(pk)) return { return_code: BAD_REQUEST };
        const account: Account = { uuid: randomUUID(), salt, hash_count: rounds, pk };
        if (!this.accounts.add(keyOf(login_type, user), account)) return { return_code: TAKEN };
        return { return_code: OK, token: this.tokens.issue(account.uuid, pk, this.now()) };
    }

    private forgetOldChallenges(): void {
        if (this.challenges.size < MOST_CHALLENGES) return;
        for (const [key, { until }] of this.challenges) if (until < this.now()) this.challenges.delete(key);
        if (this.challenges.size >= MOST_CHALLENGES) this.challenges.clear();
    }
}

const keyOf = (kind: string, user: string): string => `${kind}-${user}`;
