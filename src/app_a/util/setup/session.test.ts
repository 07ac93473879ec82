/*
 * Tests signing in and renewing accounts against a real `LoginService` that runs inside the test.
 * The mocked `get` passes requests to `service`, and the tests steer it by replacing `service`,
 * `errorCode` or `serviceAddress`. The first import provides an in-memory IndexedDB and has to
 * come before the modules that use it. The tests depend on their order: the first one opens the
 * local store and sets the environment for the others.
 */
import 'fake-indexeddb/auto';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { netEventBus } from 'zu_common/gateway/net_status';
import { get, initLocalStore, write } from 'zu_common/store/local_store';
import { ZUSYS } from 'zu_sys/index';
import { LoginService } from '../../../../server/login/service';
import { renewUnknownAccount, signIn } from './session';

/**
 * Each service starts in an empty directory of its own, so replacing `service` makes the server
 * forget the accounts created so far.
 */
const newService = () => new LoginService(mkdtempSync(join(tmpdir(), 'session-')));
let service = newService();
/** Error code with which the service refuses logins. */
let errorCode: string | undefined;
let serviceAddress = 'http://localhost:1';

vi.mock('zu_sys/net/http', () => ({
    get: async (url: string, _headers: null, query: Record<string, string | number>) => {
        const { origin, pathname: path } = new URL(url);
        if (origin !== serviceAddress) throw new Error(`no service at ${origin}`);
        // Only logins are refused; other requests still reach the service.
        if (errorCode && path.endsWith('/login')) return JSON.stringify({ return_code: errorCode });
        // Values arrive as strings, as they would from the query of a real URL.
        const text = Object.entries(query).map(([key, value]) => [key, String(value)]);
        return JSON.stringify(service.answer(path, Object.fromEntries(text)));
    },
}));

/**
 * Gives an empty object while nothing is stored, but throws if the stored text isn't valid JSON.
 * The check of damaged entries therefore reads the raw text.
 */
const accountOf = async () => JSON.parse(((await get('ssoClient')) as string | undefined) ?? '{}');

it('replaces an account only if it is damaged or no longer registered', async () => {
    await initLocalStore('session', 'game');
    for (const [key, value] of Object.entries({ remoteBase: 'localhost', remotePort: 1, name: 'school' }))
        ZUSYS.Env.set(key, value);
    ZUSYS.Env.set('domains', ['http://localhost']);
    expect((await signIn()).isNew).toBe(true);
    // Polls, because the account may be stored only after `signIn` has resolved.
    const account = await vi.waitFor(async () => {
        const stored = await accountOf();
        expect(stored.user).toBeTruthy();
        return stored;
    });
    await write('ssoClient', JSON.stringify({ ...account, overtime: 1 }));

    for (const code of ['-1001', '-1003', '-1007', 'BUSY']) {
        errorCode = code;
        await expect(signIn()).rejects.toThrow();
        // A refused login must leave the whole stored entry as it was, or the player would lose
        // the account over a temporary error.
        expect(await accountOf()).toEqual({ ...account, overtime: 1 });
    }
    errorCode = undefined;
    // While the store can't be read, the player gets a new account, but it must not overwrite the
    // stored one: the next sign-in finds the old user again.
    const read = vi.spyOn(ZUSYS.Store.prototype, 'read').mockRejectedValue(new Error('the disk is busy'));
    expect((await signIn()).isNew).toBe(true);
    read.mockRestore();
    expect((await signIn()).isNew).toBe(false);
    expect((await accountOf()).user).toBe(account.user);

    await write('ssoClient', JSON.stringify({ ...account, overtime: 1 }));
    service = newService();
    expect((await signIn()).isNew).toBe(true);
    await expect.poll(async () => (await accountOf()).user).not.toBe(account.user);

    for (const damaged of ['', '{"url":']) {
        await write('ssoClient', damaged);
        expect((await signIn()).isNew).toBe(true);
        await expect.poll(() => get('ssoClient')).not.toBe(damaged);
    }
});

it('signs in with the stored account after the address of the service has changed', async () => {
    await signIn();
    await write('ssoClient', JSON.stringify({ ...(await accountOf()), overtime: 1 }));
    // The fake service and the client's setting move together, since `get` throws for any origin
    // other than `serviceAddress`.
    serviceAddress = 'http://school:1';
    ZUSYS.Env.set('remoteBase', 'school');
    expect((await signIn()).isNew).toBe(false);
});

it('creates a new account each time the server no longer knows the last one, and fails if the new one is unknown too', async () => {
    const onFailure = vi.fn();
    renewUnknownAccount(await signIn(), onFailure);
    // A renewal that fails is reported, but it doesn't prevent the next one: the loop below renews
    // successfully.
    errorCode = 'BUSY';
    netEventBus.notify(NET_STATUS.DO_RELOGIN, []);
    await expect.poll(() => onFailure.mock.calls).toHaveLength(1);
    onFailure.mockClear();
    errorCode = undefined;
    for (let times = 0; times < 2; times++) {
        const { user } = await accountOf();
        service = newService();
        netEventBus.notify(NET_STATUS.DO_RELOGIN, []);
        await expect.poll(async () => (await accountOf()).user).not.toBe(user);
        // Confirms the new account, so that the next `DO_RELOGIN` leads to another renewal instead
        // of a failure.
        netEventBus.notify(NET_STATUS.AUTH, []);
    }
    netEventBus.notify(NET_STATUS.DO_RELOGIN, []);
    expect(onFailure).not.toHaveBeenCalled();
    // No `AUTH` has come since the previous `DO_RELOGIN`, so the replacement account counts as
    // unknown too and the failure is reported synchronously.
    netEventBus.notify(NET_STATUS.DO_RELOGIN, []);
    expect(onFailure).toHaveBeenCalledOnce();
});
