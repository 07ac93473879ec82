import { RoleInfo } from 'app_a/struct/login.struct';
import { RoleDb, RoleGuideDb, RoleOnlineDb } from 'app_a/struct/sdb_role.struct';
import { beforeAll, expect, test } from 'vitest';
import { MEMORY_NAME, WARE_NAME } from 'zu_common/constant';
import { CDB } from 'zu_utils/db/client';
import { Mgr, Tr } from 'zu_utils/db/mgr_impl';
import { EnumType, TabMeta, Type } from 'zu_utils/serialization/sinfo';
import { getAllBaseCfgByTr, initialTab, queryBaseByDb, queryMore } from './db_tool';

const mgr = new Mgr();
const GUIDE = RoleGuideDb._$info.name;

beforeAll(() => {
    for (const ware of [WARE_NAME, MEMORY_NAME]) mgr.register(ware, new CDB());
    const tr = new Tr(mgr, true);
    const anyTable = new TabMeta(new EnumType(Type.U32), new EnumType(Type.Str));
    tr.alter_sync(WARE_NAME, GUIDE, anyTable);
    tr.alter_sync(MEMORY_NAME, 'empty', anyTable);
    tr.modify_sync([{ ware: WARE_NAME, tab: GUIDE, key: 3, value: new RoleGuideDb({ rid: 3, guideId: 12 }) }]);
    tr.prepare_sync();
    tr.commit_sync();
});

test('missing fields of records get empty values', () => {
    expect(initialTab(RoleDb)).toEqual(new RoleDb({ account: '', password: '', rid: 0 }));
    expect(initialTab(RoleDb, 'me').account).toBe('me');
    const online = { rid: 9, loginTime: 0, offlineTime: 0, accumulative: 0 };
    expect(initialTab(RoleOnlineDb, { rid: 9, loginTime: 0 })).toEqual(new RoleOnlineDb(online));
    expect(initialTab(RoleInfo).roleAd.watchInfo).toEqual(new Map());
});

test('a role table returns an initial row until the server has sent one', async () => {
    const tr = new Tr(mgr);
    expect(await queryBaseByDb(tr, 7, GUIDE)).toEqual(new RoleGuideDb({ rid: 7, guideId: 0 }));
    const rows = await queryMore(tr, [
        { ware: WARE_NAME, tab: GUIDE, key: 3 },
        { ware: WARE_NAME, tab: GUIDE, key: 4 },
    ]);
    expect(rows.map(({ value }) => value.guideId)).toEqual([12, 0]);
    expect(await getAllBaseCfgByTr(tr, 'empty')).toEqual([]);
});
