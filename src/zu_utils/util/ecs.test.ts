import { beforeEach, expect, test, vi } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import {
    Component,
    type DestroyEvent,
    Entity,
    type Entitys,
    listenCreate,
    listenDestroy,
    listenModify,
    type ModifyEvent,
    type Multi,
    NumComponent,
    read,
    SeqDispatcher,
    type Single,
    World,
    write,
    writeNotify,
} from './ecs';

class Mood extends Component {
    @writeNotify value = 0;
    clone() {
        const copy = new Mood();
        copy.value = this.value;
        return copy;
    }
}
class Clock {
    @writeNotify frame = 0;
    name = 'clock';
    clone() {
        return Object.assign(new Clock(), { name: this.name });
    }
}
class Visitor {}

let world: World;
let trace: unknown[];
const moods = () => world.fetchData(Entity, Mood);

beforeEach(() => {
    world = new World();
    trace = [];
    world.registerComponent(Entity, Mood, 'mood');
    world.registerComponent(Entity, NumComponent);
    world.registerSingle(new Clock(), 'clock');
});

test('ids count from 1 for each kind, are not reused, and start again after 2^53', () => {
    world.registerComponent(Visitor, Mood);
    const ids = [1, 2, 3].map(() => world.createEntity(Entity));
    world.destroyEntity(Entity, 2);
    expect([...ids, world.createEntity(Entity), world.createEntity(Visitor)]).toEqual([1, 2, 3, 4, 1]);
    (world.fetchEntity(Entity) as Entitys).curIndex = 2 ** 53;
    expect(world.createEntity(Entity)).toBe(1);
});

test('a destroyed entity loses its components one by one, each readable until its own event is over', () => {
    const id = world.createEntity(Entity);
    moods().insert(id, new Mood());
    const number = NumComponent.create(7);
    world.fetchData(Entity, NumComponent).insert(id, number);
    const entitys = world.fetchData(Entity);
    entitys.addDestroyListener((event) => trace.push(['gone', event.id, entitys.has(id)]));
    moods().addDestroyListener((event) => trace.push(['mood', moods().get(event.id)?.value]));
    world.fetchData(Entity, NumComponent).addDestroyListener(() => trace.push(['number', number.value]));
    entitys.addModifyListener((event) => trace.push([event.field, moods().size()]));

    world.destroyEntity(Entity, id);
    world.destroyEntity(Entity, id);

    expect(trace).toEqual([
        ['gone', id, false],
        ['mood', 0],
        ['number', 7],
        ['destroyed', 0],
    ]);
    expect(NumComponent.create(3)).toBe(number);
});

test('every assignment notifies the listeners at once, with the new value in place', () => {
    const mood = new Mood();
    mood.value = 1;
    moods().addCreateListener(({ id }) => trace.push(['create', id]));
    moods().addModifyListener(({ id, field }) => trace.push([id, field, moods().get(id)?.value]));
    moods().insert(5, mood);
    mood.value = 2;
    mood.value = 2;
    moods().insert(5, new Mood());
    expect(trace).toEqual([
        ['create', 5],
        [5, 'value', 2],
        [5, 'value', 2],
        [5, '', 0],
    ]);
});

test('a write in a listener is processed before the next listener, and new listeners get the current event', () => {
    const clock = world.fetchData(Clock);
    clock.addModifyListener(({ field }) => {
        trace.push(['first', field]);
        if (clock.data.frame === 1) clock.data.frame = 2;
        if (clock.modifyListners.length === 2) clock.addModifyListener(() => trace.push('late'));
    });
    clock.addModifyListener(() => trace.push('second'));
    clock.data.frame = 1;
    expect(trace).toEqual([['first', 'frame'], ['first', 'frame'], 'second', 'late', 'second', 'late']);
});

test('an accessor notifies after its setter; one without getter or setter is rejected', () => {
    class Stars extends Component {
        private held = 0;
        get total() {
            return this.held;
        }
        @writeNotify
        set total(value: number) {
            this.held = Math.min(value, 5);
        }
    }
    world.registerSingle(new Stars());
    const stars = world.fetchData(Stars);
    stars.addModifyListener((event) => trace.push([event.id, event.field, stars.data.total]));
    stars.data.total = 9;
    expect(trace).toEqual([[undefined, 'total', 5]]);
    expect(() => writeNotify({}, 'x', { get: () => 1 })).toThrow('仅定义set访问器或仅定义get访问器');
});

class Rules {
    @listenModify([Entity, Mood])
    @read(Clock, [Entity, Mood])
    onMood(event: ModifyEvent, [clock, store]: [Single<Clock>, Multi<Mood>], own: World) {
        trace.push(['mood', clock.data.name, store.get(event.id)?.value, own === world]);
    }

    @listenCreate(Entity)
    @write(Clock)
    onEntity(_event: unknown, own: World, [clock]: [Single<Clock>]) {
        trace.push(['entity', own === world, clock.data.name]);
    }

