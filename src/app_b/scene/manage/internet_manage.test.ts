import { expect, test } from 'vitest';
import { type CardEffect, type EffectName, InternetManage, initCard } from './internet_manage';

const teacher = (aggressivity: number, blood: number) => ({ ...initCard(), aggressivity, blood });
const meet = (func: EffectName, attack: number, health: number) => {
    const ene = { ...initCard(), id: 1014, rounds: 3, equip: 'ruler', func };
    const effect: CardEffect = {
        curr: teacher(attack, health),
        ene,
        idx: [1, 2],
        limit: [],
        moveNum: 9,
        stuNum: 1,
        buffValue: [],
    };
    return InternetManage[func](effect as never) as CardEffect;
};

test.each<[EffectName, attack: number, health: number, after: [number, number], shown: number[]]>([
    ['bread', 3, 2, [3, 4], [0, 2]],
    ['bread', 3, 12, [3, 13], [0, 2]],
    ['bento', 3, 2, [3, 7], [0, 5]],
    ['addBlood', 3, 2, [3, 5], [0, 3]],
    ['pointer', 1, 9, [2, 9], [1, 1]],
    ['ferule', 8, 9, [10, 9], [1, 2]],
    ['burrow', 3, 2, [3, 1], [3, 2]],
    ['virus', 1, 9, [1, 9], [3, 0]],
    ['mould', 8, 9, [6, 9], [3, 2]],
    ['tunnel', 3, 9, [3, 9], []],
])('%s of a teacher with %i attack and %i health', (func, attack, health, after, shown) => {
    const { curr, buffValue } = meet(func, attack, health);
    expect([[curr.aggressivity, curr.blood], buffValue]).toEqual([after, shown]);
});

test('cards change moves, students, equipment and what lasts', () => {
    expect([meet('reduceMove', 3, 9).moveNum, meet('addMove', 3, 9).moveNum, meet('addStu', 3, 9).stuNum]).toEqual([
        7, 10, 2,
    ]);
    expect(meet('pointer', 3, 9).curr.equip).toBe('ruler');
    expect(meet('virus', 1, 9).limit).toEqual([{ cell: [1, 2], left: 3, id: 1014, attack: 0 }]);
});

test('a duel goes on until one of them falls', () => {
    const enemy = teacher(2, 7);
    expect([InternetManage.attack(teacher(3, 13), enemy).blood, enemy.blood]).toEqual([9, -2]);
    expect(InternetManage.attack(teacher(1, 3), teacher(5, 9)).blood).toBe(0);
});
