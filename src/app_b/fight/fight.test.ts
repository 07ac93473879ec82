/*
 * Plays whole battles and compares hit points, log lines and recorded buff phases with figures
 * worked out in advance. `Battle` builds a world with its own small tables and drives the frames
 * and the first round by hand. The buff tests share `wear` and the effect "note", which turns the
 * life of a buff into a string such as "up1 fire3". The last group instead goes through
 * `fightrInit` and `addFight`, with loaded tables and a fake clock.
 */
import { loadTables } from 'content/tables/files';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AddCmd, FrameTime } from 'zu_common/scene/single/global';
import { calcRun } from 'zu_common/scene/util/init_util';
import { Calc } from 'zu_common/util/calc';
import { Rand } from 'zu_utils/math/rand';
import { type Class, type Component, Entity, type World } from 'zu_utils/util/ecs';
import { type Buff, BuffActionType, type BuffRow } from './component/buff';
import { CombatDataC, type FighterEntry, HpC } from './component/fight_c';
import { RoundCountC } from './component/round';
import { ActionState } from './component/skill_con';
import { addFight, FighterBase, fightrInit, initRoundFight } from './fight_init';
import { Ext, ExtSkill } from './single/base_s';
import { BuffLib, SkillLib } from './single/global';
import { GlobalRound, RoundFighter } from './single/round';
import { Log } from './util/fight_log';
import { BuffModel } from './xls/buff/buff.struct';
import { SkillModel } from './xls/skill/skill.struct';

// Reads the clock that the fake timers control.
vi.mock('zu_utils/lang/time', () => ({ now: () => Date.now() }));

const { fight_creat, select_before } = ActionState;

interface Rows {
    skills?: Partial<SkillModel>[];
    buffs?: Partial<BuffRow>[];
}

/** Battle with its own tables. The ids of the fighters are their positions in the list, from 1. */
class Battle {
    readonly world: World = initRoundFight();
    /** Calls of the effect "note": the phase of the buff, and the round of its holder. */
    readonly notes: string[] = [];
    private readonly frame = this.get(FrameTime);

    /**
     * Fighters exist when the constructor returns, but skills triggered by their creation are
     * resolved in the first frame, so tests can still change hit points or rules before `run(1)`.
     * The command that adds the fighters comes last, when seed, tables and effects are in place.
     */
    constructor(fighters: Partial<FighterEntry>[], { skills = [], buffs = [] }: Rows = {}) {
        Log.log.clear();
        this.get(Calc).rand = new Rand(7);
        // New maps replace those that `initRoundFight` assigned, so the tables behind them stay
        // unchanged.
        this.get(SkillLib).map = new Map(skills.map((row, i) => [i + 1, new SkillModel({ id: i + 1, ...row })]));
        this.get(BuffLib).map = new Map(buffs.map((row, i) => [i + 1, new BuffModel({ id: i + 1, ...row })]));
        Object.assign(this.get(Ext), {
            note: (_buff: Buff, holder: number, _type: string, _args: number, phase: BuffActionType) =>
                this.notes.push(`${BuffActionType[phase]}${this.of(holder, RoundCountC).value}`),
        });
        // The defaults stand before the spread, so a row can override them. Without a `camp`, each
        // fighter is a camp of its own.
        this.get(AddCmd).value = fighters.map((fighter, i) => ({ camp: i + 1, name: 'AB'[i], skills: [], ...fighter }));
    }

    get<T extends object>(Single: Class<T>): T {
        return this.world.single(Single);
    }

    of<T extends Component>(fighter: number, Kind: Class<T>): T {
        return this.world.fetchData(Entity, Kind).get(fighter) as T;
    }

    hp(fighter: number) {
        return this.of(fighter, HpC).value;
    }

    run(frames: number) {
        this.frame.maxCount = this.frame.count + frames;
        calcRun(this.world);
        return this;
    }

    begin() {
        this.get(GlobalRound).count++;
        return this;
    }

