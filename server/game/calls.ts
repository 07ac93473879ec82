import * as adCalls from 'app_a/cmd/server/ad_db.topic';
import * as guideCalls from 'app_a/cmd/server/record_guide.topic';
import * as loginCalls from 'app_a/login/server/login.topic';
import { LoginData, ProofreadResult, RoleInfo } from 'app_a/struct/login.struct';
import { AdInfo, AdResult, RoleAdDb, RoleDb, RoleGuideDb, RoleOnlineDb } from 'app_a/struct/sdb_role.struct';
import type { AuthRecord } from 'zu_common/sso/sso_client';
import type { Role, Roles } from './roles';

/** The account that makes a call over an authenticated connection. */
export interface Player {
    uuid: string;
    /** Sends the player a changed row of their role. */
    push(row: object): void;
}

type GameCall = (player: Player, arg: unknown) => unknown;

const MAX_AD_KINDS = 32;
const MAX_AD_KIND_LENGTH = 64;

/** Tables to which players can subscribe. They only receive the rows of their own role. */
export const roleTables = [RoleDb, RoleAdDb, RoleGuideDb, RoleOnlineDb].map(({ _$info }) => _$info.name);

/** Remote calls of the game, by the topic under which the client sends them. */
export const gameCalls = (roles: Roles, read: (auth: string) => AuthRecord | undefined): Record<string, GameCall> => ({
    [loginCalls.proofreadServerTime]: (_player, clientTime) => {
        const time = Date.now();
        return new ProofreadResult({ clientTime: typeof clientTime === 'number' ? clientTime : 0, serverTime: time });
    },

    [loginCalls.login]: (player, arg) => {
        const auth = arg instanceof LoginData ? read(arg.auth) : undefined;
        return auth?.token.uuid === player.uuid ? roles.logIn(player.uuid, auth.timestamp).rid : 0;
    },

    [loginCalls.getRoleInfo]: (player, rid) => {
        const role = roles.of(player.uuid);
        if (role.rid !== rid) return null;
        return new RoleInfo({
            role: account(role),
            roleAd: ads(role),
            roleGuide: guide(role),
            roleOnline: new RoleOnlineDb({
                rid: role.rid,
                loginTime: role.loginTime,
                offlineTime: role.offlineTime,
                accumulative: 1,
            }),
        });
    },

    [guideCalls.recordGuide]: (player, step) => {
        if (!Number.isSafeInteger(step) || (step as number) < 0) return null;
        player.push(guide(roles.change(player.uuid, { guideId: step as number })));
        return step;
    },

    [guideCalls.readGuide]: (player) => roles.of(player.uuid).guideId,

    [adCalls.recordWatchAdData]: (player, arg) => {
        if (!(arg instanceof AdResult) || arg.adType.length > MAX_AD_KIND_LENGTH) return null;
        const watched = new Map(Object.entries(roles.of(player.uuid).ads));
        if (!watched.has(arg.adType) && watched.size >= MAX_AD_KINDS) return null;
        const { success, fail } = watched.get(arg.adType) ?? { success: 0, fail: 0 };
        watched.set(arg.adType, arg.state ? { success: success + 1, fail } : { success, fail: fail + 1 });
        player.push(ads(roles.change(player.uuid, { ads: Object.fromEntries(watched) })));
        return null;
    },
});

const account = ({ account, rid }: Role): RoleDb => new RoleDb({ account, password: '', rid });

const guide = ({ rid, guideId }: Role): RoleGuideDb => new RoleGuideDb({ rid, guideId });

const ads = ({ rid, ads }: Role): RoleAdDb =>
    new RoleAdDb({ rid, watchInfo: new Map(Object.entries(ads).map(([kind, info]) => [kind, new AdInfo(info)])) });
