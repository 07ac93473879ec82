import { DelaySkillsC, SkillCmdC, SkillLibC, UseSkill } from 'app_b/fight/component/skill';
import { Ext, ExtSkill } from 'app_b/fight/single/base_s';
import { logInfo } from 'app_b/fight/util/fight_log';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** Delay from a command to its cast. Less than a frame, so it has no effect. */
const PRE_DELAY_MS = 1;

/** Turns skill commands into casts for a certain frame. */
export class CastSkillSys {
    private readonly marked = new Set<number>();

    @listenModify([Entity, SkillCmdC])
    cmd({ id }: ModifyEvent) {
        this.marked.add(id);
    }

    @read(Ext, ExtSkill, FrameTime, [Entity, SkillLibC])
    @write([Entity, SkillCmdC], [Entity, DelaySkillsC])
    run(
        [{ data: ext }, { data: rules }, { data: frame }, libraries]: [
            Single<Ext>,
            Single<ExtSkill>,
            Single<FrameTime>,
            Multi<SkillLibC>,
        ],
        [commands, delayed]: [Multi<SkillCmdC>, Multi<DelaySkillsC>],
    ) {
        for (const fighter of this.marked) {
            const queue = commands.get(fighter);
            if (!queue || !ext.isAlive(fighter)) continue;
            for (const command of queue.arr.splice(0)) {
                const skill = libraries.get(fighter)?.getSkill(command.skillId);
                if (!skill || !rules.skillReleaseCalc(skill)) continue;
                const targets = rules.targetCacl(skill, rules.skillSelect(skill, fighter, command));
                if (targets.length === 0 || !rules.skillCost(skill, fighter)) continue;
                logInfo(`【${skill.get('name')}】释放成功, 目标`, targets);
                const pending = delayed.get(fighter);
                if (!pending) continue;
                const time = frame.count + Math.floor(PRE_DELAY_MS / frame.frameInterval);
                pending.useSkill = new UseSkill(skill, targets, time);
            }
        }
        this.marked.clear();
    }
}