    /** Runs until a round has begun. Round 15 ends the battle. */
    until(round: number) {
        // The extra frame lets skills cast at creation take effect before round 1. Later calls go
        // on from the round reached.
        if (this.get(GlobalRound).count === 0) this.run(1).begin();
        // Stops on the frame in which the round begins, so `until(4)` has played rounds 1 to 3.
        // The limit turns a round that isn't reached into an error instead of an endless loop.
        for (let i = 0; this.get(GlobalRound).count < round; i++) {
            if (i > 10_000) throw new Error(`round ${round} never comes`);
            this.run(1);
        }
        return this;
    }
}

/**
 * The expected figures fit a maximum of defense × troops / 3 hit points: 100 × 30 / 3 = 1000 here,
 * and 50 × 60 / 3 = 1000 for `b`.
 */
const a = { attack: 100, defense: 100, troops: 30 };
const b = { attack: 50, defense: 50, troops: 60 };

describe('rounds', () => {
    it('two fighters strike in turn until one falls, and nobody acts after the last round', () => {
        const battle = new Battle([a, b]).until(15).run(100);
        // B strikes first, so it lands 11 blows before it falls in round 11: 1000 - 11 × 45 = 505.
        // The 100 further frames change nothing.
        expect([battle.hp(1), battle.hp(2), battle.get(GlobalRound).count]).toEqual([505, 0, 15]);
        expect(Log.log.get(1)).toEqual([
            '【B】对【A】进行普攻,伤害值【45】点,剩余血量【955】',
            '【A】对【B】进行普攻,伤害值【95】点,剩余血量【905】',
        ]);
        // Ten blows of 95 leave 50 points; the eleventh takes them, and the remainder stops at 0.
        expect(Log.log.get(11)?.[1]).toBe('【A】对【B】进行普攻,伤害值【95】点,剩余血量【0】,目标死亡;');
        expect([12, 13, 14, 15].map((round) => Log.log.get(round))).toEqual([[], [], [], undefined]);
    });

    it('a turn takes six frames and a new round one', () => {
        const battle = new Battle([a, b]).run(1).begin();
        const turns = Array.from({ length: 20 }, () => battle.run(1).get(RoundFighter).value);
        // Keeps the frames at which a different fighter gets the turn; frames without a fighter
        // are falsy and drop out. Two turns of six frames plus one for the new round make 13, so
        // the turns of the second round start at 13 and 19.
        expect(turns.map((fighter, i) => (fighter && turns[i - 1] !== fighter ? i : -1)).filter((i) => i >= 0)).toEqual(
            [0, 6, 13, 19],
        );
        // The lone fighter has no attributes and takes up no frames, so each of the 14 frames
        // begins a round: 1 + 14 = 15.
        expect(new Battle([{}]).run(1).begin().run(14).get(GlobalRound).count).toBe(15);
    });
});

