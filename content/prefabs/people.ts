import { staffLooks } from 'content/pictures/staff';
import { type Node, type Prefab, prefab } from './rows';

/** Position of each effect on a character: over the head, in the hands, on the desk, around the body. */
export const effectSpots: Record<string, [number, number, number]> = {
    eff_money: [0, 1.8, 0],
    eff_biaoqing: [0, 1.8, 0],
    // Higher than `eff_biaoqing`: characters who ask for a facility show both.
    eff_tishi: [0, 2.25, 0],
    eff_dianji: [0, 1.8, 0],
    eff_dianji_kaixin: [0, 1.8, 0],
    eff_dianji_jingkong: [0, 1.8, 0],
    eff_dianji_fennu: [0, 1.8, 0],
    eff_bar01: [0, 1.8, 0],
    eff_shuijiao: [0, 1.5, 0],
    eff_jingxing: [0, 1.5, 0],
    eff_food: [0, 0.6, 0.4],
    eff_book01: [0, 0, 0.66],
    eff_book02: [0, 0, 0.66],
    eff_shine: [0, 0.8, 0],
    eff_cook: [0, 0.9, 0.5],
    eff_songqian: [0, 0, 0],
};

const studentEffects = Object.keys(effectSpots).filter((name) => name !== 'eff_cook' && name !== 'eff_songqian');
const staffEffects = ['eff_biaoqing', 'eff_tishi', 'eff_shine', 'eff_bar01', 'eff_money'];

interface Person {
    id: string;
    model: string;
    npcType: number;
    effects: string[];
}

const range = (length: number) => Array.from({ length }, (_, i) => String(i + 1).padStart(2, '0'));

/** Character types of the teacher models that aren't teachers: two parents, and the supervisor. */
const teacherTypes: Record<string, number> = { '02': 13, '03': 13, '09': 8 };

const COOK = 4;
/** Character types of cooks, clerks and teachers, by the first digit of the id in the staff tables. */
const hiredTypes: Record<string, number> = { 7: COOK, 8: 6, 9: 3 };
/** Prefix of the prefabs of candidates. The id in the staff tables follows it, and saves contain these names. */
export const HIRED = 'p_mod_hired';

export const people: Person[] = [
    ...range(14).map((n) => ({
        id: `p_mod_student${n}`,
        model: `mod_student${n}`,
        npcType: 2,
        effects: studentEffects,
    })),
    ...range(9).map((n) => ({
        id: `p_mod_teacher${n}`,
        model: `mod_teacher${n}`,
        npcType: teacherTypes[n] ?? 3,
        effects: staffEffects,
    })),
    { id: 'p_mod_chef01', model: 'mod_cook01', npcType: 4, effects: [...staffEffects, 'eff_cook'] },
    { id: 'p_mod_accountant01', model: 'mod_accountant01', npcType: 6, effects: staffEffects },
    { id: 'p_mod_manager01', model: 'mod_manager01', npcType: 7, effects: staffEffects },
    { id: 'p_mod_chef02', model: 'mod_cook02', npcType: 12, effects: [...staffEffects, 'eff_cook'] },
    ...Object.keys(staffLooks).map((id) => ({
        id: HIRED + id,
        model: `mod_hired${id}`,
        npcType: hiredTypes[id[0]],
        effects: hiredTypes[id[0]] === COOK ? [...staffEffects, 'eff_cook'] : staffEffects,
    })),
    { id: 'p_mod_money', model: 'mod_secretary01', npcType: 10, effects: [...staffEffects, 'eff_songqian'] },
];

export const allPeoplePrefabs = (): Prefab[] =>
    people.map(({ id, model, npcType, effects }) =>
        prefab(id, { npcType: String(npcType) }, [
            { name: model, pid: model },
            { name: 'npc_shadow', pid: 'npc_shadow' },
            ...effects.map((name): Node => ({ name, at: effectSpots[name] })),
        ]),
    );
