import { beforeEach, describe, expect, it, vi } from 'vitest';
import { BehaviorLib, FrameTime } from 'zu_common/scene/single/global';
import { BehaviorSys } from 'zu_common/scene/system/behavior_sys';
import { calcRun, init, initBehavior } from 'zu_common/scene/util/init_util';
import { Calc } from 'zu_common/util/calc';
import { Rand } from 'zu_utils/math/rand';
import { Component, Entity, writeNotify } from 'zu_utils/util/ecs';
import { BehaviorC, type BehaviorNodeCfg, BehaviorTree } from './behavior';
import { done, sideEffects } from './behavior.fixture';

class MoodC extends Component {
    @writeNotify value = 0;
}
class Bell {
    @writeNotify rings = 0;
}

const say = (name: string, ...answers: unknown[]): BehaviorNodeCfg => ({
    class: 'SayNode@zu_common/scene/component/behavior.fixture',
    name,
    answers: answers.length > 0 ? answers : [true],
});
const wait = (ms: number, end = true) => ({ wait: ms, end });
const node = (kind: string, ...children: BehaviorNodeCfg[]): BehaviorNodeCfg => ({
    class: kind,
    children,
    child: children[0],
});
/** Last step of a loop: waits so long that no second pass begins. */
const stay = say('stay', wait(1e9));

async function makeWorld(cfgs: Record<string, BehaviorNodeCfg>) {
    const world = init();
    world.registerComponent(Entity, BehaviorC, 'behavior');
    world.registerComponent(Entity, MoodC, 'mood');
    world.registerSingle(new Bell(), 'bell');
    initBehavior(world, new BehaviorSys(['mood', 'bell']));
    const lib = world.single(BehaviorLib);
    for (const [name, cfg] of Object.entries(cfgs)) {
        const tree = new BehaviorTree();
        await tree.init(null, null, cfg);
        lib.map.set(name, tree);
    }
    const frame = world.single(FrameTime);
    const behaviors = world.fetchData(Entity, BehaviorC);
    return {
        world,
        frame,
        bell: world.single(Bell),
        moods: world.fetchData(Entity, MoodC),
        goTo(count: number) {
            frame.maxCount = count;
            calcRun(world);
        },
        live(behavior?: string) {
            const id = world.createEntity(Entity);
            behaviors.insert(id, BehaviorC.create());
            world.fetchData(Entity, MoodC).insert(id, new MoodC());
            if (behavior) behaviors.get(id)!.value = behavior;
            return { id, behavior: behaviors.get(id)! };
        },
    };
}

/** Runs one behaviour for the given number of frames and returns the log of its actions. */
async function act(cfg: BehaviorNodeCfg, frames = 200) {
    const { live, goTo } = await makeWorld({ only: cfg });
    live('only');
    goTo(frames);
    return done.join(' ');
}

beforeEach(() => {
    done.length = 0;
    for (const name of Object.keys(sideEffects)) delete sideEffects[name];
});

