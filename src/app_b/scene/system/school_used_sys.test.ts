/*
 * Exercises queues and facilities in an otherwise empty school, with `Walker` characters in place
 * of real behaviour. The tests cover waiting and moving up, the duration of a use, and queues that
 * assign facilities without waiting. `beforeEach` rebuilds the school, so changes to points, use
 * times or free counts don't reach the next test. In `byUsedMap` of a queue, 1 stands for a free
 * facility and 0 for a taken one.
 */
import { ByUsedC, LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { openEmptySchool } from 'app_b/utils/places.fixture';
import { byNamegetRealEid, destroyPreCmd, loadPreCmd } from 'app_b/utils/school_scene_tool';
import { beforeEach, describe, expect, it } from 'vitest';
import { PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { Entity } from 'zu_utils/util/ecs';
import { Walker } from './walkers.fixture';

let school: ReturnType<typeof openEmptySchool>;
let line: LineUpC;
let walkers: Walker[];

/**
 * Unique name of the counter, which is used both to create it and to remove it again.
 */
const counter = 'school01$fin01$lineup_byused02';
const lineOf = (name: string) => byNamegetRealEid(`school01$eventPoint$${name}`)!;
const states = () => walkers.map(({ state }) => state.get());
/**
 * Counters don't exist until a test opens one, so characters can be made to wait first.
 */
const openCounter = () => loadPreCmd(school.world.single(SpriteCmd), 'lineup_byused', counter);
/** Returns the position in the queue to which a character was sent. */
const placeOf = ({ data }: Walker) => {
    // Only x and z are compared, so the height of a point doesn't matter. The result is -1 if the
    // character was sent to a cell that is not in the queue.
    const [x, , z] = school.grid.getPositionByTerrainID(data.getBehaviorData<number>('currentPoint')!)!;
    return line.points.findIndex((point) => point[0] === x && point[2] === z);
};

function pass(seconds: number) {
    // Works in rounds of 12 frames, after each of which the characters may act. The last round is
    // run in full, so 0.2 seconds, or 12.5 frames, become two rounds and 24 frames.
    for (let frames = seconds * 62.5; frames > 0; frames -= 12) {
        school.run(12);
        for (const walker of walkers) walker.step();
    }
}

beforeEach(() => {
    school = openEmptySchool();
    line = school.world.fetchData(Entity, LineUpC).get(lineOf('fin01_lineup_start'))!;
    // Four points are enough for three waiting characters, so the fourth walker finds the queue
    // full.
    line.points = line.points.slice(0, 4);
    // They start side by side at x 22 to 25, away from each other's cells.
    walkers = [1, 2, 3, 4].map((idx) => new Walker(school, idx, [21 + idx, 0, 21]));
});

describe('a queue', () => {
    beforeEach(() => {
        // They set out one after the other, 250 frames or 4 seconds apart, so that they arrive in
        // a known order. Nobody calls `step`, so they stay where the queue has put them.
        for (const walker of walkers) {
            walker.join(lineOf('fin01_lineup_start'));
            school.run(250);
        }
    });

    it('has a place for all but the last, who is sent home but still listed', () => {
        expect(states()).toEqual(['go_lineup', 'go_lineup', 'go_lineup', 'go_schoolgate']);
        expect(walkers.slice(0, 3).map(placeOf)).toEqual([0, 1, 2]);
        expect(line.users).toEqual(walkers.map(({ id }) => id));
    });

    it('moves up when a counter opens, and again when it is free', () => {
        openCounter();
        const facility = byNamegetRealEid(counter);
        // The first is called to the counter, which frees a place, and the fourth turns back from
        // the gate to take the last one.
        expect(states()).toEqual(['go_using', 'go_lineup', 'go_lineup', 'go_lineup']);
        expect(walkers[0].data.getBehaviorData('byusedId')).toBe(facility);
        expect(walkers[0].data.getBehaviorData('currentTarget')).toBe(counter);
        expect(walkers.slice(1).map(placeOf)).toEqual([0, 1, 2]);
        pass(20);
        expect(walkers[0].state.get()).toBeNull();
        // Three were waiting after the counter opened. Fewer than three means that the next one
        // has been called up as well.
        expect(line.users.length).toBeLessThan(3);
    });

    it('puts a character whose counter closes back at its head', () => {
        openCounter();
        destroyPreCmd(school.world.single(PreferbEntytyDestroyCmdC), counter);
        // The whole original order is expected, with the returning character in front and not at
        // the end.
        expect(line.users).toEqual(walkers.map(({ id }) => id));
        expect([walkers[0].state.get(), placeOf(walkers[0])]).toEqual(['go_lineup', 0]);
    });

    it('moves up when a character leaves or is removed', () => {
        // Covers two ways out of the queue: a change of state, and the removal of the entity.
        walkers[0].state.set('play_truant');
        walkers[2].leave();
        expect(line.users).toEqual([walkers[1].id, walkers[3].id]);
        expect([walkers[1], walkers[3]].map(placeOf)).toEqual([0, 1]);
    });
});

describe('a facility', () => {
    let facility: ByUsedC;
    let id: number;
    const sit = () => {
        const [walker] = walkers;
        walker.join(lineOf('fin01_lineup_start'));
        // Stops soon after the use begins, so the tests can still measure its duration. The limit
        // of 200 rounds lets a test fail instead of hanging when nobody sits down.
        for (let i = 0; i < 200 && facility.users.every((user) => !user); i++) pass(0.2);
        return walker;
    };

    beforeEach(() => {
        openCounter();
        id = byNamegetRealEid(counter)!;
        facility = school.world.fetchData(Entity, ByUsedC).get(id)!;
        // With equal limits the duration is fixed at 1000 ms, and no random number is drawn.
        facility.useTimeMin = facility.useTimeMax = 1000;
    });

    it('is taken for its time to the frame, and free after that', () => {
        const walker = sit();
        expect([facility.users, line.byUsedMap.get(id)]).toEqual([[walker.id], 0]);
        // 1000 ms are 62.5 frames, so subtracting them from the end gives the frame in which the
        // use began.
        const begun = facility.timeouts[0] - 62.5;
        // `sit` may return some frames after the beginning, so only the rest is run. The use ends
        // at 62.5 frames: it is still running after 62 and over after 63.
        school.run(begun + 62 - school.frame.count);
        expect(facility.users).toEqual([walker.id]);
        school.run(1);
        expect([facility.users, line.byUsedMap.get(id)]).toEqual([[0], 1]);
        expect(walker.data.getBehaviorData('byusedId')).toBeNull();
    });

    // With a time of 0 the use has no end of its own, so only walking off can free the facility.
    it.each([1000, 0])('is free as soon as its user walks off, with a time of %i ms', (time) => {
        facility.useTimeMin = facility.useTimeMax = time;
        const walker = sit();
        walker.join(lineOf('sho_enter'));
        // Together with the at most 24 frames of the last round in `sit`, these 20 stay below
        // 62.5, so the time limit can't be what frees the facility.
        school.run(20);
        expect([facility.users, line.byUsedMap.get(id)]).toEqual([[0], 1]);
    });

    it('stays taken when the queues are emptied, as long as somebody uses it', () => {
        sit();
        // Neither emptying the queue nor the following change of the school's state may mark the
        // counter as free while someone occupies it.
        line.reset();
        school.world.single(GlobalSchoolState).set('have_class');
        expect(line.byUsedMap.get(id)).toBe(0);
    });
});

describe('queues in which nobody waits', () => {
    // Returns the state straight after the request without running a frame, so the answer has to
    // come from the listeners themselves.
    const ask = (lineName: string, before: string, walker = walkers[0]) => {
        walker.state.set(before);
        walker.request(lineOf(lineName));
        return walker.state.get();
    };
    const fill = (lineName: string) => {
        const { byUsedMap } = school.world.fetchData(Entity, LineUpC).get(lineOf(lineName))!;
        // Marks the facilities as taken without needing a character for each.
        for (const id of byUsedMap.keys()) byUsedMap.set(id, 0);
    };

    // Columns are the queue, the state in which a character asks, the state after it has got a
    // facility, and the state after a refusal.
    it.each([
        ['can01_lineup_byused_start', 'go_diningroom_eat', 'go_diningroom_eat_ok', 'go_diningroom_eat_err'],
        ['cou01_lineup_start', 'go_playground', 'go_playground_horizontal', 'go_playground_random'],
        ['washbasin_lineup_start', 'go_washbasin', 'go_using', 'go_leave_lineup'],
    ])('%s assigns a facility, or refuses when all are taken', (lineName, wish, free, full) => {
        expect(ask(lineName, wish)).toBe(free);
        fill(lineName);
        // A second walker asks, since the first already holds a facility.
        expect(ask(lineName, wish, walkers[1])).toBe(full);
    });

    it('students who already play only start to want a place', () => {
        // The request changes the wish only. Without a reservation in `byusedId`, nothing has been
        // assigned yet.
        expect(ask('cou01_lineup_start', 'cou_injured')).toBe('go_playground');
        expect(walkers[0].data.getBehaviorData('byusedId')).toBeFalsy();
    });

    it('ignore requests to queues that have to be walked to, and before the first school day has begun', () => {
        // A request leaves the state as it was, because this queue is not one of those that assign
        // at a distance.
        expect(ask('sho_enter', 'go_shop')).toBe('go_shop');
        school = openEmptySchool({ prepared: false });
        // The walker must be created in the new school, as those of `beforeEach` belong to the
        // previous one.
        expect(ask('washbasin_lineup_start', 'go_washbasin', new Walker(school, 1))).toBe('go_washbasin');
    });
});
