import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { openEmptySchool } from 'app_b/utils/places.fixture';
import { byNamegetRealPre, destroyPreCmd, loadPreCmd } from 'app_b/utils/school_scene_tool';
import { openSchool } from 'content/school/open';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { PreferbEntytyDestroyCmdC, SpriteCmd } from 'zu_common/scene/component/scene_cmd_c';
import { Entity } from 'zu_utils/util/ecs';
import { findFaults, Walker } from './walkers.fixture';

const counters = [
    'school01$fin01$lineup_byused02',
    'school01$can01$lineup_byused01',
    'school01$can01$lineup_byused02',
    'school01$can01$lineup_byused03',
];

/** Creates a school, and functions for events that can happen in it at any time. */
function makeStage() {
    const school = openEmptySchool();
    const { world } = school;
    const lines = world.fetchData(Entity, LineUpC);
    const lineIds = [...lines.iter().keys()];
    const built = [...world.single(DecorationStoreC).info.nodeTree].filter(([name]) => name.split('$')[2]);
    const sprite = world.single(SpriteCmd);
    const destroy = world.single(PreferbEntytyDestroyCmdC);
    const walkers: Walker[] = [];
    let born = 0;
    const pick = <T>(list: readonly T[], n: number): T => list[n % list.length];
    const events = {
        come: () => void walkers.push(new Walker(school, ++born)),
        join: (who: number, where: number) => pick(walkers, who)?.join(pick(lineIds, where)),
        crowd: (_who: number, where: number) => {
            for (const walker of walkers) if (!walker.state.get()) walker.join(lineIds[where % 3]);
        },
        ask: (who: number, where: number) => pick(walkers, who)?.join(pick(lineIds, where), false),
        runAway: (who: number) => pick(walkers, who)?.state.set('play_truant'),
        leave: (who: number) => walkers.splice(who % (walkers.length || 1), 1)[0]?.leave(),
        hire: (who: number) => {
            if (!byNamegetRealPre(pick(counters, who))) loadPreCmd(sprite, 'lineup_byused', pick(counters, who));
        },
        dismiss: (who: number) => destroyPreCmd(destroy, pick(counters, who)),
        improve: (who: number) => loadPreCmd(sprite, pick(built, who)[1], pick(built, who)[0]),
        bell: (who: number) => {
            for (const line of lines.iter().values()) line.reset();
            for (const [i, walker] of walkers.entries()) if ((i + who) % 3) walker.state.set('go_classroom');
            world.single(GlobalSchoolState).set(`state ${who}`);
        },
    };
    const pass = (frames: number) => {
        for (let left = frames; left > 0; left -= 12) {
            school.run(12);
            for (const walker of walkers) walker.step();
        }
    };
    return { school, walkers, events, pass, faults: () => [...findFaults(world)] };
}

it('never loses a facility, never assigns it twice, and lets nobody wait while one is free', () => {
    const kinds = Object.keys(makeStage().events) as (keyof ReturnType<typeof makeStage>['events'])[];
    const event = fc.record({
        kind: fc.constantFrom(...kinds, 'come', 'come', 'join', 'join', 'join', 'crowd'),
        who: fc.nat(100),
        where: fc.nat(100),
        after: fc.nat(400),
    });
    fc.assert(
        fc.property(fc.array(event, { minLength: 20, maxLength: 120, size: 'max' }), (script) => {
            const { walkers, events, pass, faults } = makeStage();
            for (const { kind, who, where, after } of script) {
                events[kind as keyof typeof events](who, where);
                expect([kind, faults()]).toEqual([kind, []]);
                pass(after);
                expect([`after ${kind}`, faults()]).toEqual([`after ${kind}`, []]);
            }
            while (walkers.length > 0) events.leave(0);
            expect(faults()).toEqual([]);
        }),
        { numRuns: 20, interruptAfterTimeLimit: 20_000 },
    );
}, 60_000);

it.each([
    ['go_playground', 'go_playground_random', 'go_playground_horizontal'],
    ['go_diningroom_eat', 'go_diningroom_eat_ok', 'go_diningroom_eat_ok'],
    ['go_toilet', 'go_rest', 'go_rest'],
])('a character that passes the queue for "%s" in the state "%s" is then in "%s"', (listenState, before, after) => {
    const { school, walkers, events } = makeStage();
    const lines = school.world.fetchData(Entity, LineUpC).iter();
    const [id, line] = [...lines].find(([, one]) => one.listenState === listenState)!;
    events.come();
    const taken = [...line.byUsedMap.keys()][0];
    line.byUsedMap.set(taken, 0);
    walkers[0].data.setBehavior('byusedId', taken);
    walkers[0].passBy(id, before);
    expect(walkers[0].state.get()).toBe(after);
    expect(walkers[0].data.getBehaviorData<number>('byusedId') === taken).toBe(before.endsWith('ok'));
});

it('queues have no faults during three days of a whole school', async () => {
    const { world, run } = await openSchool({ seed: 7 });
    for (let second = 0; second < 3 * 720; second++) {
        run(62);
        expect([...findFaults(world)]).toEqual([]);
    }
}, 60_000);
