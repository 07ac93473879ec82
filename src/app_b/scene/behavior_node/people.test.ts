import { NpcType } from 'app_b/constant/npc_con';
import { ByUsedC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcBehaviorEndCmdC, NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcEventC, NpcFreeDataC, NpcInteractC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStorePositionC } from 'app_b/ecs/component/npc_store_c';
import { AnimationPlayCmdC } from 'app_b/ecs/component/scene_fun_c';
import { CardCmdSingle, FlyersEventCmdC } from 'app_b/ecs/component/school_cmd_c';
import { FlyersResultC, GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, KnowledgeC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { findStranded } from 'content/school/audit';
import { Office } from 'content/school/office';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, describe, expect, test } from 'vitest';
import { PositionC } from 'zu_common/scene/component/common';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity } from 'zu_utils/util/ecs';

const SECOND = 62.5;

let school: School;
const all = (type: number) =>
    [...school.world.fetchData(Entity, NpcTypeC).iter()].filter(([, { ftype }]) => ftype === type).map(([eid]) => eid);
const stateOf = (eid: number) => school.world.fetchData(Entity, BehaviorState).get(eid)!;
const placeOf = (eid: number) => {
    const [x, , z] = school.world.fetchData(Entity, PositionC).get(eid)!.value;
    return [x, z];
};
const runTo = (second: number) => {
    while (school.world.single(TimelineC).schoolTimeInfo.sec < second) school.run(SECOND);
};

/** Creates a character and returns its entity. */
function add(behavior: string | null, type: number, at?: number[]) {
    const before = new Set(all(type));
    school.world.single(NpcCreateCmdC).createNpc(behavior, type, at);
    return all(type).find((eid) => !before.has(eid))!;
}

/** Returns the states that a character takes within some game seconds. */
function follow(eid: number, seconds: number) {
    const states: (string | null)[] = [];
    const listen = (event: { id: number }) => {
        if (event.id === eid && states.at(-1) !== stateOf(eid).get()) states.push(stateOf(eid).get());
    };
    school.world.fetchData(Entity, BehaviorState).addModifyListener(listen);
    school.run(SECOND * seconds);
    return states;
}

test('the very first student pays at the counter, finds the classroom and has no desk', async () => {
    school = await openSchool({ begin: beginNewSchool });
    add('go_counter', NpcType.fin);
    runTo(226);
    const [student] = all(NpcType.stu);
    expect(follow(student, 19)).toEqual([
        'go_using',
        'go_enrolmentEnd',
        'go_classroom',
        'go_check_error',
        'go_classroom',
    ]);
    expect(placeOf(student)).toEqual([36.5, 7.5]);
    expect(school.world.fetchData(Entity, NpcFreeDataC).get(student)?.getFreeData('enrolment')).toBe('1');
}, 30_000);

