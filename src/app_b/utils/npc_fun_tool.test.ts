/*
 * Checks how characters get numbers, places and attributes, how their data passes through the
 * save, and how look-ups find them. The first group builds a creation command per case, runs it
 * through the tool and reads the outcome from the component and, where it matters, from the three
 * stores. The second group shares one cast of five entities, which is filled once and then just
 * read, so the order of its tests doesn't matter.
 */
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcAttrC, NpcFreeDataC, NpcIdxC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreBehaviorDataC, NpcStoreFreeDataC, NpcStoreSpecialStateC } from 'app_b/ecs/component/npc_store_c';
import { loadTables } from 'content/tables/files';
import { beforeAll, describe, expect, it } from 'vitest';
import { Entity, Multi } from 'zu_utils/util/ecs';
import * as tool from './npc_fun_tool';

// Hooks run after the `describe` bodies have been executed, so code placed directly in those
// bodies can't rely on the tables; code inside a test can.
beforeAll(loadTables);

describe('a new character', () => {
    // The last row has two gaps, at 3 and at 6. The search runs down from the highest number, so
    // it yields 6. Number 1 is the exception: it is taken first whenever it is free, as in the
    // second row.
    it.each([
        [[], 1],
        [[2, 3], 1],
        [[1, 2, 3], 4],
        [[1, 2, 4, 5, 7], 6],
    ])('gets a free number: %j are in use', (inUse, idx) => {
        // The row is copied because `newLoadNpcIdx` changes the list in place, and the expected
        // list below is built from the unchanged row.
        const indexes = new Map([[NpcType.stu as number, [...inUse]]]);
        expect(tool.newLoadNpcIdx(indexes, NpcType.stu)).toBe(idx);
        expect(indexes.get(NpcType.stu)).toEqual([...inUse, idx].sort((a, b) => a - b));
    });

    const stores = () => [new NpcStoreFreeDataC(), new NpcStoreBehaviorDataC(), new NpcStoreSpecialStateC()] as const;
    // Each call makes its own component pool, so the entity id can stay 1. The `uname` joins model
    // and number, for example `school01$p_mod_student053`, and is the key in all three stores.
    const add = (type: number, idx: number, pid: string, saved = stores()) => {
        const command = new NpcCreateCmdC();
        Object.assign(command.createNpcInitInfo, { idx, pid, uname: `school01$${pid}${idx}`, cfgId: 92001 });
        const components = new Multi(Entity, NpcFreeDataC);
        tool.npcAddFreeData(1, type, components, command, ...saved);
        return { data: components.get(1)!, saved, idx: command.createNpcInitInfo.idx };
    };

    // A room has eight desks: student 24 gives room ceil(24 / 8) = 3 and desk 1 + 23 % 8 = 8, and
    // student 25 opens room 4. `plan` is the room whose furniture names are used, 1 for rooms 1 to
    // 3 and 4 for rooms 4 to 6.
    it.each([
        [1, 'cla01', 'cla01', 'desk01'],
        [8, 'cla01', 'cla01', 'desk08'],
        [24, 'cla03', 'cla01', 'desk08'],
        [25, 'cla04', 'cla04', 'desk01'],
        [48, 'cla06', 'cla04', 'desk08'],
    ])('student %i sits in %s', (idx, room, plan, desk) => {
        const { data } = add(NpcType.stu, idx, 'p_mod_student05');
        expect(data.getFreeData('classRoom')).toBe(`school01$${room}`);
        expect(data.getFreeData('classDesk')).toBe(`school01$${room}$${plan}_${desk}`);
        expect(data.getFreeData('waterdisLine')).toBe(`school01$eventPoint$${room}_water_start`);
    });

    it('gets its places by type and gender', () => {
        // Numbers and models are crossed here, 1 with model 10 and 10 with model 01, so a gender
        // taken from the number instead of the model would fail.
        expect(add(NpcType.stu, 1, 'p_mod_student10').data.getFreeData('toiletLine')).toContain('$ladies_');
        expect(add(NpcType.stu, 10, 'p_mod_student01').data.getFreeData('toiletLine')).toContain('$gents_');
        // There are three hearths, so cook 5 gets min(5, 3) = 3, while the queue keeps the cook's
        // own number 05.
        const cook = add(NpcType.che, 5, 'p_mod_chef01').data;
        expect([cook.getFreeData('hearth'), cook.getFreeData('byusedRelation')]).toEqual([
            'school01$can01$can01_cookben$enter03',
            'school01$can01$lineup_byused05',
        ]);
        // The clerk uses counter 02, but keeps index 1, which the roster frees when the clerk leaves.
        const clerk = add(NpcType.fin, 1, 'p_mod_accountant01');
        expect([clerk.data.getFreeData('byusedRelation'), clerk.idx]).toEqual(['school01$fin01$lineup_byused02', 1]);
    });

    it('shares its data with the save, and gets it back under another number', () => {
        const { data, saved } = add(NpcType.stu, 3, 'p_mod_student05');
        // These changes come after creation and still reach the stores, because the stores hold
        // the same maps as the component.
        data.setBehavior('byusedId', 77);
        data.setBehavior('currentPoint', 5);
        data.setSpecial('punish', true);
        const uname = 'school01$p_mod_student053';
        const restored = stores();
        // The maps are copied so that the second character shares nothing with the first, as after
        // a reload. Stores are paired by position, which must also match the argument order of
        // `npcAddFreeData`: free, behaviour, special.
        for (const [i, store] of saved.entries()) restored[i].set(uname, new Map(store.get(uname)));
        const command = new NpcCreateCmdC();
        // Number 40 alone would lead to desk 8 of room 5. The saved entry found under `uname`
        // takes precedence, so desk 3 of room 1 is expected below.
        Object.assign(command.createNpcInitInfo, { idx: 40, pid: 'p_mod_student11', uname });
        const components = new Multi(Entity, NpcFreeDataC);
        tool.npcAddFreeData(1, NpcType.stu, components, command, ...restored);
        const back = components.get(1)!;
        expect(back.getFreeData('classDesk')).toBe('school01$cla01$cla01_desk03');
        expect([back.getBehaviorData('currentPoint'), back.getSpecialState('punish')]).toEqual([5, true]);
        expect(back.getBehaviorData('byusedId')).toBeUndefined();
    });

    it('is not saved if it only visits', () => {
        for (const type of [NpcType.par, NpcType.rew]) {
            expect(add(type, 1, 'p_mod_money').saved.map(({ tempData }) => tempData.size)).toEqual([0, 0, 0]);
        }
    });

    it('gets the attributes of its table row as a teacher, and none without a row', () => {
        const command = new NpcCreateCmdC();
        const attributes = new Multi(Entity, NpcAttrC);
        // Entity 0 asks for row 92001 and entity 1 for row 1, which doesn't exist; there
        // `npcAddAttr` returns before it inserts anything.
        for (const [eid, cfgId] of [92001, 1].entries()) {
            command.createNpcInitInfo.cfgId = cfgId;
            tool.npcAddAttr(eid, attributes, command);
        }
        expect(attributes.size()).toBe(1);
        expect(attributes.get(0)!.getAttr('know')).toBeGreaterThan(0);
    });
});

