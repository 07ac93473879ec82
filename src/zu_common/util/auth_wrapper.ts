/*
 * Signs a player in by tourist account, password, phone code, certificate or another platform, and
 * reports failures as `LoginError`. The sign-in methods hand a flow to `run`, which admits one at
 * a time. A flow usually creates an `SsoClient`, proves the player's identity with it and ends in
 * `signIn`, which yields the record for the caller. The newest client stays in `current`, where
 * `renewTourist`, `sendCode` and `getAuthCert` find it. `init` has to be called first, since `run`
 * refuses to work without a host.
 */
import { OAuthClient } from 'zu_common/sso/oauth_client';
import { type AuthRecord, LoginType, randomString, SsoClient } from 'zu_common/sso/sso_client';
import { ZUSYS } from 'zu_sys/index';
import { retry } from 'zu_sys/net/retry';

/**
 * Grouped by cause: 101 to 104 are malformed input, found before any request; 1001 and 1002 depend
 * on whether a name is registered; 2001 to 2004 are missing settings; 3000 to 3006 are refusals by
 * the service; 4001 is a login that the player cancelled.
 */
export enum LoginErrorCode {
    Logining = -2,
    Unknown = -1,
    InvalidAcount = 101,
    InvalidPwd = 102,
    InvalidPhone = 103,
    InvalidPhoneCode = 104,
    AccountNotExist = 1001,
    AccountExist = 1002,
    HostNotSet = 2001,
    QqAppidNotSet = 2002,
    WxAppidNotSet = 2003,
    WbAppidNotSet = 2004,
    OtherCodeError = 3000,
    PwdError = 3001,
    PhoneCodeError = 3002,
    QqCodeError = 3003,
    WxCodeError = 3004,
    WbCodeError = 3005,
    SignError = 3006,
    CancelAuth = 4001,
}

/**
 * The `Record` type demands a text for each code, so a new code without one doesn't compile.
 */
export const LoginErrorMessage: Record<LoginErrorCode, string> = {
    [LoginErrorCode.Logining]: '正在登录',
    [LoginErrorCode.Unknown]: '未知错误',
    [LoginErrorCode.InvalidAcount]: '无效的账号',
    [LoginErrorCode.InvalidPwd]: '无效的密码',
    [LoginErrorCode.InvalidPhone]: '无效的手机号',
    [LoginErrorCode.InvalidPhoneCode]: '无效的验证码',
    [LoginErrorCode.AccountNotExist]: '账号不存在',
    [LoginErrorCode.AccountExist]: '账号已存在',
    [LoginErrorCode.HostNotSet]: '主机名未设置',
    [LoginErrorCode.QqAppidNotSet]: 'QQ登录未设置Appid',
    [LoginErrorCode.WxAppidNotSet]: '微信登录未设置Appid',
    [LoginErrorCode.WbAppidNotSet]: '微博登录未设置Appid',
    [LoginErrorCode.OtherCodeError]: '其他返回错误',
    [LoginErrorCode.PwdError]: '密码错误',
    [LoginErrorCode.PhoneCodeError]: '验证码错误',
    [LoginErrorCode.QqCodeError]: 'QQ授权码错误',
    [LoginErrorCode.WxCodeError]: '微信授权码错误',
    [LoginErrorCode.WbCodeError]: '微博授权码错误',
    [LoginErrorCode.SignError]: '签名错误',
    [LoginErrorCode.CancelAuth]: '取消授权',
};

/**
 * `ext` holds details for the caller: with `Logining` it is the flow that is still running.
 * `cause` holds the original failure without its query.
 */
export class LoginError extends Error {
    constructor(
        readonly code: LoginErrorCode,
        readonly ext?: unknown,
        cause?: unknown,
    ) {
        super(LoginErrorMessage[code], { cause });
    }
}

/** Error codes for a wrong credential, by type of account. */
const WRONG_CREDENTIAL: Record<string, LoginErrorCode> = {
    [LoginType.ACCOUNT]: LoginErrorCode.PwdError,
    [LoginType.VISITORS]: LoginErrorCode.PwdError,
    [LoginType.PHONE]: LoginErrorCode.PhoneCodeError,
    [LoginType.QQ]: LoginErrorCode.QqCodeError,
    [LoginType.WX]: LoginErrorCode.WxCodeError,
    [LoginType.WB]: LoginErrorCode.WbCodeError,
};