describe('a behaviour tree', () => {
    it('starts six frames after its behaviour was written', async () => {
        const { frame, live, goTo } = await makeWorld({ a: say('a') });
        frame.count = 100;
        live('a');
        goTo(105);
        expect(done).toEqual([]);
        goTo(106);
        expect(done).toEqual(['a']);
    });

    it('is aborted when another behaviour or undefined is written', async () => {
        const { live, goTo } = await makeWorld({ a: say('a', wait(1e6)), b: say('b', wait(1e6)) });
        const { behavior } = live('a');
        goTo(10);
        behavior.value = 'b';
        goTo(20);
        behavior.value = undefined;
        goTo(30);
        expect(done).toEqual(['a', 'a aborted', 'b', 'b aborted']);
        expect(behavior.tree).toBeUndefined();
    });

    it('never runs at the same time as another one of its entity', async () => {
        const rounds = { class: 'LoopNode', child: node('AndNode', say('step'), say('rest', wait(160))) };
        const { live, goTo } = await makeWorld({ rounds });
        const { behavior } = live('rounds');
        behavior.value = 'rounds';
        goTo(3);
        behavior.value = 'rounds';
        goTo(10);
        expect(done).toEqual(['step', 'rest']);

        // The action itself starts the behaviour again.
        sideEffects.step = () => {
            delete sideEffects.step;
            behavior.value = 'rounds';
        };
        goTo(26);
        expect(done.slice(2)).toEqual(['step', 'step', 'rest']);
    });

    it('wakes when its own component or a watched single changes', async () => {
        const watching = { ...say('watch', wait(1e9)), keys: ['mood', 'bell'] };
        const tree = { class: 'LoopNode', child: watching };
        const { bell, moods, live, goTo } = await makeWorld({ tree });
        const people = [live('tree'), live('tree')];
        goTo(10);
        moods.get(people[0].id)!.value = 5;
        expect(done).toHaveLength(3);
        bell.rings++;
        expect(done).toHaveLength(5);
    });

    it('is not woken again by what it writes while waking', async () => {
        const tree = { class: 'LoopNode', child: { ...say('watch', wait(1e9)), keys: ['bell'] } };
        const { bell, live, goTo } = await makeWorld({ tree });
        live('tree');
        goTo(10);
        sideEffects['watch woken'] = () => {
            delete sideEffects['watch woken'];
            bell.rings++;
        };
        bell.rings++;
        expect(done).toEqual(['watch', 'watch']);
    });

    it('wakes once per event, also if it ends another tree meanwhile', async () => {
        const watch = (name: string) => ({ class: 'LoopNode', child: { ...say(name, wait(1e9)), keys: ['bell'] } });
        const { bell, live, goTo } = await makeWorld({ a: watch('a'), b: watch('b'), c: watch('c') });
        live('a');
        const { behavior } = live('b');
        live('c');
        goTo(10);
        done.length = 0;
        sideEffects['a woken'] = () => {
            behavior.value = undefined;
        };
        bell.rings++;
        expect(done).toEqual(['b aborted', 'a', 'c']);
    });

    it('ends an action whose condition no longer holds with false', async () => {
        const rain = say('rain', wait(160));
        const tree = node('OrNode', { ...rain, preCondition: { class: 'CountNode', value: 1 } }, say('shelter'));
        expect(await act({ class: 'LoopNode', child: node('AndNode', tree, stay) })).toBe('rain shelter stay');
    });

    it('stops when it throws, and the others continue', async () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const { live, goTo, frame } = await makeWorld({
            mad: { class: 'LoopNode', child: say('mad') },
            sane: { class: 'LoopNode', child: say('sane', wait(160)) },
        });
        const { behavior } = live('mad');
        live('sane');
        goTo(30);
        expect(done.join(' ')).toBe('mad mad mad mad sane sane sane');
        expect(frame.running).toBe(false);
        expect(errors.mock.calls[0].join(' ')).toContain('Endless loop!!!');
        behavior.value = 'sane';
        goTo(36);
        expect(done.at(-1)).toBe('sane');
        errors.mockRestore();
    });

    it('can wake together with any number of others, but not itself in an endless loop', async () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const { live, goTo } = await makeWorld({
            mad: { class: 'LoopNode', child: { class: 'SleepNode', value: 0 } },
            sane: node('AndNode', { class: 'SleepNode', value: 160 }, say('up')),
        });
        for (let i = 0; i < 10_001; i++) live('sane');
        live('mad');
        goTo(16);
        expect(done).toHaveLength(10_001);
        expect(errors.mock.calls.map((call) => call.join(' '))).toEqual([expect.stringContaining('without end')]);
        errors.mockRestore();
    });

    it('builds `postPosition` only once for both results', async () => {
        const tree = new BehaviorTree();
        await tree.init(null, null, { class: 'NotNode', postPosition: { class: 'SleepNode', value: 16 } });
        expect(tree.args).toHaveLength(1);
    });

    it('releases its timers and events when its entity is destroyed, even before it has started', async () => {
        const { world, bell, live, goTo } = await makeWorld({ a: { ...say('a', wait(160)), keys: ['bell'] } });
        const first = live('a');
        goTo(10);
        world.destroyEntity(Entity, first.id);
        world.destroyEntity(Entity, live('a').id);
        bell.rings++;
        goTo(40);
        expect(done).toEqual(['a']);
        expect((world.fetchSys('BehaviorSys') as BehaviorSys).heap.empty()).toBe(true);
    });

    it('returns the path of the states around its running action', async () => {
        const inner = { ...node('StateNode', { ...say('sleep', wait(1e6)), name: 'sleep' }), name: 'home' };
        const { live, goTo } = await makeWorld({ a: node('StateNode', inner) });
        const { behavior } = live('a');
        goTo(10);
        expect(behavior.tree?.getState()).toBe('home::sleep');
    });
});

