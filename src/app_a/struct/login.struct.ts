import { RoleAdDb, RoleDb, RoleGuideDb, RoleOnlineDb } from 'app_a/struct/sdb_role.struct';
import { Bool, record, Str, Usize } from 'zu_utils/serialization/record';

export const LoginData = record('app_a/struct/login.LoginData', {}, { auth: Str, firstLogin: Bool });
export type LoginData = InstanceType<typeof LoginData>;

export const ProofreadResult = record(
    'app_a/struct/login.ProofreadResult',
    {},
    {
        clientTime: Usize,
        serverTime: Usize,
    },
);
export type ProofreadResult = InstanceType<typeof ProofreadResult>;

export const RoleInfo = record(
    'app_a/struct/login.RoleInfo',
    {},
    {
        role: RoleDb,
        roleAd: RoleAdDb,
        roleGuide: RoleGuideDb,
        roleOnline: RoleOnlineDb,
    },
);
export type RoleInfo = InstanceType<typeof RoleInfo>;
