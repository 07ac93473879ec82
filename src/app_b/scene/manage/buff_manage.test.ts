import { NpcType } from 'app_b/constant/npc_con';
import { BehaviorState, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { NpcPatrolNum } from 'app_b/scene/component/npc_c';
import { openSchool } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { Entity, type World } from 'zu_utils/util/ecs';
import { findBuffEffect } from './buff_manage';

vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));

let world: World;

beforeEach(async () => {
    ({ world } = await openSchool());
});

const play = (effect: string, probability: number, money = 0) => findBuffEffect(effect)!(world, probability, money);

test.each([
    [1, 80],
    [0, 0],
])('a card that pays does so with its probability: %d', (probability, paid) => {
    const { data: purse } = world.fetchData(CurrencyStoreC);
    const before = purse.hasCurrency();
    play('addMoney', probability, 80);
    expect(purse.hasCurrency() - before).toBe(paid);
});

test('the patrol wakes one of those who sleep in the classroom that it visits', () => {
    const room = `school01$cla0${world.single(NpcPatrolNum).getPaNum() + 1}`;
    const [states, data] = [world.fetchData(Entity, BehaviorState), world.fetchData(Entity, NpcFreeDataC)];
    const students = [...world.fetchData(Entity, NpcTypeC).iter()].flatMap(([eid, { ftype }]) =>
        ftype === NpcType.stu ? eid : [],
    );
    const [elsewhere, ...here] = students.slice(0, 3);
    for (const eid of [elsewhere, ...here]) states.get(eid)!.set('doze_off');
    data.get(elsewhere)!.setFreeData('classRoom', 'school01$none');
    for (const eid of here) data.get(eid)!.setFreeData('classRoom', room);
    const seen = () => [elsewhere, ...here].map((eid) => states.get(eid)!.get());
    play('awaken', 0);
    expect(seen()).toEqual(['doze_off', 'doze_off', 'doze_off']);
    play('awaken', 1);
    expect(seen()).toEqual(['doze_off', 'go_statrClass', 'doze_off']);
});
