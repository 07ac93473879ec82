import { getMap } from 'app_a/util/cfg_map';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { school_timeline_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { TempDataLibs } from 'app_b/utils/data_optimize';
import { beforeAll, expect, test } from 'vitest';
import { cfgMgr } from 'zu_utils/util/cfg';
import { getRoomPlanCfg, getSkillCfg, getTimeLineBySec, initCfg1 } from './cfg_tool';

beforeAll(() => {
    const rooms = [
        new RoomPlanCfg({ id: 1, uname: 'school01$cla04', deleteUname: 'school01$cla04lock' }),
        new RoomPlanCfg({ id: 2, uname: 'school01$lib01', deleteUname: 'school01$lib01lock' }),
    ];
    cfgMgr.setArr(RoomPlanCfg._$info.name, rooms);
    cfgMgr.setArr(school_timeline_cfg._$info.name, [new school_timeline_cfg({ id: 1, second: 195 })]);
    initCfg1();
});

test('rooms are found by their lock, by their name, and by a part of it', () => {
    expect(getRoomPlanCfg('school01$lib01lock')?.id).toBe(2);
    expect(getRoomPlanCfg('school01$cla04', true)?.id).toBe(1);
    expect(getRoomPlanCfg('lib01')?.id).toBe(2);
    expect(getRoomPlanCfg('can01')).toBeUndefined();
});

test('a table of one row has no index, and a missing table has no rows', () => {
    expect(getTimeLineBySec(195)).toBeUndefined();
    expect([getSkillCfg().size, getMap('nothing'), getMap(RoomPlanCfg, 2)?.uname]).toEqual([
        0,
        undefined,
        'school01$lib01',
    ]);
});

test('an index has the first row of each value, and the others under generated keys', () => {
    const libs = new TempDataLibs();
    const keysBy = (values: unknown[]) => [
        ...(
            libs.loadUnique(
                values.map((k) => ({ k })),
                'k',
            ) ?? []
        ).keys(),
    ];
    expect(keysBy([5, 5, 7])).toEqual([5, 10, 7]);
    expect(keysBy(['a', 'a', 'a'])).toEqual(['a', 'a1', 'a2']);
    expect(keysBy([null, null, 'x'])).toEqual([0, 1, 'x']);
    expect(keysBy([1])).toEqual([]);
    expect(libs.libNum).toBe(4);
    const groups = libs.loadMultiple(
        [
            { k: 1, n: 'a' },
            { k: 2, n: 'b' },
            { k: 1, n: 'c' },
        ],
        'k',
        'groups',
    );
    expect([...(groups.get(1) ?? [])].map(({ n }) => n)).toEqual(['a', 'c']);
    expect(libs.get('groups')).toBe(groups);
});