describe('in a running school', () => {
    beforeEach(async () => {
        school = await openSchool();
    });

    test('a character without a new behaviour keeps walking when the school changes its state', () => {
        const walker = add('go_shop', NpcType.stu, [10, 0, 32]);
        school.run(SECOND * 2);
        school.world.single(GlobalSchoolState).set('cook_meal');
        expect(follow(walker, 17)).toEqual(['go_using']);
    });

    test('the place of a character who is already at its target is saved', () => {
        const clerk = add('go_counter', NpcType.fin, [31, 0, 20]);
        const uname = school.world.single(PreferbEntytyIndex).getUnameByEntry(clerk)!;
        school.run(SECOND);
        expect(school.world.single(NpcStorePositionC).get(uname)).toEqual([31, 0, 20]);
    });

    test('cooks come to school only once in the morning', () => {
        const [cook] = all(NpcType.che);
        school.run(SECOND * 480);
        expect(follow(cook, 280).filter((state) => state === 'go_school')).toEqual(['go_school']);
    });

    test('the patrol comes to the door of every classroom', () => {
        runTo(226);
        const director = add('go_patrol', NpcType.dep, [26, 0, 13]);
        const doors = new Set<string>();
        for (let i = 0; i < 43; i++) {
            const before = `${placeOf(director)}`;
            school.run(SECOND);
            if (`${placeOf(director)}` === before) doors.add(before);
        }
        expect([...doors]).toEqual(['29,5.5', '29,-6.5', '29,-18.5', '25,-21', '13,-21']);
    });

    test('a tap ends an event, and the supervisor lets students out of the Thinking room', () => {
        runTo(230);
        const [sleeper, runaway] = all(NpcType.stu);
        const events = school.world.fetchData(Entity, NpcEventC);
        stateOf(sleeper).set('doze_off');
        events.get(sleeper)?.appear('doze_off');
        const interaction = school.world.fetchData(Entity, NpcInteractC).get(sleeper)!;
        expect(interaction.getWait()).toBe('doze_off');
        stateOf(sleeper).set('go_statrClass');
        interaction.active('doze_off');
        expect(follow(sleeper, 1)).toEqual([]);

        stateOf(runaway).set('go_blackroom');
        events.get(runaway)?.appear(null);
        school.run(SECOND * 25);
        expect(placeOf(runaway)).toEqual([-23, -21]);
        add('go_stop', NpcType.pol, [-20, 0, -20]);
        expect(follow(runaway, 25)).toContain('go_classroom');
    });

    test('a student counts for the class again after a minute in the Thinking room', () => {
        runTo(230);
        const [runaway] = all(NpcType.stu);
        const { stuNum } = school.world.single(KnowledgeC);
        const room = school.world.fetchData(Entity, NpcFreeDataC).get(runaway)!.getFreeData('classRoom')!;
        school.world.single(KnowledgeC).deleteStu(room, runaway);
        stateOf(runaway).set('go_blackroom');
        school.world.fetchData(Entity, NpcEventC).get(runaway)?.appear(null);
        runTo(360);
        expect(follow(runaway, 80)).toContain('go_statrClass');
        expect(stuNum.get(room)).toContain(runaway);
    });

    test.each([
        ['was in the Thinking room', 'punish', 'go_blackroom'],
        ['had run away', 'isTruancy', 'go_special_leave'],
    ] as const)(
        'a student who %s when the game was closed takes part in the next lesson',
        async (_what, flag, state) => {
            runTo(285);
            const [runaway] = all(NpcType.stu);
            const uname = school.world.single(PreferbEntytyIndex).getUnameByEntry(runaway)!;
            school.world.fetchData(Entity, NpcFreeDataC).get(runaway)!.setSpecial(flag, true);
            stateOf(runaway).set(state);
            runTo(350);
            school = await openSchool({ save: school.save });
            runTo(440);
            expect(stateOf(byNamegetRealEid(uname)!).get()).toBe('go_statrClass');
            expect(placeOf(byNamegetRealEid(uname)!)[0]).toBeGreaterThan(30);
        },
    );

    test('a newcomer who already stands at the head of the queue is served', () => {
        const newcomer = add('go_enrolment', NpcType.stu, [24.5, 0, 19]);
        expect(follow(newcomer, 10)).toContain('go_enrolmentEnd');
    });

    test('students stay at lunch when desks are upgraded', () => {
        const students = all(NpcType.stu).length;
        const eaters = new Set<number>();
        const ends = school.world.single(NpcBehaviorEndCmdC);
        school.world.fetchSingle(NpcBehaviorEndCmdC)?.addModifyListener(() => {
            const { eid = 0, state, success } = ends.get() ?? {};
            if (success && state === 'eat_used') eaters.add(eid);
        });
        const office = new Office(school.world);
        office.acceptGift(100_000);
        runTo(365);
        for (let desk = 1; desk <= 8; desk++) office.buyFacility(`school01$cla01$cla01_desk0${desk}`);
        runTo(420);
        expect(eaters.size).toBe(students);
    });

    test('a student whose missing desk has been built meanwhile sits down there', () => {
        const [student] = all(NpcType.stu);
        school.world.fetchData(Entity, NpcFreeDataC).get(student)!.setBehavior('checkBefore', 'go_classroom');
        stateOf(student).set('go_check_error');
        expect(follow(student, 5)).toContain('go_classroom');
        expect(findStranded(school.world)).toEqual([]);
    });

    test('a student who gets a desk in the noon break sits down at once', () => {
        const office = new Office(school.world);
        office.acceptGift(100_000);
        office.buildRoom('school01$cla06');
        runTo(376);
        const [student] = all(NpcType.stu);
        const data = school.world.fetchData(Entity, NpcFreeDataC).get(student)!;
        const desk = 'school01$cla06$cla04_desk01';
        data.setFreeData('classDesk', desk);
        stateOf(student).set('go_classroom');
        for (let second = 0; second < 30 && !data.getSpecialState('notDesk'); second++) school.run(SECOND);
        expect(data.getSpecialState('notDesk')).toBe(true);
        school.run(SECOND);
        office.buyFacility(desk);
        expect(data.getSpecialState('notDesk')).toBe(false);
        expect(stateOf(student).get()).toBe('go_classroom');
    });

    test('students use all ten computers in the free hours', () => {
        const office = new Office(school.world);
        office.acceptGift(100_000);
        office.buildRoom('school01$cla06');
        office.buildRoom('school01$gam01');
        for (let pc = 3; pc <= 10; pc++) office.buyFacility(`school01$gam01$gam01_pc${String(pc).padStart(2, '0')}`);
        // Saved schools contain the prefab id "gampc".
        const names = [...school.world.single(DecorationStoreC).info.nodeTree].filter(([uname]) =>
            uname.includes('gam01_pc'),
        );
        expect(names.map(([, pid]) => pid)).toEqual(Array(10).fill('gampc'));
        const time = school.world.single(TimelineC).schoolTimeInfo;
        const computers = school.world.fetchData(Entity, ByUsedC);
        const used = new Set<string>();
        for (let second = 0; second < 3 * 720 && used.size < names.length; second++) {
            school.run(SECOND);
            const busy = names.filter(([uname]) => computers.get(byNamegetRealEid(uname) ?? 0)?.users.some(Boolean));
            if (busy.length > 0) expect(Math.min(time.sec - 495, 645 - time.sec)).toBeGreaterThanOrEqual(0);
            for (const [uname] of busy) used.add(uname);
        }
        expect(used.size).toBe(10);
    }, 30_000);

    test('boys stand at a urinal', () => {
        const urinal = byNamegetRealEid('school01$was01$was01_urinal01')!;
        const { users } = school.world.fetchData(Entity, ByUsedC).get(urinal)!;
        const { latest } = school.world.single(AnimationPlayCmdC);
        const animations = new Set<string>();
        // On some days, no student uses this urinal.
        for (let second = 0; second < 5 * 720; second++) {
            school.run(SECOND);
            const request = latest.get(users.find(Boolean) ?? 0);
            if (request) animations.add('key' in request ? request.key : request.state);
        }
        expect(animations).toContain('idle');
        expect(animations).not.toContain('toilet_used');
    }, 30_000);

    test('a card can let students out of the Thinking room as soon as they arrive', () => {
        // At the highest level, the card always succeeds.
        school.world.single(CardCmdSingle).info = { aid: 20_300, num: 40 };
        runTo(230);
        const [runaway] = all(NpcType.stu);
        stateOf(runaway).set('go_blackroom');
        school.world.fetchData(Entity, NpcEventC).get(runaway)?.appear(null);
        // Must happen before the next break, in which the supervisor lets all students out anyway.
        expect(follow(runaway, 35)).toContain('go_classroom');
        expect(placeOf(runaway)).not.toEqual([-23, -21]);
    });

    test('a student who is released on the way to the Thinking room takes part in the next lesson', () => {
        school.world.single(CardCmdSingle).info = { aid: 20_300, num: 1 };
        runTo(262);
        const [runaway] = all(NpcType.stu);
        stateOf(runaway).set('go_blackroom');
        school.world.fetchData(Entity, NpcEventC).get(runaway)?.appear(null);
        runTo(320);
        expect(stateOf(runaway).get()).toBe('go_statrClass');
    });

    test('a parent who is convinced by a flyer leaves a child and goes home', () => {
        const parent = add(null, NpcType.par);
        school.run(SECOND * 3);
        const at = placeOf(parent);
        const students = all(NpcType.stu);
        school.world.single(FlyersResultC).set(true, parent);
        const [child] = all(NpcType.stu).filter((eid) => !students.includes(eid));
        expect(placeOf(child)).toEqual(at);
        expect(stateOf(child).get()).toBe('go_enrolment');
        school.run(SECOND * 20);
        expect(all(NpcType.par)).not.toContain(parent);
        expect(school.world.single(PreferbEntytyIndex).getUnameByEntry(child)).toBeDefined();
    });

    test('a flyer brings exactly one child, also when the parent has just come', () => {
        const parents = [add(null, NpcType.par), add(null, NpcType.par)];
        for (const parent of parents) {
            const count = all(NpcType.stu).length;
            school.world.single(FlyersEventCmdC).notifyEvent(1, parent);
            expect(all(NpcType.stu)).toHaveLength(count + 1);
            school.run(SECOND * 3);
        }
    });
});
