import { Bool, map, record, Str, U32, Usize } from 'zu_utils/serialization/record';

/** `password` is always empty: the server doesn't know it. */
export const RoleDb = record(
    'app_a/struct/sdb_role.RoleDb',
    { primary: 'account', db: 'logfile', dbMonitor: 'true' },
    { account: Str, password: Str, rid: U32 },
);
export type RoleDb = InstanceType<typeof RoleDb>;

const byRole = { primary: 'rid', db: 'logfile', dbMonitor: 'true' } as const;

export const RoleOnlineDb = record('app_a/struct/sdb_role.RoleOnlineDb', byRole, {
    rid: U32,
    loginTime: Usize,
    offlineTime: Usize,
    accumulative: U32,
});
export type RoleOnlineDb = InstanceType<typeof RoleOnlineDb>;

export const AdInfo = record('app_a/struct/sdb_role.AdInfo', {}, { success: U32, fail: U32 });
export type AdInfo = InstanceType<typeof AdInfo>;

export const RoleAdDb = record('app_a/struct/sdb_role.RoleAdDb', byRole, { rid: U32, watchInfo: map(Str, AdInfo) });
export type RoleAdDb = InstanceType<typeof RoleAdDb>;

export const RoleGuideDb = record('app_a/struct/sdb_role.RoleGuideDb', byRole, { rid: U32, guideId: U32 });
export type RoleGuideDb = InstanceType<typeof RoleGuideDb>;

/** Result of a rewarded ad: for which offer it was shown, and whether it was watched to its end. */
export const AdResult = record('app_a/struct/sdb_role.AdResult', {}, { adType: Str, state: Bool });
export type AdResult = InstanceType<typeof AdResult>;
