/*
 * Runs the sign-in flows of `AuthWrapper` against a `LoginService` in the same process, so no
 * network is needed. The mocked HTTP `get` records the path, passes it with its query to the
 * current service, and can lose one request before the service sees it or one response afterwards.
 * The tests then compare paths, tokens and error codes. `beforeEach` replaces the service and the
 * settings, while `AuthWrapper` keeps its last client from test to test in a module variable. The
 * last test covers the local store instead.
 */
import 'fake-indexeddb/auto';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { inspect } from 'node:util';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { get, initLocalStore, write } from 'zu_common/store/local_store';
import { ZUSYS } from 'zu_sys/index';
import { StandInPlatforms } from '../../../server/login/platforms.fixture';
import { LoginService } from '../../../server/login/service';
import { AuthWrapper, LoginErrorCode } from './auth_wrapper';

/**
 * The mock reads this variable at each request, so a test that assigns another service affects the
 * next request at once.
 */
let service: LoginService;
const requestedPaths: string[] = [];
/** The path whose request or response is lost once. */
const lost = { request: '', response: '' };
/**
 * Clears the entry before it throws, so the path fails once and the next attempt gets through.
 */
const lose = (what: keyof typeof lost, path: string) => {
    if (lost[what] !== path) return;
    lost[what] = '';
    throw new Error('no connection');
};

// Vitest moves this call above the imports. That works because the variables below are used only
// inside `get`, which runs after they have been initialised.
vi.mock('zu_sys/net/http', () => ({
    get: async (url: string, _headers: null, query: Record<string, string | number>) => {
        const path = new URL(url).pathname;
        requestedPaths.push(path);
        lose('request', path);
        const text = Object.entries(query).map(([key, value]) => [key, String(value)]);
        const answer = JSON.stringify(service.answer(path, Object.fromEntries(text)));
        // Thrown after the service has done its work: an account may exist by now although the
        // client hears nothing of it.
        lose('response', path);
        return answer;
    },
}));

/**
 * Shared by the services of all tests, whereas each service gets an empty directory of its own and
 * so knows no earlier accounts.
 */
const platforms = new StandInPlatforms();
const newService = () => new LoginService(mkdtempSync(join(tmpdir(), 'auth-')), undefined, platforms.ask);

beforeEach(() => {
    service = newService();
    AuthWrapper.init('school', 'localhost', 8080, false, 'qq-app', 'wx-app', 'wb-app');
    requestedPaths.length = 0;
});

/**
 * Has to be awaited, otherwise the test could end before the rejection is checked.
 */
const failsWith = (attempt: Promise<unknown>, code: LoginErrorCode) =>
    expect(attempt).rejects.toMatchObject({ code, message: expect.any(String) });

describe('signing in', () => {
    it('creates a tourist account once, and signs in again with its certificate without a request', async () => {
        const first = await AuthWrapper.touristAuth();
        expect(requestedPaths).toEqual(['/api/sso/random', '/api/sso/register']);
        const certificate = AuthWrapper.getAuthCert()!;
        const again = await AuthWrapper.autoAuth(certificate);
        // The token in the certificate is still valid, so it is reused and the number of requests
        // stays at two.
        expect(again.token).toEqual(first.token);
        expect(requestedPaths).toHaveLength(2);
        expect(ZUSYS.Env.get('sso')).toMatchObject({ user: expect.stringMatching(/^\d{6,9}$/) });
    });

    it.each([
        ['request', '/api/sso/random'],
        ['response', '/api/sso/register'],
    ] as const)('signs a new player in although the %s for %s was lost', async (what, path) => {
        // A lost request leaves the service untouched. A lost response to the registration leaves
        // the first name taken, so the second attempt succeeds only with another name.
        lost[what] = path;
        const { token } = await AuthWrapper.touristAuth();
        expect((await AuthWrapper.renewTourist()).token.uuid).toBe(token.uuid);
    });

    it('renews an expired token', async () => {
        await AuthWrapper.touristAuth();
        const certificate = JSON.parse(AuthWrapper.getAuthCert()!);
        // An `overtime` of 1 is one millisecond after the start of 1970, so the token counts as
        // expired.
        const { token } = await AuthWrapper.autoAuth(JSON.stringify({ ...certificate, overtime: 1 }));
        expect(requestedPaths.slice(2)).toEqual(['/api/sso/random', '/api/sso/login']);
        expect(token.overtime).toBeGreaterThan(Date.now());
    });

    it('renews a token that the game server refuses, and replaces a deleted account by a new one', async () => {
        const first = await AuthWrapper.touristAuth();
        const renewed = await AuthWrapper.renewTourist();
        expect(renewed.token.uuid).toBe(first.token.uuid);
        // The new service has no accounts, so it answers that the tourist isn't registered.
        service = newService();
        const next = await AuthWrapper.renewTourist();
        expect(next.token.uuid).not.toBe(first.token.uuid);
        // The exported certificate must belong to the new account, not to the deleted one.
        expect((await AuthWrapper.autoAuth(AuthWrapper.getAuthCert()!)).token).toEqual(next.token);
    });

    it('reports what is wrong with an account', async () => {
        // Five characters are one too few for a name, and "no" is too short for a password. The
        // third call passes both checks and fails only because nobody has registered the name yet.
        await failsWith(AuthWrapper.accountAuth('abcde', 'secret1'), LoginErrorCode.InvalidAcount);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'no'), LoginErrorCode.InvalidPwd);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'secret1'), LoginErrorCode.AccountNotExist);
        await AuthWrapper.registerAuth('abcdef', 'secret1');
        await failsWith(AuthWrapper.registerAuth('abcdef', 'secret2'), LoginErrorCode.AccountExist);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'secret2'), LoginErrorCode.PwdError);
        expect((await AuthWrapper.accountAuth('abcdef', 'secret1')).token.uuid).toBeDefined();
        // The length of eleven digits is right, but the second digit must be between 3 and 9.
        await failsWith(AuthWrapper.sendCode('12345678901'), LoginErrorCode.InvalidPhone);
    });

    it('runs one sign-in at a time', async () => {
        // Not awaited yet: `run` marks the flow as running before its first pause, so the next
        // call finds it.
        const running = AuthWrapper.touristAuth();
        await failsWith(AuthWrapper.touristAuth(), LoginErrorCode.Logining);
        await running;
    });
});

