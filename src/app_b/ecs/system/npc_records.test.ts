import { NpcType } from 'app_b/constant/npc_con';
import {
    NpcAchievementC,
    NpcAttrC,
    NpcDormancyStateC,
    NpcFreeDataC,
    NpcMoodC,
    NpcPositionUpdateCmdC,
    NpcTypeC,
} from 'app_b/ecs/component/npc_fun_c';
import {
    NpcStoreAttrC,
    NpcStoreBehaviorDataC,
    NpcStoreFreeDataC,
    NpcStoreMoodC,
    NpcStorePositionC,
} from 'app_b/ecs/component/npc_store_c';
import { FoodNumC } from 'app_b/ecs/component/school_fun_c';
import { TeacherLeveupShowC } from 'app_b/ecs/component/school_show_c';
import { openSchool } from 'content/school/open';
import { beforeAll, expect, test, vi } from 'vitest';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { type Component, Entity, type World } from 'zu_utils/util/ecs';

let world: World;
let run: (frames: number) => void;
beforeAll(async () => {
    ({ world, run } = await openSchool());
});

/** Adds a character that only has a type and these components. */
function add(uname: string, type: number, ...components: Component[]) {
    const eid = world.createEntity(Entity);
    world.single(PreferbEntytyIndex).addEntry(eid, uname);
    for (const component of [new NpcTypeC(type), ...components]) {
        world.fetchData(Entity, component.constructor as new () => Component).insert(eid, component);
    }
    return eid;
}

test('changes of a character are saved at once, except for visitors', () => {
    const saved = (uname: string) => [
        world.single(NpcStoreMoodC).get(uname),
        world.single(NpcStorePositionC).get(uname),
        world.single(NpcStoreFreeDataC).get(uname)?.get('classRoom'),
    ];
    for (const [uname, type] of [
        ['ann', NpcType.stu],
        ['aunt', NpcType.par],
    ] as const) {
        const [data, mood, position] = [new NpcFreeDataC(), new NpcMoodC(50), new NpcPositionUpdateCmdC()];
        const achievement = new NpcAchievementC();
        add(uname, type, data, mood, position, achievement);
        data.setAllFreeData(new Map([['gender', 'woman']]));
        data.setFreeData('classRoom', 'cla01');
        mood.setMood(-7.5);
        position.update([1, 0, 2]);
    }
    expect(saved('ann')).toEqual([42, [1, 0, 2], 'cla01']);
    expect(saved('aunt')).toEqual([undefined, undefined, undefined]);
});

test('deleted data is not saved again by a later change', () => {
    const data = new NpcFreeDataC();
    add('ben', NpcType.stu, data);
    const store = world.single(NpcStoreBehaviorDataC);
    store.set('ben', data.getAllBehaviorData());
    data.setBehavior('currentPoint', 5);
    expect(store.get('ben')).toEqual(new Map([['currentPoint', 5]]));
    data.setAllFreeData(new Map());
    data.deleteFreeData();
    data.setFreeData('classRoom', 'cla01');
    expect(world.single(NpcStoreFreeDataC).get('ben')).toBeUndefined();
});

test('a teacher rises several levels with enough experience, up to ten per star', () => {
    const teacher = (attributes: Record<string, unknown>) => {
        const component = new NpcAttrC();
        component.setAllAttrInfo(
            new Map(Object.entries({ know: 1.2, knowAdd: 0.1, admin: 2, adminAdd: 1, ...attributes })),
        );
        add(String(attributes.name), NpcType.tea, component);
        return component;
    };
    const notices = world.single(TeacherLeveupShowC);
    const old = teacher({ name: '王', level: 20, star: 2 });
    const young = teacher({ name: '李', level: 1, star: 1 });
    old.setAttr('exp', 1e6);
    expect([old.getAttr('level'), notices.data]).toEqual([20, []]);
    young.setAttr('exp', 1e7);
    expect([young.getAttr('level'), young.getAttr('know'), young.getAttr('admin')]).toEqual([10, 2.1, 11]);
    expect(notices.data).toHaveLength(9);
    expect(notices.data[0]).toBe('恭喜李老师成功升至2级');
    expect(world.single(NpcStoreAttrC).get('李')?.get('level')).toBe(10);
});

test('each chef makes a dish in five and a half seconds', () => {
    const states = [new NpcDormancyStateC(), new NpcDormancyStateC()];
    const cooks = states.map((state, i) => add(`cook${i}`, NpcType.che, state));
    const food = world.single(FoodNumC);
    for (const state of states) state.set('cook');
    const frame = world.single(FrameTime);
    const first = frame.count + 1;
    const dishes = vi.fn();
    world.fetchData(FoodNumC).addModifyListener(() => dishes(frame.count - first));
    run(345);
    expect([food.num, dishes.mock.calls]).toEqual([4, [[0], [0], [344], [344]]]);
    world.destroyEntity(Entity, cooks[0]);
    states[1].set(null);
    run(400);
    expect(food.num).toBe(4);
});