describe('nodes', () => {
    const yes = say('yes');
    const no = say('no', false);
    const later = (end: boolean) => say(`later${end}`, wait(160, end));
    const after = (cfg: BehaviorNodeCfg) => ({
        ...cfg,
        truePostPosition: say('=true'),
        falsePostPosition: say('=false'),
    });

    it.each<[string, BehaviorNodeCfg, string]>([
        ['OrNode stops at the first true', node('OrNode', no, yes, yes), 'no yes =true'],
        ['OrNode fails when all do', node('OrNode', no, no), 'no no =false'],
        ['OrNode continues after a wait', node('OrNode', later(false), yes, yes), 'laterfalse yes =true'],
        ['AndNode stops at the first false', node('AndNode', yes, no, yes), 'yes no =false'],
        ['AndNode continues after a wait', node('AndNode', yes, later(true), no), 'yes latertrue no =false'],
        [
            'AllNode enters all, and one failure is enough',
            node('AllNode', no, later(true), yes),
            'no latertrue yes =false',
        ],
        ['AllNode succeeds when none fails', node('AllNode', yes, yes), 'yes yes =true'],
        ['AllNode with "all"', { ...node('AllNode', yes, no), success: 'all', fail: 'all' }, 'yes no =false'],
        ['AllNode with a higher limit', { ...node('AllNode', yes, no, no), fail: 3 }, 'yes no no =true'],
        ['NotNode', node('NotNode', later(true)), 'latertrue =false'],
        ['ForceNode', { ...node('ForceNode', no), value: true }, 'no =true'],
        [
            'LoopNode ends with its break',
            { ...node('LoopNode', say('x', true, true, false)), breakType: false },
            'x x x =false',
        ],
        [
            'LoopNode may wait any number of times',
            { ...node('LoopNode', say('x', true, wait(16), true, wait(16), true, true, false)), breakType: false },
            'x x x x x x x =false',
        ],
        [
            'StateNode jumps and ends with the last state',
            node('StateNode', node('AndNode', yes, { class: 'StateJumpNode', value: 2 }), no),
            'yes no =false',
        ],
        [
            'StateNode jumps by name, also after a wait',
            node('StateNode', node('AndNode', later(true), { class: 'StateJumpNode', value: 'no' }), yes, no),
            'latertrue no =false',
        ],
        ['RandAllNode', node('RandAllNode', later(true), later(true)), 'latertrue latertrue =true'],
        ['RandAndNode', node('RandAndNode', later(false), later(false)), 'laterfalse =false'],
        ['RandOrNode', node('RandOrNode', later(false), later(false)), 'laterfalse laterfalse =false'],
        ['RandOneNode', node('RandOneNode', yes, yes), 'yes =true'],
        ['WeightNode', node('WeightNode', { ...no, weight: 0 }, { ...yes, weight: 1e9 }), 'yes =true'],
        ['WeightNode, its first', node('WeightNode', { ...yes, weight: 1e9 }, { ...no, weight: 0 }), 'yes =true'],
        ['FuncNode', { class: 'AndNode', children: [{ class: 'FuncNode', funcName: 'abs' }, no] }, 'no =false'],
        ['a post node for both results', { ...no, postPosition: yes }, 'no yes'],
    ])('%s', async (_name, cfg, expected) => {
        const isPlain = 'postPosition' in cfg;
        expect(await act(isPlain ? cfg : after(cfg))).toBe(expected);
    });

    it('CountNode is true `value` times, and again whenever its loop is entered', async () => {
        const counted = { ...say('x'), preCondition: { class: 'CountNode', value: 2 } };
        const inner = { ...node('LoopNode', counted), breakType: false };
        const outer = { class: 'LoopNode', child: node('OrNode', inner, say('pause', wait(320))) };
        expect(await act(outer, 40)).toBe('x x pause x x pause');
    });

    it('CooldownNode and FlowControlNode count simulated time', async () => {
        const everyFrame = (condition: BehaviorNodeCfg) => ({
            class: 'LoopNode',
            child: node('AllNode', { ...say('x'), preCondition: condition }, { class: 'SleepNode', value: 16 }),
        });
        const { frame, live, goTo } = await makeWorld({
            cool: everyFrame({ class: 'CooldownNode', value: 160 }),
            flow: everyFrame({ class: 'FlowControlNode', frequency: 1000, max: 2 }),
        });
        const at: number[] = [];
        sideEffects.x = () => at.push(frame.count);
        live('cool');
        goTo(40);
        expect(at).toEqual([6, 16, 26, 36]);
        at.length = 0;
        const { behavior } = live('flow');
        frame.count = 400;
        goTo(470);
        behavior.value = undefined;
        expect(at.filter((count) => count > 400).length).toBeGreaterThan(3);
    });

    it('SleepNode waits for `value` milliseconds, or between `min` and `max`', async () => {
        const { world, frame, live, goTo } = await makeWorld({
            a: node('AndNode', { class: 'SleepNode', value: 3000 }, say('up')),
            b: node('AndNode', { class: 'SleepNode', min: 160, max: 320 }, say('up')),
        });
        world.single(Calc).rand = new Rand(7);
        const at: number[] = [];
        sideEffects.up = () => at.push(frame.count);
        live('a');
        for (let i = 0; i < 20; i++) live('b');
        goTo(300);
        expect(at.pop()).toBe(6 + Math.ceil(3000 / 16));
        expect(Math.min(...at)).toBeGreaterThanOrEqual(16);
        expect(Math.max(...at)).toBeLessThanOrEqual(26);
        expect(new Set(at).size).toBeGreaterThan(3);
    });
});