describe('signing in with another platform', () => {
    // Imitates one level of nesting in a native login's answer.
    const within = (nameValuePairs: object) => ({ nameValuePairs });
    const record = (platform: string, app = `${platform}-app`) => ({
        access_token: platforms.logIn(platform, app, 'panda'),
    });
    // Nested as deep as the matching method unwraps: three levels for QQ, one for the others. The
    // answers are functions because a login can be used only once.
    const pages = {
        qqAuth: { name: 'qq', answer: () => within(within(within(record('qq')))) },
        wxAuth: { name: 'wx', answer: () => within({ code: record('wx').access_token }) },
        wbAuth: { name: 'weibo', answer: () => within(record('wb')) },
    } as const;
    // An async mock adopts a promise returned by `answer`, so a rejected one acts as a failed
    // native login.
    const logsIn = (name: 'qq' | 'wx' | 'weibo', answer: () => unknown) =>
        vi.spyOn(ZUSYS.Native.Login, name).mockImplementation(async () => answer() as never);

    it.each(Object.keys(pages) as (keyof typeof pages)[])(
        '%s signs in to the same account again, but accepts each login only once',
        async (auth) => {
            const { name, answer } = pages[auth];
            // Kept in a variable, so that both sign-ins present the same login.
            const first = answer();
            logsIn(name, () => first);
            const { token } = await AuthWrapper[auth]();
            expect(requestedPaths).toEqual([
                expect.stringMatching(/^\/oauth\/(qq|wx|wb)$/),
                '/api/sso/random',
                '/api/sso/reset_pk',
            ]);
            await failsWith(AuthWrapper[auth](), LoginErrorCode.OtherCodeError);
            // Now each call gets a fresh login of the same player, which must lead to the same
            // account.
            logsIn(name, answer);
            expect((await AuthWrapper[auth]()).token.uuid).toBe(token.uuid);
        },
    );

    it('reports what went wrong, without the code', async () => {
        const refusals: [answer: () => unknown, code: LoginErrorCode][] = [
            [() => Promise.reject('取消授权登录: qq'), LoginErrorCode.CancelAuth],
            [() => Promise.reject(new Error('no app')), LoginErrorCode.Unknown],
            [() => within(within(within(record('qq', 'another-app')))), LoginErrorCode.OtherCodeError],
        ];
        for (const [answer, code] of refusals) {
            logsIn('qq', answer);
            await failsWith(AuthWrapper.qqAuth(), code);
        }
        logsIn('wx', () => within({ code: 'secret-code' }));
        // Changes only this test's service, since `beforeEach` creates another.
        service.answer = () => {
            throw new Error('timeout, http://localhost/oauth/wx?clientId=wx-app&code=secret-code');
        };
        const failure = await AuthWrapper.wxAuth().catch((error) => error);
        expect(failure.cause.message).toBe('timeout, http://localhost/oauth/wx');
        // The greater depth makes `inspect` print nested causes too, where the code could
        // otherwise hide.
        expect(inspect(failure, { depth: 9 })).not.toContain('secret-code');
        // Leaves out the app IDs. They are checked before the host, hence this error code.
        AuthWrapper.init('school', '', 0);
        await failsWith(AuthWrapper.wxAuth(), LoginErrorCode.WxAppidNotSet);
    });
});

it('encrypts the stored certificate with a key that cannot be exported', async () => {
    await initLocalStore('localStore', 'game');
    await write('ssoClient', 'certificate');
    expect(await get('ssoClient')).toBe('certificate');
    // Opens the same store directly, to see what `write` has really saved.
    const store = await ZUSYS.Store.createStore('localStore', 'game');
    const { bytes, key } = (await store.read<{ bytes: ArrayBuffer; key: CryptoKey }>('ssoClient'))!;
    expect(new TextDecoder().decode(bytes)).not.toContain('certificate');
    await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
    // A value saved as plain bytes, without a key, must stay readable.
    await store.write('ssoClient', new TextEncoder().encode('older'));
    expect(await get('ssoClient')).toBe('older');
    expect(await get('nothing')).toBeUndefined();
});