describe('skills', () => {
    const cast = { skills: [1] };

    it.each<[what: string, skill: Partial<SkillModel>, struck: number[]]>([
        ['the weakest enemy', { targetType: 'enemyMinHp' }, [3]],
        ['the strongest enemy', { targetType: 'enemyMaxHp' }, [5]],
        ['the first two', { targetType: 'enemyN', targetTypeArgs: 2 }, [3, 4]],
        ['the own side', { targetType: 'ownSideAll' }, [1, 2]],
        ['its friends', { targetType: 'friendAll' }, [2]],
        ['itself', { targetType: 'self' }, [1]],
        ['nobody before the first attack, if the row has no target type', {}, []],
        ['nobody, if the target type is unknown', { targetType: 'moon' }, []],
        [
            'who is weak enough',
            { targetType: 'enemyAll', takeCondition_1: 'hp_less', takeCondition_value_1: 0.5 },
            [3, 4],
        ],
        [
            'who has lost enough',
            { targetType: 'enemyAll', takeCondition_1: 'hp_lost', takeCondition_value_1: -0.7 },
            [3, 4],
        ],
    ])('strikes %s', (_what, skill, struck) => {
        const enemy = { ...a, camp: 2 };
        const team = [{ ...a, ...cast }, { ...a, camp: 1 }, enemy, enemy, enemy];
        // Buff 1 kills whoever is hit, so a fighter with 0 points was struck. Fighters 1 and 2
        // form one camp, 3 to 5 the other.
        const battle = new Battle(team, {
            skills: [{ skillCastPriority: fight_creat, beHitBuffID: [1], ...skill }],
            buffs: [{ upEffectFunc: 'kill' }],
        });
        // Leaves 300 of 1000 points, which is below the share of 0.5 and a loss of exactly 0.7, so
        // both conditions include 3 and 4. They tie as the weakest, and the first one is expected.
        for (const fighter of [3, 4]) battle.of(fighter, HpC).value = 300;
        battle.run(1);
        expect([1, 2, 3, 4, 5].filter((fighter) => battle.hp(fighter) === 0)).toEqual(struck);
    });

    it('is cast as often as its row allows', () => {
        const limited = { skillCastPriority: select_before, castBuffID: [1], castConditionMax: 2 };
        const buffs = [{ upEffectFunc: 'note' }];
        expect(new Battle([a, { ...b, ...cast }], { skills: [limited], buffs }).until(15).notes.length).toBe(2);
        const team = [a, { ...b, troops: 900, ...cast }];
        // A `castConditionMax` of 0 becomes `UNLIMITED` in `Skill`, so the release rate alone
        // limits the casts. A rate of 0 counts as no restriction, while 1 yields no cast with the
        // fixed seed.
        const rates = [0, 1, 101].map((releaseRate) => {
            const skills = [{ ...limited, castConditionMax: 0, releaseRate }];
            return new Battle(team, { skills, buffs }).until(15).notes.length;
        });
        // In its first turn, the fighter has no target yet, since it hasn't attacked.
        expect(rates).toEqual([13, 0, 13]);
    });

    it('without a target type strikes the enemy that the fighter attacks, and chooses no new one', () => {
        const skills = [{ skillCastPriority: select_before, beHitBuffID: [1] }];
        const buffs = [{ upEffectFunc: 'kill' }];
        const team = [
            { ...b, ...cast },
            { ...a, camp: 2 },
            { ...a, camp: 2 },
        ];
        const battle = new Battle(team, { skills, buffs });
        // The blow of round 1 gives the fighter its enemy, which the skill kills in round 2. The
        // blow that follows picks the other, which the skill kills in round 3.
        const fallen = [2, 3, 4].map((round) => {
            battle.until(round);
            return [2, 3].filter((fighter) => battle.hp(fighter) === 0).length;
        });
        expect(fallen).toEqual([0, 1, 2]);
    });

    it('follows the rules for whether a cast is performed and hits', () => {
        const rows: Rows = {
            skills: [{ skillCastPriority: fight_creat, targetType: 'enemyAll', castBuffID: [1], hitBuffID: [1] }],
            buffs: [{ upEffectFunc: 'note' }],
        };
        // One note comes from the cast and one from the hit. A miss leaves the first, and a
        // refused cast leaves none.
        const cases: [change: (battle: Battle) => void, notes: number][] = [
            [() => undefined, 2],
            [(battle) => Object.assign(battle.get(ExtSkill), { skillHitCalc: () => false }), 1],
            [(battle) => Object.assign(battle.get(Ext), { skillCast: () => false }), 0],
        ];
        for (const [change, notes] of cases) {
            const battle = new Battle([{ ...a, ...cast }, b], rows);
            change(battle);
            expect(battle.run(1).notes.length).toBe(notes);
        }
    });
});