    @listenDestroy([Entity, Mood])
    onGone(event: DestroyEvent, own: World) {
        trace.push(['gone', event.id, own === world]);
    }

    @read(Clock)
    @write([Entity, Mood])
    run([clock]: [Single<Clock>], [store]: [Multi<Mood>]) {
        trace.push(['run', clock.data.name, store.size()]);
    }

    setup() {
        trace.push('setup');
    }
}

test('a system receives the stores that it declares', () => {
    world.registerSystem('rules', new Rules());
    const id = world.createEntity(Entity);
    const mood = new Mood();
    moods().insert(id, mood);
    mood.value = 3;
    const dispatcher = new SeqDispatcher();
    dispatcher.build(['rules'], world);
    world.addDispatcher('frame', dispatcher);
    world.run('frame');
    moods().destroy(id);
    expect(trace).toEqual([
        'setup',
        ['entity', true, 'clock'],
        ['mood', 'clock', 3, true],
        ['run', 'clock', 1],
        ['gone', id, true],
    ]);
});

test('a listener that a subclass declares again replaces the inherited one', () => {
    class Base {
        @listenModify(Clock) first() {
            trace.push('first');
        }
        @listenModify(Clock) second() {
            trace.push('second');
        }
    }
    class Special extends Base {
        @listenModify(Clock) third() {
            trace.push('third');
        }
        @listenModify(Clock) override first() {
            trace.push('other first');
        }
    }
    world.registerSystem('special', new Special());
    world.registerSystem('base', new Base());
    world.single(Clock).frame = 1;
    expect(trace).toEqual(['other first', 'second', 'third', 'first', 'second']);
});

test('a cloned world is independent of the original', () => {
    class Counter {
        count = 0;
        @listenModify([Entity, Mood]) on() {
            this.count++;
        }
        run() {}
        clone() {
            return new Counter();
        }
    }
    const [old, id] = [new Counter(), world.createEntity(Entity)];
    world.registerSystem('counter', old);
    const dispatcher = new SeqDispatcher();
    dispatcher.build(['counter'], world);
    world.addDispatcher('frame', dispatcher);
    moods().insert(id, new Mood());

    const copy = world.clone();
    const twin = copy.fetchData(Entity, Mood).get(id) as Mood;
    twin.value = 4;

    expect(moods().get(id)?.value).toBe(0);
    expect([old.count, (copy.fetchSys('counter') as Counter).count]).toEqual([0, 1]);
    expect(copy.createEntity(Entity)).toBe(id + 1);
    expect(copy.fetchByKey('mood')).toBe(copy.fetchComponent(Entity, Mood));
    world.registerSystem('rules', new Rules());
    dispatcher.build(['rules'], world);
    expect(() => world.clone()).toThrow('system is not exist!, name: rules');
});

test('errors name the missing store, entity or system', () => {
    class Unknown extends Component {}
    class NeedsUnknown {
        @read(Unknown) run(_reads: [Single<Unknown>]) {}
    }
    const cause = new Error('there is no store for Unknown');
    const missing = new Error('fetchData fail, 组件、单例、或实体不存在!!!', { cause });
    expect(world.fetchComponent(Entity, Unknown)).toBeUndefined();
    expect(() => world.fetchData(Unknown)).toThrow(missing);
    expect(() => world.registerSystem('x', new NeedsUnknown())).toThrow(missing);
    expect(() => world.createEntity(Visitor)).toThrow('createEntity fail, Entity is not exsit: ');
    expect(() => world.run('none')).toThrow('run fail, dispach is not exist, namenone');
    expect(() => new SeqDispatcher().build(['none'], world)).toThrow('system is not exist!, name: none');
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const dispatchers = [new SeqDispatcher(), new SeqDispatcher()];
    for (const dispatcher of dispatchers) world.addDispatcher('a', dispatcher);
    expect(warn).toHaveBeenCalledWith('Build dispatch repeatedly, name:a');
    expect(world.getDispatcher('a')).toBe(dispatchers[1]);
});

test('more than 256 component classes have separate stores', () => {
    const classes = Array.from({ length: 300 }, () => class extends Component {});
    for (const one of classes) world.registerComponent(Entity, one);
    const stores = new Set(classes.map((one) => world.fetchComponent(Entity, one)));
    expect(stores.size).toBe(300);
    expect(moods().cTy).toBe(Mood);
});

test('a number component is decoded as it was encoded', () => {
    for (const [value, size] of [
        [7, 1],
        [0.5, 9],
        [0, 1],
    ]) {
        const buffer = NumComponent.create(value).bonEncode(new BonBuffer());
        expect(buffer.getBuffer()).toHaveLength(size);
        expect(NumComponent.bonDeCode(buffer).value).toBe(value);
    }
});
