import { BeCastStateC, CastStateC, DelaySkillsC, type UseSkill } from 'app_b/fight/component/skill';
import { SkillCastState } from 'app_b/fight/component/skill_con';
import { Ext, ExtSkill } from 'app_b/fight/single/base_s';
import { FrameTime } from 'zu_common/scene/single/global';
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

type CastStores = [Multi<CastStateC>, Multi<BeCastStateC>];

/** Performs the casts that are due. */
export class DelayCastSkillSys {
    private readonly marked = new Set<number>();

    @listenCreate(Entity)
    @write([Entity, CastStateC], [Entity, BeCastStateC])
    add({ id }: CreateEvent, _world: unknown, [casts, reached]: CastStores) {
        casts.insert(id, new CastStateC());
        reached.insert(id, new BeCastStateC());
    }

    @listenModify([Entity, DelaySkillsC])
    cmd({ id }: ModifyEvent) {
        this.marked.add(id);
    }

    @read(Ext, ExtSkill, FrameTime, [Entity, DelaySkillsC])
    @write([Entity, CastStateC], [Entity, BeCastStateC])
    run(
        [{ data: ext }, { data: rules }, { data: frame }, delayed]: [
            Single<Ext>,
            Single<ExtSkill>,
            Single<FrameTime>,
            Multi<DelaySkillsC>,
        ],
        stores: CastStores,
    ) {
        for (const caster of this.marked) {
            const heap = delayed.get(caster)?.heap;
            while (ext.isAlive(caster) && heap && (heap.get()?.nextTime ?? Infinity) <= frame.count) {
                const cast = heap.pop() as UseSkill;
                if (ext.skillCast(caster, cast)) perform(ext, rules, caster, cast, stores);
            }
            if (heap?.empty() || !ext.isAlive(caster)) this.marked.delete(caster);
        }
    }
}

/** Performs a cast. At each step, `BuffUpSys` is notified, and fires and adds buffs. */
function perform(
    ext: Ext,
    rules: ExtSkill,
    caster: number,
    { skill, targets }: UseSkill,
    [casts, reached]: CastStores,
) {
    const cast = casts.get(caster);
    if (!cast) return;
    cast.skill = skill;
    cast.targets = targets.filter(ext.isAlive);
    cast.actionTarget = { action: SkillCastState.cast, target: 0 };

    const struck = cast.targets.flatMap((target) => {
        const state = reached.get(target);
        return state ? [{ target, state }] : [];
    });
    for (const { state } of struck) {
        state.skill = skill;
        state.fighter = caster;
        state.action = SkillCastState.beCast;
    }
    for (const { target, state } of struck.reverse()) {
        const hits = rules.skillHitCalc(skill);
        cast.actionTarget = { action: hits ? SkillCastState.hit : SkillCastState.miss, target };
        state.action = hits ? SkillCastState.beHit : SkillCastState.dodge;
        state.action = SkillCastState.none;
    }
    cast.actionTarget = { action: SkillCastState.none, target: 0 };
}
