import { NpcType } from 'app_b/constant/npc_con';
import { FREEACTIVE, MORNING } from 'app_b/constant/school_con';
import { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { ContinuedCreateTimeCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC, StuEnrollStoreC } from 'app_b/ecs/component/school_store_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

const MAX_NEW_STUDENTS = 8;

/** Shortest and longest time between two students, in game seconds. */
const BETWEEN_STUDENTS = [11, 33] as const;
/** Shortest and longest time between two parents, in game seconds. */
const BETWEEN_PARENTS = [1, 5] as const;

/** Up to this step of the first guide, students come every `EVEN_PACE` game seconds. */
const EVEN_PACE_UNTIL = 9;
/** After `EVEN_PACE_UNTIL` and up to this step of the first guide, no students come. */
const NOBODY_UNTIL = 20;
const EVEN_PACE = 22;

/** Creates new students, and parents who pass by, while enrolment is open. */
export class EnrollSys {
    @listenModify(ContinuedCreateTimeCmdC)
    @read(ContinuedCreateTimeCmdC, TimelineC)
    @write(StuEnrollStoreC)
    enrollChange(
        _event: ModifyEvent,
        [{ data: command }, { data: timeline }]: [Single<ContinuedCreateTimeCmdC>, Single<TimelineC>],
        [{ data: enrolment }]: [Single<StuEnrollStoreC>],
    ) {
        enrolment.timeReset();
        enrolment.dirty = command.state;
        if (!command.state) return;
        enrolment.nextTime = enrolment.nextCreatePar = timeline.schoolTimeInfo.sec + 1;
        enrolment.maxStuNum = MAX_NEW_STUDENTS;
    }

    @listenModify(TimelineC)
    @read(TimelineC, NewBieStepStorC, RandomC)
    @write(NpcCreateCmdC, StuEnrollStoreC)
    loadNextStu(
        _event: ModifyEvent,
        [{ data: timeline }, { data: guide }, { data: dice }]: [
            Single<TimelineC>,
            Single<NewBieStepStorC>,
            Single<RandomC>,
        ],
        [{ data: creation }, { data: enrolment }]: [Single<NpcCreateCmdC>, Single<StuEnrollStoreC>],
    ) {
        if (!enrolment.dirty) return;
        const { sec } = timeline.schoolTimeInfo;
        const { isNewbie, step } = guide;
        if (sec === enrolment.nextCreatePar && !isNewbie) {
            creation.createNpc(null, NpcType.par);
            enrolment.nextCreatePar = sec + dice.info.nextInt(...BETWEEN_PARENTS);
        }
        if (enrolment.maxStuNum <= 0 || sec !== enrolment.nextTime) return;
        const isEven = isNewbie && step <= EVEN_PACE_UNTIL;
        if (!isEven) enrolment.intervalTime = dice.info.nextInt(...BETWEEN_STUDENTS);
        enrolment.nextTime = sec + (isEven ? EVEN_PACE : enrolment.intervalTime);
        const nobodyComes = isNewbie && !isEven && step <= NOBODY_UNTIL;
        if (nobodyComes || sec >= FREEACTIVE || sec < MORNING) return;
        creation.createNpc('go_enrolment', NpcType.stu);
        enrolment.maxStuNum--;
    }
}
