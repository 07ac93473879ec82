import { makeGridDescription } from 'content/grid/data';
import fc from 'fast-check';
import { describe, expect, it, vi } from 'vitest';
import { DirectionC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import { ListenGrid, LocIndexC } from 'zu_common/scene/component/scene_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { initPosition } from 'zu_common/scene/util/common_util';
import { appendSystems, calcRun, init } from 'zu_common/scene/util/init_util';
import { drawGrid, makeScene } from 'zu_common/scene/util/scene.fixture';
import { Entity, type World } from 'zu_utils/util/ecs';
import type { MoveSys } from './move_sys';

function runTo(world: World, count: number) {
    world.single(FrameTime).maxCount = count;
    calcRun(world);
}

function makeWalker(count = 0) {
    const world = init();
    initPosition(world);
    world.single(FrameTime).count = count;
    const id = world.createEntity(Entity);
    const parts = {
        position: PositionC.create([0, 0, 0]),
        move: MoveC.create(),
        speed: SpeedC.create(1),
        direction: DirectionC.create(),
    };
    world.fetchData(Entity, PositionC).insert(id, parts.position);
    world.fetchData(Entity, MoveC).insert(id, parts.move);
    world.fetchData(Entity, SpeedC).insert(id, parts.speed);
    world.fetchData(Entity, DirectionC).insert(id, parts.direction);
    const system = world.fetchSys('MoveSys') as MoveSys;
    return { world, id, system, ...parts, goTo: (frame: number) => runTo(world, frame) };
}

describe('legs', () => {
    it('follow each other without a gap', () => {
        const { position, direction, move, speed, system, goTo } = makeWalker(29);
        move.add([10, 0, 0], 1000);
        move.add([10, 0, 10], 1000);
        goTo(30);
        expect([move.startTime, speed.moving, position.value]).toEqual([480, true, [0, 0, 0]]);
        goTo(40);
        expect(position.value[0]).toBeCloseTo(1.6);
        expect(direction.value).toEqual([-10, 0, 0]);
        goTo(125);
        expect(position.value).toEqual([10, 0, 5.2]);
        expect(direction.value).toEqual([0, 0, -10]);
        expect(speed.value).toBeCloseTo(0.0001);
        goTo(155);
        expect([position.value, speed.moving, system.dirty.size]).toEqual([[10, 0, 10], false, 0]);
    });

    it('end after the current one when the following ones are removed', () => {
        const { position, move, goTo } = makeWalker();
        move.add([10, 0, 0], 1000);
        move.add([10, 0, 10], 1000);
        goTo(10);
        move.arr.length = 0;
        goTo(200);
        expect(position.value).toEqual([10, 0, 0]);
    });

    it('take no time if their duration is 0', () => {
        const { position, move, goTo } = makeWalker();
        move.add([3, 0, 0], 0);
        move.add([3, 0, 4], 0);
        goTo(2);
        expect(position.value).toEqual([3, 0, 4]);
    });

    it('stop at the current position', () => {
        const { position, move, speed, goTo } = makeWalker();
        move.add([10, 0, 0], 1600);
        goTo(51);
        move.stop();
        goTo(60);
        expect([position.value, speed.moving]).toEqual([[5, 0, 0], false]);
    });

    it('start immediately when they are added by a listener of the arrival', () => {
        const { world, position, move, goTo } = makeWalker();
        let sentOn = false;
        world.fetchData(Entity, PositionC).addModifyListener(() => {
            if (position.value[0] !== 1 || sentOn) return;
            sentOn = true;
            move.add([2, 0, 0], 160);
        });
        move.add([1, 0, 0], 160);
        goTo(40);
        expect(position.value).toEqual([2, 0, 0]);
    });

    it('continue for all entities when a listener throws for one', () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const { world, position, goTo } = makeWalker();
        const positions = world.fetchData(Entity, PositionC);
        const second = world.createEntity(Entity);
        positions.insert(second, PositionC.create([0, 0, 0]));
        world.fetchData(Entity, MoveC).insert(second, MoveC.create());
        positions.addModifyListener(({ id }) => {
            if (id !== second) throw new Error('no model');
        });
        for (const move of world.fetchData(Entity, MoveC).iter().values()) move.add([5, 0, 0], 160);
        goTo(30);
        expect([position.value, positions.get(second)?.value]).toEqual([
            [5, 0, 0],
            [5, 0, 0],
        ]);
        errors.mockRestore();
    });

    it('can be interrupted by another movement, and continue afterwards', () => {
        const { position, move, goTo } = makeWalker();
        move.add([10, 0, 0], 1600);
        goTo(51);
        const detour = MoveC.create();
        detour.add([5, 0, 5], 160);
        detour.start(816, [5, 0, 0]);
        move.insert(detour);
        goTo(61);
        expect(position.value).toEqual([5, 0, 5]);
        goTo(200);
        expect(position.value).toEqual([10, 0, 0]);
    });

    it('end with the requested direction', () => {
        const { position, direction, move, goTo } = makeWalker();
        move.moveBySpeed(0.01, [0, 0, 0], [3, 0, 4], [0, 0, 1]);
        goTo(100);
        expect(position.value).toEqual([3, 0, 4]);
        expect(direction.value).toEqual([0, 0, -1]);
    });
});

