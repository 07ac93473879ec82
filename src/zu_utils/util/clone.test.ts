import { expect, test } from 'vitest';
import { Component, Entity, World, writeNotify } from 'zu_utils/util/ecs';
import { anyClone, arrayClone, classClone, cloneObject, deepClone, defaultClone, mapClone, setClone } from './clone';

class Fighter extends Component {
    declare clone: () => this;
    @arrayClone skills = [1];
    @mapClone buffs = new Map([['a', 1]]);
    @setClone seen = new Set([1]);
    @deepClone stats = { hp: { now: 5 } };
    @anyClone level = 3;
    @arrayClone wounds: number[] | null = null;
    @defaultClone(null) target: object | null = {};
    name = 'old';
}
classClone(Fighter);

test('a clone has its own marked fields, and reads the others from the original', () => {
    const fighter = new Fighter();
    const clone = fighter.clone();
    clone.skills.push(2);
    clone.buffs.clear();
    clone.seen.clear();
    clone.stats.hp.now = 1;
    clone.level = 9;
    expect(fighter).toMatchObject({ skills: [1], stats: { hp: { now: 5 } }, level: 3, target: {} });
    expect([fighter.buffs.size, fighter.seen.size, clone.target, clone.wounds]).toEqual([1, 1, null, null]);
    fighter.name = 'new';
    expect([clone.name, clone instanceof Fighter]).toEqual(['new', true]);
    clone.name = 'own';
    expect(fighter.name).toBe('new');
});

test('rules of a subclass are its own', () => {
    class Boss extends Fighter {
        @arrayClone minions: number[] = [];
    }
    classClone(Boss);
    const clone = new Boss().clone();
    expect(Object.keys(clone)).toEqual(expect.arrayContaining(['skills', 'minions']));
    expect(Object.keys(new Fighter().clone())).not.toContain('minions');
});

test('cloning a component notifies no listener', () => {
    class Place extends Component {
        declare clone: () => this;
        @writeNotify @arrayClone at = [1, 2];
    }
    classClone(Place);
    const world = new World();
    world.registerComponent(Entity, Place);
    const places = world.fetchData(Entity, Place);
    places.insert(1, new Place());
    let events = 0;
    places.addModifyListener(() => events++);
    const copy = world.clone().fetchData(Entity, Place);
    expect([events, copy.get(1)?.at]).toEqual([0, [1, 2]]);
    expect(copy.get(1)?.at).not.toBe(places.get(1)?.at);
});

test('objects in arrays and maps are cloned as well', () => {
    const source = {
        list: [{ a: 1 }, null],
        numbers: [1, 2],
        map: new Map([['k', { b: 2 }]]),
        view: new Uint8Array(2),
    };
    const copy = cloneObject(source);
    expect(copy.list[0]?.a).toBe(1);
    (copy.list[0] as { a: number }).a = 9;
    (copy.map.get('k') as { b: number }).b = 9;
    copy.view[0] = 9;
    expect(source).toEqual({
        list: [{ a: 1 }, null],
        numbers: [1, 2],
        map: new Map([['k', { b: 2 }]]),
        view: new Uint8Array(2),
    });
});
