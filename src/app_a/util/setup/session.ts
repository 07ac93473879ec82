import * as calls from 'app_a/login/server/login.topic';
import { LoginData, type ProofreadResult, type RoleInfo } from 'app_a/struct/login.struct';
import { RoleAdDb, RoleDb, RoleGuideDb, RoleOnlineDb } from 'app_a/struct/sdb_role.struct';
import { ClientDate } from 'app_a/util/client_date';
import { initialTab } from 'app_a/util/db_tool';
import { WARE_NAME } from 'zu_common/constant';
import { NET_STATUS } from 'zu_common/gateway/constant';
import { GateWay } from 'zu_common/gateway/index';
import { netEventBus } from 'zu_common/gateway/net_status';
import type { AuthRecord, SsoClient } from 'zu_common/sso/sso_client';
import { get, has, write } from 'zu_common/store/local_store';
import { AuthWrapper } from 'zu_common/util/auth_wrapper';
import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_a/util/setup/session';
const CERTIFICATE = 'ssoClient';
/** Required by `GateWay.initProxy()`, which stores it. Nothing reads it. */
const PROXY_SEED = 1111;

/** The account that plays. */
export interface Identity {
    auth: AuthRecord;
    /** Whether `signIn` has created an account. */
    isNew: boolean;
}

const usesTLS = () => ZUSYS.Env.get<string[]>('domains')[0].startsWith('https:');

/** Whether the login service has responded with an error code. A request without a response doesn't count. */
const isRefusal = (error: unknown) => {
    const { cause } = error as { cause?: unknown };
    return cause instanceof Error && cause.message.includes('"return_code"');
};

/** Without its private key, a stored certificate can't be used to sign in. */
const hasPrivateKey = (certificate: unknown): certificate is string => {
    try {
        return !!JSON.parse(certificate as string).privateKey;
    } catch {
        return false;
    }
};

const saveAccount = () => write(CERTIFICATE, AuthWrapper.getAuthCert());

/** Signs in with the account that is stored on this device, or creates one. */
export async function signIn(): Promise<Identity> {
    const host = ZUSYS.Env.get<string>('remoteBase');
    const port = ZUSYS.Env.get<number>('remotePort');
    const wechat = ZUSYS.Env.get<string>('wx_app_id') ?? '';
    AuthWrapper.init(ZUSYS.Env.get('name'), host, port, usesTLS(), '', wechat);
    const certificate = await get(CERTIFICATE);
    if (!hasPrivateKey(certificate)) {
        const auth = await AuthWrapper.touristAuth();
        // Doesn't overwrite a stored certificate that merely failed to load: its account is still valid.
        if (certificate !== undefined || !(await has(CERTIFICATE))) saveAccount();
        return { auth, isNew: true };
    }
    try {
        return { auth: await AuthWrapper.autoAuth(certificate), isNew: false };
    } catch (error) {
        if (!isRefusal(error)) throw error;
    }
    // Replaces the account only if it isn't registered any more.
    const auth = await AuthWrapper.renewTourist();
    const isNew = ZUSYS.Env.get<SsoClient>('sso').user !== JSON.parse(certificate).user;
    saveAccount();
    return { auth, isNew };
}

/**
 * Registers listeners that renew the account when the game server no longer knows it. The school is stored on the
 * device, so nothing is lost. Calls `onFailure` if the renewal fails, or if the server doesn't know the renewed account
 * either.
 */
export function renewUnknownAccount(identity: Identity, onFailure: (error: unknown) => void) {
    let isRenewed = false;
    netEventBus.add(NET_STATUS.AUTH, () => {
        isRenewed = false;
    });
    netEventBus.add(NET_STATUS.DO_RELOGIN, () => {
        if (isRenewed) return onFailure(new Error('the server does not know the new account either'));
        isRenewed = true;
        renew(identity).catch((error) => {
            isRenewed = false;
            onFailure(error);
        });
    });
}

async function renew(identity: Identity) {
    identity.auth = await AuthWrapper.renewTourist();
    saveAccount();
    reconnectNow();
}

export const { reconnectNow } = GateWay;

export const connect = () => GateWay.connect(usesTLS(), true);

async function correctClock() {
    const { serverTime } = (await GateWay.request(calls.proofreadServerTime, Date.now())) as ProofreadResult;
    ClientDate.updateTime(serverTime);
}

const logChange = () => ZUSYS.Log.cc.info(MODULE) && ZUSYS.Log.log('the role has changed');

/** Fills the local mirror with the role's rows, and subscribes to changes of the role. */
function mirror(rid: number, { role, roleAd, roleGuide, roleOnline }: RoleInfo) {
    GateWay.setDefaultPrimaryKey(rid);
    const key = GateWay.getEncodePrimaryKey();
    const rows = [
        { tab: RoleDb._$info.name, value: initialTab(RoleDb, new RoleDb({ ...role, password: '' })) },
        { tab: RoleAdDb._$info.name, value: initialTab(RoleAdDb, roleAd) },
        { tab: RoleGuideDb._$info.name, value: initialTab(RoleGuideDb, roleGuide) },
        { tab: RoleOnlineDb._$info.name, value: initialTab(RoleOnlineDb, roleOnline) },
    ];
    GateWay.initProxy(
        rid,
        PROXY_SEED,
        rows.map((row) => ({ ware: WARE_NAME, key, ...row })),
    );
    GateWay.sub({ subStruct: RoleDb, subFn: logChange });
}

/** Logs in to the game server and fetches the role's rows. Called after each sign-in, also after a reconnect. */
export async function enter({ auth, isNew }: Identity): Promise<void> {
    correctClock().catch(
        (error) => ZUSYS.Log.cc.warn(MODULE) && ZUSYS.Log.log('the clock could not be corrected', error),
    );
    const login = new LoginData({ auth: JSON.stringify(auth), firstLogin: isNew });
    const rid = (await GateWay.request(calls.login, login)) as number;
    if (!rid) throw new Error('error: rid');
    mirror(rid, (await GateWay.request(calls.getRoleInfo, rid)) as RoleInfo);
}
