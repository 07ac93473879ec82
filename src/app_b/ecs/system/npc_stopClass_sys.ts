import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, ClassStateC, StopClassInfoC } from 'app_b/ecs/component/class_store_c';
import { NpcBehaviorEndCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { isLastDay } from 'app_b/utils/school_time_tool';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { ZUSYS } from 'zu_sys/index';
import {
    Entity,
    listenModify,
    type ModifyEvent,
    type Multi,
    read,
    type Single,
    type World,
    write,
} from 'zu_utils/util/ecs';

const MODULE = 'app_b/ecs/system/npc_stopClass_sys';

/**
 * Ends the strike of a class after its next lesson with a teacher, or at the end of the term. The students already
 * return to class when a teacher is appointed.
 */
export class NpcStopClassSys {
    declare private freeData: Multi<NpcFreeDataC>;

    setup(world: World) {
        this.freeData = world.fetchData(Entity, NpcFreeDataC);
    }

    /** Logs how many lessons in a row a student has had no teacher. */
    @listenModify(StopClassInfoC)
    @read(StopClassInfoC)
    handleClassSit(_event: ModifyEvent, [{ data: lessons }]: [Single<StopClassInfoC>]) {
        const uname = lessons.getUname() ?? '';
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('没有老师的课时', uname, lessons.getMap().get(uname));
    }

    @listenModify(NpcBehaviorEndCmdC)
    @read(NpcBehaviorEndCmdC, [Entity, NpcTypeC], PreferbEntytyIndex)
    @write(ClassStateC, StopClassInfoC)
    teaBehaviorEnd(
        _event: ModifyEvent,
        [{ data: command }, types, { data: index }]: [
            Single<NpcBehaviorEndCmdC>,
            Multi<NpcTypeC>,
            Single<PreferbEntytyIndex>,
        ],
        [{ data: classes }, { data: lessons }]: [Single<ClassStateC>, Single<StopClassInfoC>],
    ) {
        const { eid = 0, state } = command.get() ?? {};
        if (state !== 'tea_work' || types.get(eid)?.ftype !== NpcType.tea) return;
        const room = this.freeData.get(eid)?.getFreeData('classRoom');
        if (!room || classes.getClassMap(room) !== 'stop_class') return;
        classes.setClassMap(room, null);
        for (const [student, data] of this.freeData.iter()) {
            if (data.getFreeData('classRoom') !== room || types.get(student)?.ftype !== NpcType.stu) continue;
            data.setSpecial('stopClass', false);
            lessons.resetMap(index.getUnameByEntry(student) ?? '');
        }
    }

    @listenModify(ClassroomBindStoreC)
    @read(ClassroomBindStoreC)
    tempCloseStopClass({ field }: ModifyEvent, [{ data: posts }]: [Single<ClassroomBindStoreC>]) {
        const { room, idx } = posts.listenInfo;
        if (field !== 'listenInfo' || !room || !idx) return;
        for (const data of this.freeData.iter().values()) {
            const strikes = data.getFreeData('classRoom') === room && data.getSpecialState('stopClass');
            if (strikes) data.setSpecial('stopClass', false);
        }
    }

    @listenModify(GlobalSchoolState)
    @read(GlobalSchoolState, TimelineC)
    @write(ClassStateC)
    closeClassState(
        _event: ModifyEvent,
        [{ data: school }, { data: timeline }]: [Single<GlobalSchoolState>, Single<TimelineC>],
        [{ data: classes }]: [Single<ClassStateC>],
    ) {
        if (school.get() === 'leave_school' && isLastDay(timeline.schoolTimeInfo)) classes.resetClassMap();
    }
}
