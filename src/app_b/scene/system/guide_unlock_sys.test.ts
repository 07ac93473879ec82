/*
 * Drives the wishes of students through the components that `GuideUnlockSys` listens to, and reads
 * the outcome from each student's behaviour state and free data. A test first clears the states of
 * a classroom, then lets students miss something, and ends the wish by a built object, a changed
 * state or a bell. Results are read right after each write, so the tests rely on listeners that
 * run synchronously. The system remembers wishes between calls, which is why each test gets a new
 * school.
 */
import { NpcType } from 'app_b/constant/npc_con';
import { UnlockBreakC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import {
    ClassRoomPriorityListC,
    NpcGuideStateC,
    NpcGuideUnlockCmdC,
    NpcSpecialCheckCmdC,
} from 'app_b/scene/component/guide_unlock_c';
import { Office } from 'content/school/office';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, expect, test } from 'vitest';
import { Entity } from 'zu_utils/util/ecs';

let school: School;
const dataOf = (eid: number) => school.world.fetchData(Entity, NpcFreeDataC).get(eid)!;
const stateOf = (eid: number) => school.world.fetchData(Entity, BehaviorState).get(eid)!;

beforeEach(async () => {
    school = await openSchool();
});

/** Clears the behaviour state of each student in a classroom, and returns these students. */
function findStudents(room: string): number[] {
    const students = [...school.world.fetchData(Entity, NpcTypeC).iter()]
        .filter(([eid, { ftype }]) => ftype === NpcType.stu && dataOf(eid).getFreeData('classRoom') === room)
        .map(([eid]) => eid);
    // With a cleared state, a later `null` proves that the system left the student alone.
    for (const eid of students) stateOf(eid).set(null);
    return students;
}

/**
 * Lets a student find that something is missing, and returns the resulting state and image.
 * `checkBefore` must be set before the command, whose listener reads it at once. A refused student
 * yields `[null, undefined]`.
 */
function miss(eid: number, wish: string) {
    dataOf(eid).setBehavior('checkBefore', wish);
    school.world.single(NpcGuideUnlockCmdC).set(eid);
    return [stateOf(eid).get(), dataOf(eid).getBehaviorData('guideImage')];
}

const asks = (image: string) => ['go_guide_unlock', image];

test('only one student per classroom asks for a desk, and goes on when it is built', () => {
    const [first, second] = findStudents('school01$cla02');
    expect([miss(first, 'go_classroom'), miss(second, 'go_classroom')]).toEqual([asks('zhuoyi'), [null, undefined]]);
    expect(miss(findStudents('school01$cla03')[0], 'go_classroom')).toEqual(asks('zhuoyi'));
    // Set only now, because the listener fills `checkAfter` from the wish's table row when the
    // student starts to ask.
    dataOf(first).setBehavior('checkAfter', 'go_statrClass');
    school.world.single(UnlockBreakC).notify(first);
    expect(stateOf(first).get()).toBe('go_statrClass');
    expect(miss(second, 'go_classroom')).toEqual(asks('zhuoyi'));
});

test('a wish for the whole school can be shown again once its student has finished', () => {
    const [first] = findStudents('school01$cla01');
    const [other] = findStudents('school01$cla02');
    expect([miss(first, 'go_shop'), miss(other, 'go_shop')]).toEqual([asks('shop'), [null, undefined]]);
    // Only takes the student off the list for this wish; the behaviour state stays as it is.
    school.world.single(NpcGuideStateC).switchState(first);
    expect(miss(other, 'go_shop')).toEqual(asks('shop'));
});

test('a bell ends a wish: its student follows the schedule, and another one can show it', () => {
    const [first] = findStudents('school01$cla01');
    const [other] = findStudents('school01$cla02');
    miss(first, 'go_shop');
    // Set by hand to show that the change of state below clears it.
    dataOf(first).setSpecial('onGuide', true);
    stateOf(first).set('go_schoolgate');
    expect(dataOf(first).getSpecialState('onGuide')).toBe(false);
    expect(miss(other, 'go_shop')).toEqual(asks('shop'));
});

