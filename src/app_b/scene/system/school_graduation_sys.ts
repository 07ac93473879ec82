import { LEAVESCHOOL, MORNING, POINTS_PER_COIN, TERM } from 'app_b/constant/school_con';
import { GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { ExamReportC, GraduationShowC } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { makeExamReport } from 'app_b/utils/exam_report';
import { ZUSYS } from 'zu_sys/index';
import { listenModify, type ModifyEvent, read, type Single, type World, write } from 'zu_utils/util/ecs';

const MODULE = 'app_b/scene/system/school_graduation_sys';

const MID_TERM = 2;

/** Hands out the exam report when an exam day ends, and pays its prize. */
export class GraduationSys {
    /** Creates the exam report at the end of an exam day. The first term has no exam days. */
    @listenModify(GlobalSchoolState)
    showGraduation(_event: ModifyEvent, world: World) {
        const { ter, day, sec } = world.single(TimelineC).schoolTimeInfo;
        const isExamDay = day === TERM || (day === MID_TERM && ter > 1);
        if (!isExamDay || sec < LEAVESCHOOL || world.single(GlobalSchoolState).get() !== 'leave_school') return;
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('学期结束了', ter, day);
        // Must be created now: at the end of the term, the students are removed at midnight.
        world.single(ExamReportC).report = makeExamReport(world);
        world.single(GraduationShowC).state = true;
    }

    @listenModify(GraduationCmdC)
    @read(GraduationCmdC)
    @write(CurrencyStoreC, GraduationShowC)
    receivePrize(
        _event: ModifyEvent,
        [{ data: command }]: [Single<GraduationCmdC>],
        [{ data: currency }, { data: report }]: [Single<CurrencyStoreC>, Single<GraduationShowC>],
    ) {
        currency.changeMoney(Math.floor(command.money / POINTS_PER_COIN));
        report.state = false;
    }

    /** Closes the report the next morning if its prize wasn't taken. The open screen then pays the prize. */
    @listenModify(TimelineC)
    @read(TimelineC)
    @write(GraduationShowC)
    autoReceivePrize(
        _event: ModifyEvent,
        [{ data: timeline }]: [Single<TimelineC>],
        [{ data: report }]: [Single<GraduationShowC>],
    ) {
        if (timeline.schoolTimeInfo.sec === MORNING && report.state) report.state = false;
    }
}
