import { expect, test } from 'vitest';
import { ABTestDB } from 'zu_common/ab_test/server/ab_test_table.struct';
import { IpAttrData, RoomAttrDb, RoomAttrEnum } from 'zu_common/auto_match/server/auto_match_db.struct';
import { Card } from 'zu_common/fight/xls/buffs/Card.struct';
import { SkillModel as RoundSkillModel } from 'zu_common/fight/xls/round_skill/skillModel.struct';
import { damage_hit, magic_hit } from 'zu_common/fight/xls/skill/fightFormula.struct';
import { SkillModel } from 'zu_common/fight/xls/skill/skillModel.struct';
import { ROLE } from 'zu_common/im/server/db/group.struct';
import { GroupMsgCursor, MSG_TYPE, MsgId, UserMsgLog } from 'zu_common/im/server/db/message.struct';
import { Contact } from 'zu_common/im/server/db/user.struct';
import { SetGroupMemberRole } from 'zu_common/im/server/rpc/im.struct';
import { TopData, TopIndexDb, TopIntervalDb } from 'zu_common/leaderboard/server/leaderboard_db.struct';
import { init } from 'zu_common/util/db';
import { Cfg, GiCfg } from 'zu_pt/db/gi_listen_cfg.struct';
import { Error as Failure, Ok } from 'zu_pt/net/rpc_r.struct';
import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Struct, StructClass } from 'zu_utils/serialization/struct_mgr';

const cfg = new Cfg({ table: '', values: [], is_last: true });

test.each<[record: Struct, bytes: string]>([
    [new SetGroupMemberRole({ gid: 7, uid: 1000, role: ROLE.ADMIN }), '1725e80311'],
    [new UserMsgLog({ key: [1], send: 1, mtype: MSG_TYPE.UNADMIN_GROUP, msg: '', time: 0 }), '1111112538012a10'],
    [new Contact({ uid: 1, friends: [], groups: [], blacks: [] }), '11101010'],
    [new MsgId({ key: [] }), '1010'],
    [new GroupMsgCursor({ key: [] }), '1010'],
    [new TopIntervalDb({ id: 1, current: 20, rank_max: 300 }), '112414252c01'],
    [new TopIndexDb({ rank_type: '', rank: [new TopData({ uid: '', num: 1 })] }), '2a112a11'],
    [new RoomAttrDb({ key: '', data: [new RoomAttrEnum(1, new IpAttrData({ uid: '', addr: '' }))] }), '2a11112a2a'],
    [new ABTestDB({ key: '' }), '2a10'],
    [new Card({ id: 3, name: '', skill: -1, desc: '' }), '132a0f2a'],
    [new Ok(), ''],
    [new Failure({ code: 505, info: '' }), '25f9012a'],
    [cfg, '2a100200'],
    [new GiCfg({ app_id: '', bi_ser: '', listen: [cfg, new Cfg({ ...cfg, appid: '' })] }), '2a2a122a1002002a10022a'],
])('services decode %o as it was encoded', (record, bytes) => {
    const buffer = record.bonEncode(new BonBuffer());
    expect(Buffer.from(buffer.getBuffer()).toString('hex')).toBe(bytes);
    const Kind = record.constructor as unknown as StructClass<Struct>;
    expect(Kind.bonDecode(new BonBuffer(buffer.getBuffer()))).toEqual(record);
});

test('a room attribute of an unknown type is rejected', () => {
    const buffer = new BonBuffer().writeUtf8('').writeInt(1).writeInt(2);
    expect(() => RoomAttrDb.bonDecode(new BonBuffer(buffer.getBuffer()))).toThrow(
        'bonDecode type error, A is not exist index:2',
    );
});

test('the database has a table for each record type with `dbMonitor`', () => {
    const mgr = init([{ name: 'memory' }, { name: 'logfile' }]);
    const followed = [UserMsgLog, MsgId, GroupMsgCursor].map(({ _$info }) => mgr.isExist('logfile', _$info.name));
    expect(followed).toEqual([true, true, false]);
});

test('skill tables have different fields, and damage formulas use both sides', () => {
    const row = Array.from({ length: 12 }, (_, i) => i);
    expect(SkillModel.__create(row)).toMatchObject({ hitRate1: 5, skillGroup: 11 });
    expect(RoundSkillModel.__create(row)).toMatchObject({ castBuffID: 5, targetType: 11 });
    const args = [null, { data: { attack: 120 } }, { data: { defend: 30 } }, null, null, null, 5] as const;
    expect([damage_hit(...args), magic_hit(...args)]).toEqual([95, 125]);
});