const WITHOUT_APP_ID: Record<string, LoginErrorCode> = {
    [LoginType.QQ]: LoginErrorCode.QqAppidNotSet,
    [LoginType.WX]: LoginErrorCode.WxAppidNotSet,
    [LoginType.WB]: LoginErrorCode.WbAppidNotSet,
};

/**
 * Used by `autoAuth`, where the certificate and not the caller decides which type of account it
 * is.
 */
const NO_KIND = '-1';
/**
 * Return code of `getRandom` for an unknown name. `registerNew` requires it, while `accountAuth`
 * treats it as an error.
 */
const NOT_REGISTERED = 'NOT_REG';
/**
 * Searched for as a part of the message, since the name of the platform may follow it.
 */
const CANCELLED = '取消授权登录';
/**
 * Applies to names and passwords alike.
 */
const ACCOUNT_RULE = /^[A-Za-z0-9]{6,16}$/;
/**
 * Eleven digits, of which the first two are 13 to 19.
 */
const PHONE_RULE = /^1[3-9]\d{9}$/;
const CODE_RULE = /^\d{6}$/;
/**
 * Must stay within `ACCOUNT_RULE`, because `registerNew` checks generated passwords too: with 17,
 * tourists would get `InvalidPwd`.
 */
const PASSWORD_LENGTH = 16;

/**
 * Read when a flow runs, so a later `init` affects the next client but not the existing one.
 */
const settings = { app: '', host: '', port: 0, tls: true, qq: '', wx: '', weibo: '' };
let current: SsoClient | undefined;
/**
 * The lock of `run`: null while no flow is running.
 */
let running: { kind: string } | null = null;

/** Runs `flow`. Fails if another flow is running. Turns every failure into a `LoginError`. */
const run = async <T>(kind: string, flow: () => Promise<T>): Promise<T> => {
    // Both checks stand before the `try`. Inside it, a refused call would reach `finally` and
    // release the lock of the flow that is still running.
    if (running) throw new LoginError(LoginErrorCode.Logining, running);
    if (!settings.host) throw new LoginError(LoginErrorCode.HostNotSet);
    running = { kind };
    try {
        // The `await` is needed: without it, `finally` would release the lock at once, and a
        // rejection would bypass the `catch`.
        return await flow();
    } catch (error) {
        throw error instanceof LoginError ? error : new LoginError(codeOf(error, kind), undefined, causeOf(error));
    } finally {
        running = null;
    }
};

/**
 * Native logins may reject with a plain string instead of an `Error`.
 */
const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/**
 * Removes the query from the address of a failed request. Queries contain codes and signatures, which must not be
 * logged.
 */
const causeOf = (error: unknown): Error => new Error(textOf(error).replace(/\?[^\s,]*/g, ''));

/**
 * Expects the service's JSON response as the error's message. For example,
 * `{"return_code":"-1003"}` during a phone sign-in gives `PhoneCodeError`, whereas "no connection"
 * isn't JSON and gives `Unknown`. Codes are compared as strings.
 */
const codeOf = (error: unknown, kind: string): LoginErrorCode => {
    const text = textOf(error);
    const code = returnCode(text);
    if (code === undefined) return text.includes(CANCELLED) ? LoginErrorCode.CancelAuth : LoginErrorCode.Unknown;
    if (code === '-1003') return WRONG_CREDENTIAL[kind] ?? LoginErrorCode.Unknown;
    return code === '-1007' ? LoginErrorCode.SignError : LoginErrorCode.OtherCodeError;
};

/** Returns undefined if the text is no response of the service, null if it is one without a code. */
const returnCode = (text: string): string | null | undefined => {
    try {
        // The text `null` is valid JSON without fields, hence the `?.`. It counts as a response
        // without a code.
        return JSON.parse(text)?.return_code ?? null;
    } catch {
        return undefined;
    }
};

/**
 * For sign-ins without user input: starts again if a request or a response is lost. `registerTourist` uses a new name
 * each time, since the service may have registered the last one.
 */
