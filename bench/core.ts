import { BonBuffer } from 'zu_utils/serialization/bon';
import { arr, Bool, F32, map, record, Str, U32 } from 'zu_utils/serialization/record';
import { Component, Entity, Notify, World, writeNotify } from 'zu_utils/util/ecs';
import { measure, measureBy } from '../tools/bench/measure';

const WRITES = 10_000_000;
const KINDS = 30;

/** Returns several component classes, as the game writes to many. Writes to a single class would be faster. */
function classesOfComponents() {
    return Array.from({ length: KINDS }, () => {
        class Place extends Component {
            @writeNotify value = 0;
        }
        return Place;
    });
}

function secondsFor(listeners: number): number {
    const world = new World();
    let heard = 0;
    const listen = () => {
        heard++;
    };
    const components = classesOfComponents().map((Place) => {
        world.registerComponent(Entity, Place);
        const store = world.fetchData(Entity, Place);
        for (let i = 0; i < listeners; i++) store.addModifyListener(listen);
        const component = new Place();
        store.insert(1, component);
        return component;
    });
    const start = performance.now();
    for (let i = 0; i < WRITES; i++) components[i % KINDS].value = i;
    const seconds = (performance.now() - start) / 1000;
    if (heard !== WRITES * listeners) throw new Error(`${heard} events were notified`);
    return Number(seconds.toFixed(3));
}

measureBy('ten million notifying writes', () => ({
    'seconds with one listener': secondsFor(1),
    'seconds without a listener': secondsFor(0),
}));

measureBy('an event without listeners', () => {
    const store = new Notify();
    const events = 10_000_000;
    for (let i = 0; i < 100_000; i++) store.modifyEvent(i, 'value');
    const before = process.memoryUsage().heapUsed;
    for (let i = 0; i < events; i++) store.modifyEvent(i, 'value');
    return { 'bytes each': Number(((process.memoryUsage().heapUsed - before) / events).toFixed(2)) };
});

const numbers = Object.fromEntries(Array.from({ length: 20 }, (_, i) => [`number${i}`, U32]));
const texts = Object.fromEntries(Array.from({ length: 10 }, (_, i) => [`text${i}`, Str]));
const others = {
    a: Bool,
    b: Bool,
    c: Bool,
    d: F32,
    e: F32,
    f: arr(U32),
    g: arr(Str),
    h: map(Str, U32),
    i: U32,
    j: Str,
};
const Forty = record('bench/core.Forty', {}, { ...numbers, ...texts, ...others });
const forty = new Forty({
    ...Object.fromEntries(Object.keys(numbers).map((name, i) => [name, 7 ** (i % 11)])),
    ...Object.fromEntries(Object.keys(texts).map((name, i) => [name, i % 3 ? `cla0${i}_desk01` : '希望小学'])),
    ...{ a: true, b: false, c: true, d: 0.5, e: 1, f: [1, 2, 3], g: ['a', 'b'], h: new Map([['x', 1]]), i: 5, j: '' },
});
const buffer = new BonBuffer();

measure('a record of forty fields, written and read back', () => {
    buffer.clear();
    forty.bonEncode(buffer);
    Forty.bonDecode(buffer);
});
