import { DelaySkillsC } from 'app_b/fight/component/skill';
import { SkillAfterDelay } from 'app_b/fight/single/round';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** Delays the attack until the pending casts have been performed. */
export class SkillAfterDelaySys {
    @listenModify([Entity, DelaySkillsC])
    @read([Entity, DelaySkillsC])
    @write(SkillAfterDelay)
    skill({ id }: ModifyEvent, [delayed]: [Multi<DelaySkillsC>], [{ data: delay }]: [Single<SkillAfterDelay>]) {
        const time = delayed.get(id)?.useSkill?.nextTime ?? 0;
        if (time > delay.value) delay.value = time;
    }
}