describe('buffs', () => {
    /** B casts the buffs on itself once: when it is created, or in its first turn. */
    const wear = (buffs: Partial<BuffRow>[], at = fight_creat, fighter: Partial<FighterEntry> = b) =>
        new Battle(
            [
                { ...a, troops: 900 },
                { ...fighter, skills: [1] },
            ],
            {
                skills: [
                    {
                        skillCastPriority: at,
                        targetType: 'self',
                        castConditionMax: 1,
                        castBuffID: buffs.map((_, i) => i + 1),
                    },
                ],
                buffs: buffs.map((buff) => ({ fireMaxTimes: -1, cooldown: 0, ...buff })),
            },
        );
    const notes = Object.fromEntries(['up', 'fire', 'down', 'close'].map((phase) => [`${phase}EffectFunc`, 'note']));

    // `isOver` needs more triggers than `fireMaxTimes`, so the trigger after the last allowed one
    // takes the buff down. With a cooldown of 2 and a maximum of 2, triggers come in rounds 3, 5
    // and 7: two effects, then down. With `addup` 2, `times` still counts single triggers, so two
    // of them give one effect.
    it.each<[what: string, buff: Partial<BuffRow>, calls: string]>([
        ['for one cast', {}, 'up1 down1'],
        ['until two turns later', { fireType: 'round', cooldown: 2, fireMaxTimes: 0 }, 'up1 down3'],
        ['every two rounds, twice', { fireType: 'round', cooldown: 2, fireMaxTimes: 2 }, 'up1 fire3 fire5 down7'],
        ['at each blow of three rounds', { fireType: 'damage', liveTime: 3 }, 'up1 fire1 fire2 fire3 close4'],
        ['at two blows', { fireType: 'damage', fireMaxTimes: 2 }, 'up1 fire1 fire2 down3'],
        [
            'at two blows, two rounds apart',
            { fireType: 'damage', fireMaxTimes: 2, cooldown: 2 },
            'up1 fire1 fire3 down5',
        ],
        ['at every other blow', { fireType: 'damage', fireMaxTimes: 2, addup: 2 }, 'up1 fire2 down3'],
        ['at a step of its own cast', { fireType: 'hit', liveTime: 0 }, 'up1 fire1 close1'],
        ['not for ever in one turn', { fireType: 'round', cooldown: -1 }, 'up1 down1'],
    ])('last as their row says: %s', (_what, buff, calls) => {
        expect(
            wear([{ ...notes, ...buff }], select_before)
                .until(9)
                .notes.join(' '),
        ).toBe(calls);
    });

    // An attack of 200 yields 182, so 100 yields 91. A fifth of that is 18.2, rounded up to 19 as
    // in `correct`, which makes 110. Reductions beyond the whole blow or the whole attack end at
    // 0.
    it.each<[effect: string, buff: Partial<BuffRow>, line: string]>([
        [
            'a stronger blow',
            { fireType: 'calcDamage', fireEffectFunc: 'finally_damage', fireEffectArgs: 0.2 },
            '伤害值【110】',
        ],
        // 7 % of 100 is 7. Floating-point numbers yield slightly more, which would be rounded up to 8.
        [
            'an exact share',
            {
                ...{ upEffectFunc: 'basic_attribute_gain', upEffectType: 'attack', upEffectArgs: 10 },
                ...{ fireType: 'calcDamage', fireEffectFunc: 'temporary_damage', fireEffectArgs: 0.07 },
            },
            '伤害值【107】',
        ],
        [
            'more than nothing',
            { fireType: 'calcDamage', fireEffectFunc: 'finally_damage', fireEffectArgs: -3 },
            '伤害值【0】',
        ],
        [
            'more attack',
            { upEffectFunc: 'basic_attribute_gain', upEffectType: 'attack', upEffectArgs: 100 },
            '伤害值【182】',
        ],
        [
            'no attack left',
            { upEffectFunc: 'basic_attribute_gain', upEffectType: 'attack', upEffectArgs: -300 },
            '伤害值【0】',
        ],
    ])('change a blow: %s', (_effect, buff, line) => {
        const battle = wear([{ liveTime: 9, ...buff }], fight_creat, a);
        battle.of(1, CombatDataC).defense = 100;
        battle.until(2);
        expect(Log.log.get(1)?.[0]).toContain(line);
    });

    it('attacks that add further targets come to an end', () => {
        const battle = wear([{ fireType: 'damage', fireEffectFunc: 'attack_all' }], fight_creat, { ...b, attack: 0 });
        expect(battle.until(4).hp(1)).toBe(30_000);
        // Exactly two blows in a round show that a blow added by the effect doesn't go on adding
        // others.
        expect(Log.log.get(3)?.filter((line) => line.startsWith('【B】')).length).toBe(2);
    });

    it('the end of a debuff restores an attribute that has sunk to 0', () => {
        const gain = { upEffectFunc: 'basic_attribute_gain', downEffectFunc: 'basic_attribute_gain' };
        const types = { upEffectType: 'attack', downEffectType: 'attack', upEffectArgs: -50, downEffectArgs: 50 };
        // A `fireMaxTimes` of 0 makes the first trigger end the buff, which applies
        // `downEffectArgs`. `gain` still accepts the attribute at 0, because `owned` was fixed
        // when the fighter was built with an attack of 50.
        const battle = wear([{ fireType: 'round', cooldown: 2, fireMaxTimes: 0, ...gain, ...types }]).run(1);
        expect(battle.of(2, CombatDataC).attack).toBe(0);
        expect(battle.until(4).of(2, CombatDataC).attack).toBe(50);
    });

    it('defense raises the maximum of hit points, and a negative defense is valid', () => {
        const { world } = new Battle([a, b]);
        // No frame runs in this test, so the new maximum must follow from the write to `defense`
        // itself.
        const [data, hp] = [world.fetchData(Entity, CombatDataC).get(1)!, world.fetchData(Entity, HpC).get(1)!];
        data.defense = 200;
        expect([hp.max, hp.value]).toEqual([2000, 1000]);
        data.defense = -1000;
        // The maximum stops at 0, and without any reduction B's attack of 50 passes in full.
        expect([hp.max, data.injuryReduction, world.single(Ext).getDamageValue(2, 1)]).toEqual([0, 0, 50]);
    });

    it('poison deals the damage of its caster, and a fighter that it kills attacks no more', () => {
        const poison = {
            fireType: 'round',
            cooldown: 1,
            fireMaxTimes: -1,
            fireEffectFunc: 'hurt',
            fireEffectArgs: 0.5,
        };
        // C casts its own skill on the same enemy, which checks that the poison is still logged
        // under A and its skill. B starts with 100 × 9 / 3 = 300 points, so the first dose of 136
        // leaves 164.
        const team = [
            { ...a, camp: 1, skills: [1], name: 'A' },
            { ...a, camp: 1, attack: 1, skills: [2], name: 'C' },
            { attack: 10, defense: 100, troops: 9, camp: 2, name: 'B' },
        ];
        const battle = new Battle(team, {
            skills: [
                { name: '冰', skillCastPriority: fight_creat, targetType: 'enemyAll', beHitBuffID: [1] },
                { name: '火', skillCastPriority: select_before, targetType: 'enemyAll' },
            ],
            buffs: [poison],
        }).until(15);
        const lines = [...Log.log.values()].flat();
        expect(lines.slice(0, 2)).toEqual([
            '【A】释放【冰】对【B】造成伤害【136】,剩余血量【164】',
            '【B】对【A】进行普攻,伤害值【9】点,剩余血量【991】',
        ]);
        expect(lines.filter((line) => line.startsWith('【B】')).length).toBe(1);
        expect(lines.at(-1)).toBe('【A】释放【冰】对【B】造成伤害【136】,剩余血量【0】');
        expect(battle.hp(3)).toBe(0);
    });
});

