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
/** Kept with the proxied tables; nothing reads it. */
const PROXY_SEED = 1111;

/** Who plays. */
export interface Identity {
    auth: AuthRecord;
    /** The account has been made by this start. */
    isNew: boolean;
}

const usesTLS = () => ZUSYS.Env.get<string[]>('domains')[0].startsWith('https:');

/** The service has answered, and not with a token. A mere failure on the way is none. */
const isRefusal = (error: unknown) => {
    const { cause } = error as { cause?: unknown };
    return cause instanceof Error && cause.message.includes('"return_code"');
};

/** What holds no key signs nobody in, however often it is tried. */
const hasPrivateKey = (certificate: unknown): certificate is string => {
    try {
        return !!JSON.parse(certificate as string).privateKey;
    } catch {
        return false;
    }
};

const saveAccount = () => write(CERTIFICATE, AuthWrapper.getAuthCert());

/** Signs in with the account that this device knows, or makes one. */
export async function signIn(): Promise<Identity> {
    const host = ZUSYS.Env.get<string>('remoteBase');
    const port = ZUSYS.Env.get<number>('remotePort');
    const wechat = ZUSYS.Env.get<string>('wx_app_id') ?? '';
    AuthWrapper.init(ZUSYS.Env.get('name'), host, port, usesTLS(), '', wechat);
    const certificate = await get(CERTIFICATE);
    if (!hasPrivateKey(certificate)) {
        const auth = await AuthWrapper.touristAuth();
        // One that only can't be read just now belongs to an account that still waits.
        if (certificate !== undefined || !(await has(CERTIFICATE))) saveAccount();
        return { auth, isNew: true };
    }
    try {
        return { auth: await AuthWrapper.autoAuth(certificate), isNew: false };
    } catch (error) {
        if (!isRefusal(error)) throw error;
    }
    // Only an account that isn't registered any more gives way to a new one.
    const auth = await AuthWrapper.renewTourist();
    const isNew = ZUSYS.Env.get<SsoClient>('sso').user !== JSON.parse(certificate).user;
    saveAccount();
    return { auth, isNew };
}

/**
 * When the game server doesn't know the account any more. The school isn't part of it: another one does as well. One that
 * isn't let in either is refused.
 */
export function renewUnknownAccount(identity: Identity, refuse: (error: unknown) => void) {
    let isRenewed = false;
    netEventBus.add(NET_STATUS.AUTH, () => {
        isRenewed = false;
    });
    netEventBus.add(NET_STATUS.DO_RELOGIN, () => {
        if (isRenewed) return refuse(new Error('the server refuses the new account as well'));
        isRenewed = true;
        renew(identity).catch((error) => {
            isRenewed = false;
            refuse(error);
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

/** The role's rows, kept here and followed from now on. */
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

/** Logs in to the game server. It runs again after each lost connection, and changes nothing that is the same. */
export async function enter({ auth, isNew }: Identity): Promise<void> {
    correctClock().catch((error) => ZUSYS.Log.cc.warn(MODULE) && ZUSYS.Log.log('the clock stays as it is', error));
    const login = new LoginData({ auth: JSON.stringify(auth), firstLogin: isNew });
    const rid = (await GateWay.request(calls.login, login)) as number;
    if (!rid) throw new Error('error: rid');
    mirror(rid, (await GateWay.request(calls.getRoleInfo, rid)) as RoleInfo);
}