const runUntilAnswered = <T>(kind: string, flow: () => Promise<T>): Promise<T> =>
    run(kind, () => {
        // Set by a failed attempt and read by the condition given to `retry`. The lock is held
        // across all attempts, so no other flow can come between them.
        let isAnswered = false;
        const attempt = () =>
            flow().catch((error) => {
                // An error from a check or a refusal by the service is final. Only a failure
                // without an answer is worth another attempt.
                isAnswered = error instanceof LoginError || returnCode(textOf(error)) !== undefined;
                throw error;
            });
        return retry(attempt, () => !isAnswered);
    });

/**
 * The rules have no `g` flag, so `test` keeps no position between calls and they can be shared.
 */
const check = (text: string, rule: RegExp, code: LoginErrorCode): void => {
    if (!rule.test(text)) throw new LoginError(code);
};

const checkAccount = (user: string, password: string): void => {
    check(user, ACCOUNT_RULE, LoginErrorCode.InvalidAcount);
    check(password, ACCOUNT_RULE, LoginErrorCode.InvalidPwd);
};

/** Creates a client and stores it in the environment variable "sso". The gateway uses it to sign its connection. */
const createClient = (): SsoClient => {
    // A new client for each attempt keeps leftovers of a failed one out of the next.
    current = new SsoClient(settings.host, settings.port, settings.tls);
    ZUSYS.Env.set('sso', current);
    return current;
};

/**
 * `AutoLoginMgr` calls the same `getAuth` with its challenge, where this passes the name of the
 * app.
 */
const signIn = (client: SsoClient): Promise<AuthRecord> => client.getAuth(settings.app);

/**
 * Doesn't call `run` itself, since its callers already hold the lock and a nested call would fail
 * with `Logining`.
 */
const registerTourist = (): Promise<AuthRecord> =>
    registerNew(LoginType.VISITORS, touristName(), randomString(PASSWORD_LENGTH));

const registerNew = async (kind: string, user: string, password: string): Promise<AuthRecord> => {
    checkAccount(user, password);
    const client = createClient();
    // Comes before `register`, because the answer also tells whether the name is taken.
    const answer = await client.getRandom(kind, user);
    if (answer.return_code !== NOT_REGISTERED) throw new LoginError(LoginErrorCode.AccountExist);
    await client.register(kind, user, password);
    return signIn(client);
};

/** Returns a number of six to nine digits. */
const touristName = (): string => {
    const [word] = crypto.getRandomValues(new Uint32Array(1));
    // The remainder lies between 0 and 999899999, so the result lies between 100000 and 999999999.
    // For example, the word 1000000000 leaves 100000 and gives "200000".
    return String(100000 + (word % 999900000));
};

/**
 * Describes the nesting for the compiler only. If a level in between is missing, `valuesIn` throws
 * a `TypeError`, which `run` reports as `Unknown`.
 */
interface PlatformAnswer {
    nameValuePairs: PlatformAnswer;
    code?: string;
}

/** Unwraps a platform's response from `depth` nested records. */
const valuesIn = (answer: unknown, depth = 1): PlatformAnswer =>
    depth === 0 ? (answer as PlatformAnswer) : valuesIn((answer as PlatformAnswer).nameValuePairs, depth - 1);

/**
 * Common path of the three platforms: `logIn` gets a proof from the native login, `exchange`
 * presents it to the service on behalf of the client, and `signIn` fetches the record.
 */
const platformAuth = async (
    kind: string,
    appId: string,
    logIn: () => Promise<string>,
    exchange: typeof OAuthClient.qqLogin,
): Promise<AuthRecord> => {
    // Checked outside `run`, so a missing app ID is reported even while another flow is running.
    if (!appId) throw new LoginError(WITHOUT_APP_ID[kind]);
    return run(kind, async () => {
        // Precedes `createClient`, so that a cancelled login leaves the previous client in place.
        const proof = await logIn();
        const client = createClient();
        await exchange(client, appId, proof);
        return signIn(client);
    });
};

/**
 * The methods use module variables and not `this`, so they can be passed on as plain functions.
 */
