/*
 * Assembles a battle world and runs it. `initRoundFight` registers the components, singles and
 * systems, installs the rules, points the skill and buff libraries at the tables and names the
 * systems that run in each frame. `startRoundFight` then drives the frames in real time and begins
 * round 1 by a timer. `fightrInit` does both, and `addFight` afterwards puts the fighters of the
 * table into the battle held by `FighterBase`.
 */
import { getMap } from 'app_a/util/cfg_map';
import { AddCmd } from 'zu_common/scene/single/global';
import { appendSystems, foreStart, init } from 'zu_common/scene/util/init_util';
import { type Class, type Component, Entity, type World } from 'zu_utils/util/ecs';
import { BuffGroupC } from './component/buff';
import { BeDamageC, DamageC } from './component/damage';
import {
    CampC,
    CombatDataC,
    FighterActionC,
    FighterDataC,
    type FighterEntry,
    HpC,
    IndexC,
    TargetC,
} from './component/fight_c';
import { ReadyCmdC, RoundCountC, RoundOrderC, RoundStateC } from './component/round';
import { BeCastStateC, CastStateC, DelaySkillsC, SkillCmdC, SkillLibC } from './component/skill';
import { Ext, ExtAction, ExtSkill } from './single/base_s';
import { BuffLib, FriendlyTroops, SkillLib } from './single/global';
import { GlobalReady, GlobalRound, RoundFighter, SkillAfterDelay } from './single/round';
import { BuffUpSys } from './system/buff_up_sys';
import { CastSkillSys } from './system/cast_skill_sys';
import { DelayCastSkillSys } from './system/delay_cast_skill_sys';
import { FightDataSys } from './system/fight_data_sys';
import { FighterAddSys } from './system/fighter_add_sys';
import { RoundAutoOverSys } from './system/round_auto_over_sys';
import { RoundAutoReadySys } from './system/round_auto_ready_sys';
import { RoundReadyTimeoutSys } from './system/round_ready_timeout_sys';
import { RoundSys } from './system/round_sys';
import { SkillAfterDelaySys } from './system/skill_after_delay_sys';
import { installNamedRules } from './util/ext_formula_utils';
import { installRules } from './util/ext_util';
import { installAttack } from './util/extAction_utils';
import { installSkillRules } from './util/extSkill_utils';
import { logInfo } from './util/fight_log';
import { BuffModel } from './xls/buff/buff.struct';
import { fight_test } from './xls/fight_base/fight_base.struct';
import { SkillModel } from './xls/skill/skill.struct';

const components: Record<string, Class<Component>> = {
    buffGroup: BuffGroupC,
    skillCmd: SkillCmdC,
    skillLib: SkillLibC,
    castState: CastStateC,
    beCastState: BeCastStateC,
    delaySkill: DelaySkillsC,
    roundCount: RoundCountC,
    roundOrder: RoundOrderC,
    roundState: RoundStateC,
    readyCmd: ReadyCmdC,
    camp: CampC,
    index: IndexC,
    target: TargetC,
    hp: HpC,
    damage: DamageC,
    beDamage: BeDamageC,
    combatData: CombatDataC,
    fighterData: FighterDataC,
    fighterAction: FighterActionC,
};

/**
 * Classes rather than instances, because each battle gets new objects and so its own state.
 */
const singles: Record<string, new () => object> = {
    ext: Ext,
    extAction: ExtAction,
    extSkill: ExtSkill,
    buffLib: BuffLib,
    skillLib: SkillLib,
    friendlyTroops: FriendlyTroops,
    globalRound: GlobalRound,
    roundFighter: RoundFighter,
    globalReady: GlobalReady,
    skillAfterDelay: SkillAfterDelay,
    addFighterCmd: AddCmd,
};

/** Systems in the order in which their listeners run. */
const systems: Record<string, new () => object> = {
    BuffUpSys,
    CastSkillSys,
    DelayCastSkillSys,
    RoundAutoOverSys,
    RoundAutoReadySys,
    RoundReadyTimeoutSys,
    RoundSys,
    SkillAfterDelaySys,
    fighterAddSys: FighterAddSys,
    fightDataSys: FightDataSys,
};

/** Systems that run in each frame, in this order. */
const steps = ['CastSkillSys', 'DelayCastSkillSys', 'RoundSys', 'RoundAutoOverSys', 'RoundReadyTimeoutSys'];

/** Battle that was prepared last. */
export const FighterBase: { world: World | undefined } = { world: undefined };

/** Prepares a battle. It shares only the tables with the school. */
export function initRoundFight(): World {
    const world = init();
    for (const [key, Kind] of Object.entries(components)) world.registerComponent(Entity, Kind, key);
    for (const [key, Kind] of Object.entries(singles)) world.registerSingle(new Kind(), key);
    for (const [name, Kind] of Object.entries(systems)) world.registerSystem(name, new Kind());
    installRules(world);
    installAttack(world);
    installNamedRules(world);
    installSkillRules(world);
    const skills = world.single(SkillLib);
    const buffs = world.single(BuffLib);
    // The map that `getMap` returns is used without a copy, so assign a new map instead of editing
    // its entries. If there is no table, the library keeps its own map.
    skills.map = getMap(SkillModel) ?? skills.map;
    buffs.map = getMap(BuffModel) ?? buffs.map;
    logInfo(skills.map);
    logInfo(buffs.map);
    // The names must be keys of `systems`. Systems that `steps` leaves out, such as `BuffUpSys`,
    // get no call per frame from here and depend on their listeners.
    appendSystems(world, '', ...steps);
    // A later call replaces this world, so `addFight` then reaches the new battle and no longer
    // the old one.
    FighterBase.world = world;
    return world;
}

/**
 * Runs the battle in real time. The first round begins after `delay` milliseconds, in which fighters can be added. If
 * `delay` is 0, the caller must begin it.
 */
export function startRoundFight(world: World, delay = 800) {
    // Raising the count from 0 to 1 begins round 1. Callers that pass 0 can do the same once their
    // fighters are in place.
    if (delay) setTimeout(() => world.single(GlobalRound).count++, delay);
    return foreStart(world);
}

/**
 * Prepares and starts a battle that still lacks fighters. `addFight` has the default 800
 * milliseconds to add them before round 1 begins. The `ref` of the returned handle can be passed
 * to `clearTimeout` to stop the loop.
 */
export function fightrInit() {
    logInfo('-------------fightrInit,');
    const world = initRoundFight();
    const handle = startRoundFight(world);
    // Makes the world reachable as `fig` from the console; a later call overwrites it.
    Object.assign(globalThis, { fig: world });
    return handle;
}

/** Adds all fighters of the table to the battle that was prepared last. */
export function addFight() {
    const { world } = FighterBase;
    if (!world) return;
    const rows = [...(getMap(fight_test)?.values() ?? [])];
    // Hands over the whole list in one write, in table order. The new objects keep changes to
    // their own fields out of the table, but the `skills` arrays are still shared with the rows.
    world.fetchData(AddCmd<FighterEntry>).data.value = rows.map(({ attack, defense, troops, skills, camp, name }) => ({
        attack,
        defense,
        troops,
        skills,
        camp,
        name,
    }));
}
