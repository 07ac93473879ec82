import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { GlobalSchoolState, SwitchSchoolStateCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, DoubleProfitBuffC, RewardBuffC } from 'app_b/ecs/component/school_store_c';
import { BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { openSchool } from 'content/school/open';
import { beforeEach, describe, expect, test } from 'vitest';
import { Entity, type World } from 'zu_utils/util/ecs';

let world: World;
let timeline: TimelineC;
beforeEach(async () => {
    ({ world } = await openSchool());
    timeline = world.single(TimelineC);
});

describe('an hour', () => {
    /** Returns what the school earns and spends at a second of the day. */
    function pay(sec: number, day = 2, ter = 2) {
        const money = world.single(CurrencyStoreC);
        const before = { ...money.info };
        timeline.updateTime(sec, day, ter);
        return [money.info.add - before.add, money.info.cost - before.cost];
    }

    test('pays subsidies and cards, and costs wages', () => {
        const { income, spend } = world.single(EconomyC).getAllEconomyInfo();
        Object.assign(income.regular, { schSubsidy: 10, stuSubsidy: 40 });
        spend.regular = 30;
        const card = { buffId: 1, eventName: '', probability: null, duration: 0, money: 5 };
        world.single(BuffC).set(7, [card]);
        expect(pay(240)).toEqual([55, 30]);
        expect(pay(240, 1, 1)).toEqual([0, 0]);
        expect([165, 180, 241, 255, 675, 690].map((sec) => pay(sec)[0])).toEqual([0, 0, 0, 0, 0, 0]);
        world.single(RewardBuffC).state = true;
        expect(pay(255)).toEqual([55, 30]);
        world.single(DoubleProfitBuffC).state = true;
        expect(pay(240)).toEqual([110, 30]);
    });
});

test('a day has 14 states, and the first day only those that the guide needs', () => {
    const school = world.fetchData(GlobalSchoolState);
    const states: string[] = [];
    school.addModifyListener(() => states.push(school.data.get()!));
    const live = (day: number, ter: number) => {
        states.length = 0;
        for (let sec = 1; sec <= 720; sec++) timeline.updateTime(sec, day, ter);
        return [...states];
    };
    live(2, 2);
    expect(live(3, 2)).toHaveLength(14);
    expect(live(1, 1)).toEqual(['afternoon', 'leave_school', 'night']);
});

test('queues are emptied when a state begins, except for the one to pay, which lasts until the evening', () => {
    const [meal, desk] = ['go_diningroom_eat', 'go_paycost_lineup'].map((listenState) => {
        const line = new LineUpC();
        Object.assign(line, { listenState, users: [5], typeId: listenState });
        world.fetchData(Entity, LineUpC).insert(world.createEntity(Entity), line);
        return line;
    });
    const waiting = (state: string) => {
        world.single(SwitchSchoolStateCmdC).setInfo(state, 2);
        return [meal.users.length, desk.users.length];
    };
    expect(waiting('cook_meal')).toEqual([1, 1]);
    expect(waiting('cook_meal')).toEqual([1, 1]);
    expect(waiting('have_class')).toEqual([0, 1]);
    expect(waiting('leave_school')).toEqual([0, 0]);
});