// The task blocks a single student, while the first guide blocks the whole school.
test.each<[string, (eid: number) => void]>([
    ['on a task for the principal', (eid) => dataOf(eid).setSpecial('onTask', true)],
    ['during the first guide', () => Object.assign(school.world.single(NewBieStepStorC), { isNewbie: true })],
])('nobody asks %s', (_when, prepare) => {
    const [eid] = findStudents('school01$cla02');
    prepare(eid);
    expect(miss(eid, 'go_shop')).toEqual([null, undefined]);
});

test('a resting student asks for the most important facility that the classroom lacks', () => {
    const room = 'school01$cla05';
    const built = school.world.single(DecorationStoreC).getUnlockList();
    const rest = (eid: number) => {
        school.world.single(NpcSpecialCheckCmdC).reqCheck(eid, 'go_rest');
        return stateOf(eid).get();
    };
    // The system reads this same array, so editing it in place changes what counts as built. For
    // this room, `cla04_waterdis` counts but `cla01_lockers` doesn't, so lockers stay first among
    // the missing facilities.
    built.splice(0, built.length, `${room}$cla04_waterdis`, `${room}$cla01_lockers`);
    const [first, second] = findStudents(room);
    expect(rest(first)).toBe('go_check_error');
    expect(school.world.single(ClassRoomPriorityListC).get(room)).toEqual(['lockers', 'aircon', 'tv']);
    expect(miss(first, 'go_rest')).toEqual(asks('guizi'));
    // Refused because the first student holds the classroom's only wish to rest.
    expect(rest(second)).toBeNull();
    built.push(...['lockers', 'aircon', 'tv'].map((facility) => `${room}$cla04_${facility}`));
    // Frees the wish, so that the last `null` can only come from the empty list of missing
    // facilities.
    school.world.single(NpcGuideStateC).switchState(first);
    expect(rest(second)).toBeNull();
});

test('nobody asks for what has just been built', () => {
    const office = new Office(school.world);
    office.acceptGift(100_000);
    const buildFor = (room: string) => office.buyFacility(`${room}$cla01_aircon`);
    const [asking] = findStudents('school01$cla03');
    const [late] = findStudents('school01$cla02');
    // Takes the air conditioners out of all rooms, so that both classrooms lack one.
    school.world.single(DecorationStoreC).info.unlockList = school.world
        .single(DecorationStoreC)
        .getUnlockList()
        .filter((uname) => !uname.includes('aircon'));
    for (const eid of [asking, late]) school.world.single(NpcSpecialCheckCmdC).reqCheck(eid, 'go_rest');
    expect(miss(asking, 'go_rest')).toEqual(asks('conditioner'));
    buildFor('school01$cla03');
    expect(school.world.single(RecoveryPreModelCmdC).getInfo()).toMatchObject({ eid: asking, effName: 'eff_tishi' });
    // The check above left `go_check_error` here, which would hide whether the wish is refused.
    stateOf(late).set(null);
    buildFor('school01$cla02');
    // The facility was built between the check and the wish, so the list is filtered again and
    // turns out empty.
    expect(miss(late, 'go_rest')).toEqual([null, undefined]);
});

test('at a bell one student without a desk asks again, and when the school closes all wishes are cleared', () => {
    const students = findStudents('school01$cla02');
    // Only the first student gets to ask, but all of them are noted as waiting for a desk.
    for (const eid of students) miss(eid, 'go_classroom');
    const ring = (state: string) => {
        // Otherwise the student drawn at an earlier bell would be counted again.
        for (const eid of students) dataOf(eid).setBehavior('afterDormancy', null);
        school.world.single(GlobalSchoolState).set(state);
        return students.filter((eid) => dataOf(eid).getBehaviorData('afterDormancy') === 'go_check_error').length;
    };
    // The order matters: the first bell draws one waiting student, the second empties the lists,
    // and so the third finds nobody to draw.
    expect([ring('class_break'), ring('leave_school'), ring('evening_study')]).toEqual([1, 0, 0]);
});