describe('from the console', () => {
    // `initRoundFight` takes its rows from the loaded tables, and `startRoundFight` sets a timer,
    // so tables and fake clock must both be ready before the test body runs.
    beforeEach(() => {
        loadTables();
        Log.log.clear();
        vi.useFakeTimers();
    });
    afterEach(() => {
        vi.useRealTimers();
    });

    it('all fighters of the table fight until one camp is beaten, with any random seed', () => {
        const winners = new Set<number>();
        for (let seed = 1; seed <= 40; seed++) {
            Log.log.clear();
            const handle = fightrInit();
            const { world } = FighterBase;
            world!.single(Calc).rand = new Rand(seed);
            addFight();
            // The first 800 milliseconds are the delay before round 1; the rest must suffice for
            // the whole battle.
            vi.advanceTimersByTime(9000);
            // Without this, the loop of this battle would go on in the time advanced for the next
            // seed.
            clearTimeout(handle.ref);
            const hps = [...world!.fetchData(Entity, HpC).iter()];
            const standing = hps.filter(([, { value }]) => value > 0).map(([fighter]) => (fighter > 3 ? 2 : 1));
            // A size of 1 rules out both two camps left standing and none.
            expect(new Set(standing).size, `seed ${seed}`).toBe(1);
            winners.add(standing[0]);
            expect([...Log.log.values()].flat().join()).not.toMatch(/NaN|undefined|Infinity|【-|\d\.\d/);
        }
        expect([...winners].sort()).toEqual([1, 2]);
    });
});
