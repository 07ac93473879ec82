import 'fake-indexeddb/auto';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { get, initLocalStore, write } from 'zu_common/store/local_store';
import { ZUSYS } from 'zu_sys/index';
import { LoginService } from '../../../server/login/service';
import { AuthWrapper, LoginErrorCode } from './auth_wrapper';

let service: LoginService;
const asked: string[] = [];

vi.mock('zu_sys/net/http', () => ({
    get: async (url: string, _headers: null, query: Record<string, string | number>) => {
        const path = new URL(url).pathname;
        asked.push(path);
        const text = Object.entries(query).map(([key, value]) => [key, String(value)]);
        return JSON.stringify(service.answer(path, Object.fromEntries(text)));
    },
}));

const newService = () => new LoginService(mkdtempSync(join(tmpdir(), 'auth-')));

beforeEach(() => {
    service = newService();
    AuthWrapper.init('school', 'localhost', 8080, false);
    asked.length = 0;
});

const failsWith = (attempt: Promise<unknown>, code: LoginErrorCode) =>
    expect(attempt).rejects.toMatchObject({ code, message: expect.any(String) });

describe('signing in', () => {
    it('makes a tourist account once, and opens it again from its certificate without asking anybody', async () => {
        const first = await AuthWrapper.touristAuth();
        expect(asked).toEqual(['/api/sso/random', '/api/sso/register']);
        const certificate = AuthWrapper.getAuthCert()!;
        const again = await AuthWrapper.autoAuth(certificate);
        expect(again.token).toEqual(first.token);
        expect(asked).toHaveLength(2);
        expect(ZUSYS.Env.get('sso')).toMatchObject({ user: expect.stringMatching(/^\d{6,9}$/) });
    });

    it('renews a token that has run out', async () => {
        await AuthWrapper.touristAuth();
        const certificate = JSON.parse(AuthWrapper.getAuthCert()!);
        const { token } = await AuthWrapper.autoAuth(JSON.stringify({ ...certificate, overtime: 1 }));
        expect(asked.slice(2)).toEqual(['/api/sso/random', '/api/sso/login']);
        expect(token.overtime).toBeGreaterThan(Date.now());
    });

    it('renews a token that the game server refuses; an account that is gone gives way to a new one', async () => {
        const first = await AuthWrapper.touristAuth();
        const renewed = await AuthWrapper.renewTourist();
        expect(renewed.token.uuid).toBe(first.token.uuid);
        service = newService();
        const next = await AuthWrapper.renewTourist();
        expect(next.token.uuid).not.toBe(first.token.uuid);
        expect((await AuthWrapper.autoAuth(AuthWrapper.getAuthCert()!)).token).toEqual(next.token);
    });

    it('names what is wrong with an account', async () => {
        await failsWith(AuthWrapper.accountAuth('abcde', 'secret1'), LoginErrorCode.InvalidAcount);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'no'), LoginErrorCode.InvalidPwd);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'secret1'), LoginErrorCode.AccountNotExist);
        await AuthWrapper.registerAuth('abcdef', 'secret1');
        await failsWith(AuthWrapper.registerAuth('abcdef', 'secret2'), LoginErrorCode.AccountExist);
        await failsWith(AuthWrapper.accountAuth('abcdef', 'secret2'), LoginErrorCode.PwdError);
        expect((await AuthWrapper.accountAuth('abcdef', 'secret1')).token.uuid).toBeDefined();
        await failsWith(AuthWrapper.sendCode('12345678901'), LoginErrorCode.InvalidPhone);
    });

    it('runs one sign-in at a time', async () => {
        const running = AuthWrapper.touristAuth();
        await failsWith(AuthWrapper.touristAuth(), LoginErrorCode.Logining);
        await running;
    });
});

it('keeps the certificate so that the stored bytes alone are worth nothing', async () => {
    await initLocalStore('localStore', 'game');
    await write('ssoClient', 'certificate');
    expect(await get('ssoClient')).toBe('certificate');
    const store = await ZUSYS.Store.createStore('localStore', 'game');
    const { bytes, key } = (await store.read<{ bytes: ArrayBuffer; key: CryptoKey }>('ssoClient'))!;
    expect(new TextDecoder().decode(bytes)).not.toContain('certificate');
    await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
    await store.write('ssoClient', new Uint8Array(20));
    expect(await get('ssoClient')).toBeUndefined();
    expect(await get('nothing')).toBeUndefined();
});
