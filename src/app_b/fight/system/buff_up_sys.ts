import { BuffGroupC } from 'app_b/fight/component/buff';
import { BeCastStateC, CastStateC, type Skill } from 'app_b/fight/component/skill';
import { SkillCastState } from 'app_b/fight/component/skill_con';
import { Ext } from 'app_b/fight/single/base_s';
import { buffUp, fireBuff, instantDown } from 'app_b/fight/util/buff_util';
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

/** At each step of a cast, fires the buffs for this step and adds those of the skill. */
export class BuffUpSys {
    @listenCreate(Entity)
    @write([Entity, BuffGroupC])
    init_buff_group({ id }: CreateEvent, _world: unknown, [groups]: [Multi<BuffGroupC>]) {
        groups.insert(id, new BuffGroupC());
    }

    @listenModify([Entity, CastStateC])
    @read(Ext, [Entity, CastStateC], [Entity, BuffGroupC])
    modifyCastStateC(
        { id }: ModifyEvent,
        [{ data: ext }, casts, groups]: [Single<Ext>, Multi<CastStateC>, Multi<BuffGroupC>],
    ) {
        const cast = casts.get(id);
        const group = groups.get(id);
        if (!cast || !group) return;
        const { action, target } = cast.actionTarget;
        enterStep(ext, id, group, action, cast.skill, id, target);
    }

    @listenModify([Entity, BeCastStateC])
    @read(Ext, [Entity, BeCastStateC], [Entity, BuffGroupC])
    modifyBeCastStateC(
        { id }: ModifyEvent,
        [{ data: ext }, casts, groups]: [Single<Ext>, Multi<BeCastStateC>, Multi<BuffGroupC>],
    ) {
        const cast = casts.get(id);
        const group = groups.get(id);
        if (cast && group) enterStep(ext, id, group, cast.action, cast.skill, cast.fighter, id);
    }
}

function enterStep(
    ext: Ext,
    holder: number,
    group: BuffGroupC,
    step: SkillCastState,
    skill: Skill | undefined,
    caster: number,
    target: number,
) {
    if (step === SkillCastState.none) return instantDown(ext, holder, group);
    fireBuff(ext, holder, group, step);
    const buffs = skill && ext.getBuffs(skill, caster, target, step);
    if (buffs) buffUp(ext, holder, buffs, group);
}