it('a movement continues in a cloned world too', () => {
    const { world, id, position, move, goTo } = makeWalker();
    move.add([10, 0, 0], 160);
    move.add([10, 0, 10], 160);
    goTo(5);
    const copy = world.clone();
    move.stop();
    goTo(40);
    runTo(copy, 15);
    expect(copy.fetchData(Entity, PositionC).get(id)?.value).toEqual([10, 0, 4]);
    expect(copy.fetchData(Entity, DirectionC).get(id)?.value).toEqual([0, 0, -10]);
    expect(copy.fetchData(Entity, SpeedC).get(id)?.moving).toBe(true);
    expect(position.value).toEqual([4, 0, 0]);
});

it('a recycled component is reset', () => {
    const { world, id, move, speed, goTo } = makeWalker();
    move.add([10, 0, 0], 1000);
    goTo(5);
    world.destroyEntity(Entity, id);
    expect(MoveC.create()).toBe(move);
    expect(SpeedC.create()).toBe(speed);
    expect([move.isMoving, move.arr, move.startPos, speed.moving]).toEqual([false, [], [0, 0, 0], false]);
    goTo(10);
    expect(PositionC.create().value).toEqual([0, 0, 0]);
});

describe('people on a grid', () => {
    const room = ['....####....', '............', '....####....', '....####....', '............', '............'];

    it('go through the door and around the wall, and notify each listener once of their arrival and departure', () => {
        const { world, frame, addPerson, send, idAt } = makeScene(
            drawGrid([
                '........#.......',
                '........#.......',
                '........#.......',
                '................',
                '........#.......',
                '........#.......',
            ]),
        );
        const listen = world.single(ListenGrid);
        const [door, corner] = [idAt(4, 1.5), idAt(5, 0.5)];
        const notified: unknown[] = [];
        world.fetchData(ListenGrid).addModifyListener(() => notified.push({ ...listen._event, at: frame.count }));
        listen.addListen(77, door);
        listen.addListen(78, corner);
        const id = addPerson(idAt(1, 0));
        send(id, idAt(7, 0));
        runTo(world, 300);
        expect(world.fetchData(Entity, PositionC).get(id)?.value).toEqual([7, 0, 0]);
        expect(world.fetchData(Entity, LocIndexC).get(id)?.value).toBe(idAt(7, 0));
        expect(notified.filter((event) => (event as { listenId: number }).listenId === 77)).toMatchObject([
            { entryId: id, enter: true },
            { entryId: id, enter: false },
        ]);
    });

    it('go around a wall that was built after their last walk', () => {
        const { world, grid, frame, addPerson, send, idAt } = makeScene(
            drawGrid(['......', '......', '......', '......']),
        );
        const id = addPerson(idAt(0, 0));
        const passesWall = (x: number) => {
            send(id, idAt(x, 0));
            const legs = world.fetchData(Entity, MoveC).get(id)!.arr;
            const passes = legs.some(({ end }) => end[0] === 1 && end[2] === 0);
            runTo(world, frame.count + 200);
            return passes;
        };
        const before = [2.5, 0, 2.5, 0, 2.5, 0].map(passesWall);
        grid.modifyTerrainInfo(idAt(1, 0), 0);
        expect([...before, passesWall(2.5)]).toEqual([true, true, true, true, true, true, false]);
    });

    it('find the path from a desk through the door to their place in the queue', () => {
        const { world, grid, addPerson, send, idAt } = makeScene(makeGridDescription());
        const [desk, place] = [idAt(36.5, 7.5), grid.searchWithKeyValue('typeId', 'fin01_lineup')![4].terrainID];
        const listen = world.fetchData(ListenGrid);
        const [entered, left]: number[][] = [[], []];
        for (const { terrainID } of grid.list) listen.data.addListen(terrainID, terrainID);
        listen.addModifyListener(() => {
            const { listenId, enter } = listen.data._event!;
            (enter ? entered : left).push(listenId);
        });
        const student = addPerson(desk);
        send(student, place);
        runTo(world, 3000);
        const path = grid.astarPositions(desk, place, 512).map(([x, , z]) => idAt(x, z));
        expect(world.fetchData(Entity, LocIndexC).get(student)?.value).toBe(place);
        expect([idAt(30, 10.5), idAt(30, 5.5)].some((door) => path.includes(door))).toBe(true);
        expect(entered).toEqual([...new Set(entered)]);
        expect(left).toEqual([desk, ...entered.slice(0, -1)]);
        expect(entered.at(-1)).toBe(place);
    });

    /** A position outside of the grid. */
    const AWAY = [-3, 0, -3];

    it('skip steps without any observable difference', () => {
        const action = fc.record({
            at: fc.integer({ min: 1, max: 150 }),
            person: fc.nat(3),
            kind: fc.constantFrom(
                'send',
                'send',
                'send',
                'empty',
                'stop',
                'put',
                'putAway',
                'legAway',
                'destroy',
                'leg',
                'swap',
                'look',
                'listen',
            ),
            place: fc.nat(),
            inFrame: fc.boolean(),
        });
        type Action = typeof action extends fc.Arbitrary<infer T> ? T : never;
        let steps = 0;
        const play = (actions: Action[], everyStep: boolean, listensEverywhere: boolean) => {
            const { world, frame, grid, addPerson, send } = makeScene(drawGrid(room));
            const places = grid.list.map(({ terrainID }) => terrainID);
            const positions = world.fetchData(Entity, PositionC);
            const moves = world.fetchData(Entity, MoveC);
            const people = [0, 1, 2, 3].map((i) => addPerson(places[i * 5]));
            (world.fetchSys('MoveSys') as MoveSys).everyStep = everyStep;
            const seen: unknown[] = [];
            const locs = world.fetchData(Entity, LocIndexC);
            const directions = world.fetchData(Entity, DirectionC);
            const readPeople = () =>
                people.map((id) => [
                    locs.get(id)?.value,
                    [...(directions.get(id)?.value ?? [])],
                    [...(positions.get(id)?.value ?? [])],
                ]);
            const note = (what: string) => (event: object) =>
                seen.push([frame.count, what, { ...event }, readPeople()]);
            world.fetchData(Entity, SpeedC).addModifyListener(note('speed'));
            if (listensEverywhere) directions.addModifyListener(note('direction'));
            const listen = world.fetchData(ListenGrid);
            listen.addModifyListener(() => note('place')({ ...listen.data._event }));
            for (const place of listensEverywhere ? places : places.slice(20, 23)) listen.data.addListen(99, place);
            steps = 0;
            positions.addModifyListener(() => steps++);
            const pending = new Set(actions);
            const run = (inFrame: boolean) => {
                for (const next of pending) {
                    if (next.at > frame.count || next.inFrame !== inFrame) continue;
                    pending.delete(next);
                    const { person, kind, place } = next;
                    const id = people[person];
                    const move = moves.get(id);
                    const goal = places[place % places.length];
                    const [x, , z] = grid.getPositionByTerrainID(goal)!;
                    if (kind === 'look') seen.push([frame.count, readPeople()]);
                    if (kind === 'listen') listen.data.addListen(98, goal);
                    if (kind === 'destroy') world.destroyEntity(Entity, id);
                    if (!move) continue;
                    if (kind === 'send') send(id, goal);
                    if (kind === 'empty') move.arr = [];
                    if (kind === 'stop') move.stop();
                    if (kind === 'put') positions.get(id)!.value = [x, 0, z];
                    if (kind === 'putAway') positions.get(id)!.value = [...AWAY];
                    if (kind === 'legAway') move.add(AWAY, 0);
                    if (kind === 'leg') move.add([x, 0, z], (place % 40) * 17, place % 2 ? 'quadInTween' : undefined);
                    if (kind === 'swap') positions.insert(id, PositionC.create([x, 0, z]));
                }
            };
            world.registerSystem('actions', { run: () => run(true) });
            appendSystems(world, '', 'actions');
            // Runs in spans: only the last frame of each can be rendered.
            for (let until = 1; until < 300; until += 1 + (until % 7) * 6) {
                runTo(world, until);
                run(false);
                seen.push([until, readPeople()]);
            }
            return seen;
        };
        const walk: Action = { at: 1, person: 0, kind: 'send', place: 43, inFrame: false };
        fc.assert(
            fc.property(fc.array(action, { maxLength: 12 }), fc.boolean(), (actions, listensEverywhere) => {
                expect(play(actions, false, listensEverywhere)).toEqual(play(actions, true, listensEverywhere));
            }),
            { numRuns: 500, examples: [[[walk, { ...walk, kind: 'legAway' }], false]] },
        );
        const countSteps = (...how: [everyStep: boolean, listensEverywhere: boolean]) => {
            play([walk], ...how);
            return steps;
        };
        const all = countSteps(true, true);
        const notified = countSteps(false, true);
        expect(notified).toBeLessThan(all / 2);
        expect(countSteps(false, false)).toBeLessThan(notified);
    }, 60_000);
});