export const AuthWrapper = {
    // Replaces all settings: an argument left out falls back to its default instead of keeping its
    // earlier value.
    init(app: string, host: string, port: number, tls = true, qq = '', wx = '', weibo = ''): void {
        Object.assign(settings, { app, host, port, tls, qq, wx, weibo });
    },

    // A certificate with a valid token needs no request; an expired token is renewed.
    autoAuth(certificate: string): Promise<AuthRecord> {
        return runUntilAnswered(NO_KIND, () => {
            const client = createClient();
            const { url } = client;
            client.import(certificate);
            // The address in the certificate may be outdated.
            client.url = url;
            return signIn(client);
        });
    },

    accountAuth(user: string, password: string): Promise<AuthRecord> {
        return run(LoginType.ACCOUNT, async () => {
            checkAccount(user, password);
            const client = createClient();
            // Asked first to tell an unknown name from a wrong password, which `login` reports.
            const answer = await client.getRandom(LoginType.ACCOUNT, user);
            if (answer.return_code === NOT_REGISTERED) throw new LoginError(LoginErrorCode.AccountNotExist);
            await client.login(LoginType.ACCOUNT, user, password);
            return signIn(client);
        });
    },

    registerAuth(user: string, password: string): Promise<AuthRecord> {
        return run(LoginType.ACCOUNT, () => registerNew(LoginType.ACCOUNT, user, password));
    },

    phoneAuth(phone: string, code: string): Promise<AuthRecord> {
        return run(LoginType.PHONE, async () => {
            // Malformed input fails before `createClient`, so `current` stays as it was.
            check(phone, PHONE_RULE, LoginErrorCode.InvalidPhone);
            check(code, CODE_RULE, LoginErrorCode.InvalidPhoneCode);
            const client = createClient();
            await client.phoneLogin(phone, code);
            return signIn(client);
        });
    },

    /** Creates a tourist account. Its password isn't kept, since the certificate is enough to sign in again. */
    touristAuth(): Promise<AuthRecord> {
        return runUntilAnswered(LoginType.VISITORS, registerTourist);
    },

    /**
     * Renews the token of the current tourist account, or creates a new account if the login service doesn't know the
     * current one.
     */
    renewTourist(): Promise<AuthRecord> {
        return runUntilAnswered(LoginType.VISITORS, async () => {
            // Requires an earlier tourist sign-in, since the name is looked up among the tourists.
            const client = current!;
            const answer = await client.getRandom(LoginType.VISITORS, client.user!);
            if (answer.return_code === NOT_REGISTERED) return registerTourist();
            // Without this step, `signIn` could return the old token again if it hasn't expired,
            // although the game server has refused it.
            await client.updateAuth();
            return signIn(client);
        });
    },

    qqAuth(): Promise<AuthRecord> {
        // The service gets the whole innermost record as JSON, while WeChat's proof is just the
        // code.
        const logIn = async () => JSON.stringify(valuesIn(await ZUSYS.Native.Login.qq(), 3));
        return platformAuth(LoginType.QQ, settings.qq, logIn, OAuthClient.qqLogin);
    },

    wxAuth(): Promise<AuthRecord> {
        const logIn = async () => valuesIn(await ZUSYS.Native.Login.wx()).code ?? '';
        return platformAuth(LoginType.WX, settings.wx, logIn, OAuthClient.wxLogin);
    },

    wbAuth(): Promise<AuthRecord> {
        const logIn = async () => JSON.stringify(valuesIn(await ZUSYS.Native.Login.weibo()));
        return platformAuth(LoginType.WB, settings.weibo, logIn, OAuthClient.wbLogin);
    },

    // Being `async`, it reports a malformed number as a rejection and not as an exception. Without
    // a current client it uses a temporary one, which isn't stored.
    async sendCode(phone: string): Promise<string> {
        check(phone, PHONE_RULE, LoginErrorCode.InvalidPhone);
        return run(LoginType.PHONE, () =>
            (current ?? new SsoClient(settings.host, settings.port, settings.tls)).sendCode(phone),
        );
    },

    // Exports the newest client, so call it after a sign-in has succeeded. Before the first one it
    // returns undefined.
    getAuthCert(): string | undefined {
        return current?.export();
    },
};
