import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, describe, expect, it } from 'vitest';
import { SsoClient } from 'zu_common/sso/sso_client';
import { StandInPlatforms } from './platforms.fixture';
import { LoginService } from './service';
import type { Token } from './tokens';

let folder: string;
let time: number;
let service: LoginService;

beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'login-'));
    time = 1_800_000_000_000;
    service = new LoginService(folder, () => time);
});

const account = { login_type: '1', user: '123456' };

/** Returns a client whose keys are derived from the password, as in the game. */
const player = (password = 'secret1'): SsoClient => {
    const client = new SsoClient('localhost', 1, false);
    client.createSecret('saltsalt', 10, password);
    return client;
};

const register = (client: SsoClient) =>
    service.answer('/api/sso/register', { ...account, salt: 'saltsalt', hash_count: '10', pk: client.publicKey! })!;

const login = (client: SsoClient, random: unknown) =>
    service.answer('/api/sso/login', { ...account, sign: client.sign(String(random)) });

describe('the login service', () => {
    it('registers a name once and signs its owner in, also after a restart', () => {
        expect(service.answer('/api/sso/random', account)).toMatchObject({ return_code: 'NOT_REG' });
        expect(register(player())).toMatchObject({ return_code: '0', token: { uuid: expect.any(String) } });
        expect(register(player('another')).return_code).toBe('-1002');

        service = new LoginService(folder, () => time);
        const challenge = service.answer('/api/sso/random', account)!;
        expect(challenge).toMatchObject({ return_code: '0', salt: 'saltsalt', hash_count: 10 });
        expect(login(player(), challenge.random)).toMatchObject({ return_code: '0' });
    });

    it('accepts each challenge once, before it expires, from the right key only, even if another was requested', () => {
        register(player());
        const challenge = () => service.answer('/api/sso/random', account)!.random;
        const used = challenge();
        challenge();
        expect(login(player('wrong'), used)!.return_code).toBe('-1003');
        expect(login(player(), used)!.return_code).toBe('0');
        expect(login(player(), used)!.return_code).toBe('-1003');
        const old = challenge();
        time += 60001;
        expect(login(player(), old)!.return_code).toBe('-1003');
    });

    it.each([
        ['a name that is a path', { ...account, user: '../x' }],
        ['a name that is too long', { ...account, user: 'x'.repeat(65) }],
        ['no name', { login_type: '1' }],
    ])('refuses %s', (_what, query) => {
        expect(service.answer('/api/sso/random', query as never)).toEqual({ return_code: '-1001' });
    });

    it('rejects a key that is not on the curve, and ignores other paths', () => {
        const pk = `04${'1'.repeat(128)}`;
        const query = { ...account, salt: 'x', hash_count: '10', pk };
        expect(service.answer('/api/sso/register', query)).toEqual({ return_code: '-1001' });
        expect(service.answer('/index.html', {})).toBeUndefined();
        expect(service.answer('constructor', {})).toBeUndefined();
    });

    it('stores no password and no private key', () => {
        const client = player();
        register(client);
        const stored = readFileSync(join(folder, '1-123456.json'), 'utf8');
        expect(stored).toContain(client.publicKey);
        expect(stored).not.toContain(client.privateKey);
    });
});

describe('accounts of other platforms', () => {
    const platforms = new StandInPlatforms(() => time);
    const key = { salt: 'saltsalt', hash_count: '10', pk: player().publicKey! };
    const qq = { login_type: '5', user: 'panda' };
    const exchange = (code: string, clientId = 'school') => service.answer('/oauth/qq', { clientId, code })!;
    const reset = (session: unknown, account = qq) =>
        service.answer('/api/sso/reset_pk', { ...account, ...key, code: String(session) })!.return_code;

    beforeEach(() => {
        service = new LoginService(folder, () => time, platforms.ask);
    });

    it('get a new key if the platform confirms the user: once, before the code expires, and for no other account', () => {
        const log = () => exchange(platforms.logIn('qq', 'school', 'panda')).session;
        const session = log();
        expect([reset(session), reset(session)]).toEqual(['0', '-1003']);
        expect(reset(log(), { ...qq, user: 'tiger' })).toBe('-1003');
        const late = log();
        time += 60001;
        expect([reset(late), reset(undefined)]).toEqual(['-1003', '-1003']);
    });

    it('reject a proof of another game or platform, an expired one, or none', () => {
        const old = platforms.logIn('qq', 'school', 'panda');
        time += 300001;
        const others = [old, platforms.logIn('qq', 'casino', 'panda'), platforms.logIn('wx', 'school', 'panda'), 'x'];
        for (const code of others) expect(exchange(code)).toEqual({ return_code: '-1003' });
        expect(exchange('')).toEqual({ return_code: '-1001' });
        expect(service.answer('/oauth/constructor', {})).toBeUndefined();
        service = new LoginService(folder);
        expect(exchange(platforms.logIn('qq', 'school', 'panda'))).toEqual({ return_code: '-1004' });
    });

    it('cannot be registered without a platform', () => {
        expect(service.answer('/api/sso/register', { ...qq, ...key })).toEqual({ return_code: '-1004' });
        expect(reset('x', { login_type: '2', user: 'abcdef' })).toBe('-1004');
    });
});

it('shares its accounts with a second server on the same folder', () => {
    const second = new LoginService(folder, () => time);
    const token = register(player()).token as Token;
    expect(second.answer('/api/sso/random', account)).toMatchObject({ return_code: '0' });
    expect(second.tokens.isAuthentic(token, player().publicKey!)).toBe(true);
});
