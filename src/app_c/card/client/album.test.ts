import { getMap } from 'app_a/util/cfg_map';
import { BuffCfg, CardCfg, CardLevelCfg } from 'app_b/cfg/card/card_buff.struct';
import { loadTables } from 'content/tables/files';
import { expect, test } from 'vitest';
import { albumOf } from './album';

loadTables();

const read = (group: number, num: number, level: number) => {
    const tables = [getMap(CardCfg)!, getMap(CardLevelCfg)!, getMap(BuffCfg)!] as const;
    const owned = level ? new Map([[group, { num, level }]]) : new Map();
    return albumOf(...tables, owned);
};

test('shows every card once, and as unknown until it is found', () => {
    const album = read(1010, 0, 0);
    expect(album.map(({ group }) => group)).toEqual([1010, 1020, 1030, 1040, 1050, 1060]);
    expect(album[0]).toMatchObject({ level: 0, currnum: 0, maxnum: 1 });
});

test.each([
    ['that has some pieces', 5, 2, { level: 2, currnum: 5, maxnum: 8 }],
    ['with more pieces than its last level takes', 1200, 6, { level: 5, currnum: 999, maxnum: 999 }],
])('a card %s', (_case, num, level, shown) => {
    expect(read(1010, num, level)[0]).toMatchObject(shown);
});

test('every card that pays for an event pays each time, as the album says', () => {
    const hourly = [7, 8];
    const cards = [...getMap(CardCfg)!.values()].filter(({ cardID }) => !hourly.includes(cardID));
    const buffs = cards.flatMap(({ affect }) => affect.map((id) => getMap(BuffCfg)!.get(id)!));
    const unsure = buffs.filter(({ income, probability }) => income > 0 && probability < 1);
    expect(unsure.map(({ id }) => id)).toEqual([]);
});

test('every level of a card has an effect of its own', () => {
    const effects = [...getMap(BuffCfg)!.values()].map(
        ({ id, probability, income }) => `${Math.floor(id / 10)}: ${probability}, ${income}`,
    );
    expect(new Set(effects).size).toBe(effects.length);
});
