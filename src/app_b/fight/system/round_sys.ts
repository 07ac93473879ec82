import { BuffGroupC } from 'app_b/fight/component/buff';
import { BeDamageC, DamageC } from 'app_b/fight/component/damage';
import { FighterActionC, FighterDataC } from 'app_b/fight/component/fight_c';
import { RoundCountC, RoundOrderC, RoundStateC } from 'app_b/fight/component/round';
import { SkillCmd, SkillCmdC, SkillLibC } from 'app_b/fight/component/skill';
import { Ext } from 'app_b/fight/single/base_s';
import { GlobalReady, GlobalRound, RoundFighter } from 'app_b/fight/single/round';
import { roundBuff } from 'app_b/fight/util/buff_util';
import { linesOf, logInfo } from 'app_b/fight/util/fight_log';
import {
    type CreateEvent,
    Entity,
    listenCreate,
    listenModify,
    type ModifyEvent,
    type Multi,
    read,
    type Single,
    write,
} from 'zu_utils/util/ecs';

/** First round in which no fighter acts any more. */
const END = 15;

/** Gives the fighters their turns, and requests the skills that follow an event, such as a hit or a kill. */
export class RoundSys {
    private mayPick = false;

    @listenCreate(Entity)
    @write([Entity, RoundCountC], [Entity, RoundStateC], [Entity, RoundOrderC])
    add(
        { id }: CreateEvent,
        _world: unknown,
        [counts, states, orders]: [Multi<RoundCountC>, Multi<RoundStateC>, Multi<RoundOrderC>],
    ) {
        counts.insert(id, new RoundCountC());
        states.insert(id, new RoundStateC());
        orders.insert(id, new RoundOrderC(id));
    }

    @listenModify([Entity, RoundStateC])
    @read([Entity, RoundStateC])
    roundOver({ id }: ModifyEvent, [states]: [Multi<RoundStateC>]) {
        if (states.get(id)?.value === 0) this.mayPick = true;
    }

    @listenModify(GlobalReady)
    @read(GlobalReady, GlobalRound)
    ready(_event: ModifyEvent, [{ data: ready }, { data: round }]: [Single<GlobalReady>, Single<GlobalRound>]) {
        if (ready.round === round.count) this.mayPick = true;
    }

    @listenModify([Entity, FighterActionC])
    @read([Entity, FighterActionC], [Entity, SkillLibC], [Entity, FighterDataC])
    @write([Entity, SkillCmdC])
    actionChange(
        { id }: ModifyEvent,
        [actions, libraries, fighters]: [Multi<FighterActionC>, Multi<SkillLibC>, Multi<FighterDataC>],
        [commands]: [Multi<SkillCmdC>],
    ) {
        const state = actions.get(id)?.value;
        const queue = commands.get(id);
        if (state === undefined || !queue) return;
        for (const skill of libraries.get(id)?.getCastSkill(state) ?? []) {
            logInfo(`${fighters.get(id)?.name}, 准备释放技能:${skill}`, state);
            queue.value = new SkillCmd(skill);
        }
    }

    @listenModify([Entity, DamageC])
    @read([Entity, DamageC])
    @write([Entity, FighterActionC])
    damagChange({ id }: ModifyEvent, [blows]: [Multi<DamageC>], [actions]: [Multi<FighterActionC>]) {
        showStep(blows.get(id), actions.get(id));
    }

    @listenModify([Entity, BeDamageC])
    @read([Entity, BeDamageC])
    @write([Entity, FighterActionC])
    beDamagChange({ id }: ModifyEvent, [blows]: [Multi<BeDamageC>], [actions]: [Multi<FighterActionC>]) {
        showStep(blows.get(id), actions.get(id));
    }

    @read(Ext, [Entity, BuffGroupC])
    @write(GlobalRound, RoundFighter, [Entity, RoundCountC], [Entity, RoundStateC])
    run(
        [{ data: ext }, groups]: [Single<Ext>, Multi<BuffGroupC>],
        [{ data: round }, { data: acting }, counts, states]: [
            Single<GlobalRound>,
            Single<RoundFighter>,
            Multi<RoundCountC>,
            Multi<RoundStateC>,
        ],
    ) {
        if (!this.mayPick || round.count >= END) return;
        linesOf(round.count);
        this.mayPick = false;
        const fighter = findNext(ext, counts, round.count);
        if (!fighter) {
            round.count++;
            return;
        }
        acting.value = fighter;
        const state = states.get(fighter);
        const count = counts.get(fighter);
        if (state) state.value = 1;
        if (count) count.value = round.count;
        const group = groups.get(fighter);
        if (group) roundBuff(ext, fighter, group);
    }
}

/** Returns the next fighter of this round by `RoundOrderC`, the last added of equal ones; 0 if none is left. */
function findNext(ext: Ext, counts: Multi<RoundCountC>, round: number): number {
    let next = 0;
    let highest = Number.NEGATIVE_INFINITY;
    for (const [fighter, { value }] of counts.iter()) {
        if (value >= round || !ext.isAlive(fighter)) continue;
        const order = ext.getRoundOrder(fighter);
        if (order === 0 || order < highest) continue;
        highest = order;
        next = fighter;
    }
    return next;
}

function showStep(blow: DamageC | BeDamageC | undefined, action: FighterActionC | undefined) {
    if (blow?.action && action) action.value = blow.action.action;
}