describe('look-ups of characters', () => {
    const freeData = new Multi(Entity, NpcFreeDataC);
    const types = new Multi(Entity, NpcTypeC);
    const indexes = new Multi(Entity, NpcIdxC);
    const states = new Multi(Entity, BehaviorState);
    const room = 'school01$cla02';
    // Entity ids are the position plus one, 1 to 5. Number 2 belongs to both a student and a
    // teacher, and Math is taught in two rooms, so a look-up that ignores type or room gives a
    // wrong result.
    const people: [type: number, idx: number, data: Record<string, unknown>, state?: string][] = [
        [NpcType.stu, 2, { classRoom: room, enrolment: '1', gender: 'man' }, 'go_statrClass'],
        [NpcType.tea, 1, { classRoom: room, subject: 'Math', master: true }],
        [NpcType.tea, 2, { classRoom: room, subject: 'Chinese' }],
        [NpcType.tea, 3, { classRoom: 'school01$cla01', subject: 'Math' }],
        [NpcType.stu, 9, { classRoom: room, enrolment: '0', gender: 'woman' }, 'go_rest'],
    ];
    for (const [i, [type, idx, data, state = null]] of people.entries()) {
        freeData.insert(i + 1, new NpcFreeDataC(new Map(Object.entries(data))));
        types.insert(i + 1, new NpcTypeC(type));
        indexes.insert(i + 1, new NpcIdxC(idx));
        const behavior = new BehaviorState();
        behavior.set(state);
        states.insert(i + 1, behavior);
    }

    it('find them by type, number, room and subject', () => {
        // The type defaults to teacher, so number 2 means entity 3 unless students are asked for.
        expect([tool.getEidByIdx(2, indexes, types), tool.getEidByIdx(2, indexes, types, NpcType.stu)]).toEqual([3, 1]);
        expect(tool.getEidByIdx(9, indexes, types)).toBeNull();
        // Entity 2 fills two posts because of its `master` flag; entity 4 also teaches Math but
        // belongs to another room.
        expect(tool.getRoomBindStore(room, freeData, types)).toEqual({ Chinese: 3, Math: 2, Master: 2 });
        const { finTeacherIdByStuId, findAttendClassByClassRoom } = tool.FilterAppointNpc;
        expect(finTeacherIdByStuId(1, 'Math', [freeData, types])).toBe(2);
        expect(finTeacherIdByStuId(1, 'Art', [freeData, types])).toBeNull();
        // Entity 5 is a student of the same room, but its state `go_rest` isn't a lesson state.
        expect(findAttendClassByClassRoom('have_class', room, [freeData, states, types])).toEqual([1]);
        expect(findAttendClassByClassRoom('night', room, [freeData, states, types])).toEqual([]);
    });

    it('read the saved appointments', () => {
        const posts = new ClassroomBindStoreC();
        // A post holds the teacher's number, not the entity id: number 1 resolves to entity 2.
        // `Master` stays null despite that teacher's flag, since `getClassBindInfo` reads the
        // appointments alone.
        posts.set(room, 'Math', 1);
        expect(tool.getClassBindInfo(room, posts, indexes, types)).toEqual({ Chinese: null, Math: 2, Master: null });
        const isHeld = (post?: 'Math' | 'Chinese') => tool.checkNpcBindClassroom(room, posts.dirty, post);
        expect([isHeld(), isHeld('Math'), isHeld('Chinese')]).toEqual([true, true, false]);
    });

    it('filter a list', () => {
        // The two students differ in enrolment, state and gender, so every filter has one to keep
        // and one to drop.
        const all = [1, 5];
        const { screenAppointeEnrollSuccessNpc, screenAppointBehaviorStateNpc, screenAppointGenderNpc } =
            tool.FilterAppointNpc;
        expect(screenAppointeEnrollSuccessNpc(all, freeData)).toEqual([1]);
        expect(screenAppointBehaviorStateNpc(all, states, 'go_rest')).toEqual([5]);
        expect(screenAppointBehaviorStateNpc(all, states, 'go_rest', false)).toEqual([1]);
        expect(screenAppointGenderNpc(all, 'woman', freeData)).toEqual([5]);
    });
});
