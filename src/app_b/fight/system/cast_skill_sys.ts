import { DelaySkillsC, SkillCmdC, SkillLibC, UseSkill } from 'app_b/fight/component/skill';
import { Ext, ExtSkill } from 'app_b/fight/single/base_s';
import { logInfo } from 'app_b/fight/util/fight_log';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

/** From a command to its cast, in milliseconds: none. */
const PRE_DELAY = 1;

/** Turns skill commands into casts that wait for their frame. */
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
            const mailbox = commands.get(fighter);
            if (!mailbox || !ext.isAlive(fighter)) continue;
            for (const command of mailbox.arr.splice(0)) {
                const skill = libraries.get(fighter)?.getSkill(command.skillId);
                if (!skill || !rules.skillReleaseCalc(skill)) continue;
                const targets = rules.targetCacl(skill, rules.skillSelect(skill, fighter, command));
                if (targets.length === 0 || !rules.skillCost(skill, fighter)) continue;
                logInfo(`【${skill.get('name')}】释放成功, 目标`, targets);
                const pending = delayed.get(fighter);
                if (!pending) continue;
                const time = frame.count + Math.floor(PRE_DELAY / frame.frameInterval);
                pending.useSkill = new UseSkill(skill, targets, time);
            }
        }
        this.marked.clear();
    }
}
