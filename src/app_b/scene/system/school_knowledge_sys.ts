import { floatOperation } from 'app_a/util/tool';
import { SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { NpcAchievementC, NpcAttrC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import {
    AcheveBindClassC,
    GlobalSchoolState,
    KnowledgeChangeCmdC,
    type SubjectBonus,
} from 'app_b/ecs/component/school_fun_c';
import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { KnowledgeC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { Entity, listenModify, type ModifyEvent, type Multi, read, type Single, write } from 'zu_utils/util/ecs';

const BONUSES: Record<string, keyof SubjectBonus> = { Chinese: 'chinese', Math: 'math' };

/** Increases the knowledge of the student and of the school after a lesson. */
export class SchoolKnowledgeSys {
    @listenModify(KnowledgeChangeCmdC)
    @read(KnowledgeChangeCmdC, [Entity, NpcAttrC], [Entity, NpcFreeDataC], SchoolSkillC, AcheveBindClassC)
    @write(KnowledgeC, KnowledgeShowC, [Entity, NpcAchievementC])
    changeKnowledge(
        _event: ModifyEvent,
        [{ data: command }, attributes, freeData, { data: skills }, { data: bonuses }]: [
            Single<KnowledgeChangeCmdC>,
            Multi<NpcAttrC>,
            Multi<NpcFreeDataC>,
            Single<SchoolSkillC>,
            Single<AcheveBindClassC>,
        ],
        [{ data: knowledge }, { data: show }, achievements]: [
            Single<KnowledgeC>,
            Single<KnowledgeShowC>,
            Multi<NpcAchievementC>,
        ],
    ) {
        const before = knowledge.total;
        if (!command.cmdType) {
            knowledge.total = Math.max(floatOperation(before, command.deduct, 'sub'), 0);
            show.changeState(0, 0, true);
            return;
        }
        if (!command.info) return;
        const { stuId, teaId } = command.info;
        const teacher = freeData.get(teaId);
        const room = teacher?.getFreeData('classRoom') ?? '';
        const subject = teacher?.getFreeData('subject') ?? '';
        const hasSkills = (skills.getSkill().get(room)?.length ?? 0) > 0;
        const bonus = hasSkills ? (bonuses.getClassInfo(room, false)[BONUSES[subject]] ?? 0) : 0;
        const gain = floatOperation(attributes.get(teaId)?.getAttr('know') ?? 0, bonus, 'add');
        achievements.get(stuId)?.addInfo(subject, gain);
        knowledge.total = floatOperation(before, gain, 'add');
        if (knowledge.total > knowledge.schoolTotal) knowledge.schoolTotal = knowledge.total;
        show.changeState(before, gain, true, stuId, subject);
    }

    /** Resets the knowledge at the start of a term, except `schoolTotal`, the highest value so far. */
    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, TimelineC)
    @write(KnowledgeC)
    showKnowledge(
        _event: ModifyEvent,
        [{ data: school }, { data: timeline }]: [Single<GlobalSchoolState>, Single<TimelineC>],
        [{ data: knowledge }]: [Single<KnowledgeC>],
    ) {
        const { day, ter } = timeline.schoolTimeInfo;
        if (school.get() !== 'enter_school' || day !== 1 || ter <= 1) return;
        knowledge.total = 0;
        knowledge.stuNum.clear();
    }
}
