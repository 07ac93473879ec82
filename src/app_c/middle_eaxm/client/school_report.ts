import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { popNew, popTip } from 'app_a/util/open';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import { floatOperation } from 'app_a/util/tool';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import { ExamReportC } from 'app_b/ecs/component/school_show_c';
import { type ExamReport, makeExamReport } from 'app_b/utils/exam_report';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { giveCoins, guide, isLedToExam } from 'app_c/decoration/guides';
import { addMidEaxmStep, startDialog } from 'app_c/newbie/client/dialogues_sys/lead';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { findNodeByAttr } from 'zu_gui/widget/vnode';

const WIDGET_NAME = 'app_c-middle_eaxm-client-school_report';
/** Values of `showGrade`: the subject that the guide explains. */
const Shown = { none: 0, chinese: 1, math: 2 } as const;
const Talk = { report: 151000, chinese: 152000, math: 154000 } as const;
const OPENED_BY_GUIDE = 3;
/** Number of marks that bring one point in the prize. `POINTS_PER_COIN` points bring one coin. */
const MARKS_PER_POINT = 10;
/** Coins that the paper of the first exam promises. */
const FIRST_PRIZE = 1200;
/** Taps are ignored at first: the report opens by itself, so they may be meant for the screen below. */
const OPENING_PAUSE_MS = 800;

interface Props extends ExamReport {
    showGrade: number;
    /** Whether the exam guide is running, which closes the report itself. */
    isLed: boolean;
}

export const schoolReportForelet = new Forelet();

/** Exam report. If the player closes the report, the prize page opens; if the game does, the prize is paid at once. */
export class SchoolReport extends WidgetWithDefaults<Props> {
    private isRead = false;
    private isOpening = true;

    override create() {
        super.create();
        const opening = setTimeout(() => {
            this.isOpening = false;
        }, OPENING_PAUSE_MS);
        this.atEnd(() => clearTimeout(opening));
        PageManage.addPage(WIDGET_NAME, schoolReportForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        if (guide().middleEaxmStep === OPENED_BY_GUIDE) startDialog(Talk.report);
        this.setProps({ showGrade: Shown.none, isLed: isLedToExam(), ...readReport() });
        register('showMath', (subject) => this.point(subject), this);
        register('closeShowMask', () => this.highlight(Shown.none), this);
        // The exam guide opens the report again, so the prize can wait.
        const payUnread = () => isLedToExam() || this.takePrize();
        register('takeExamPrize', payUnread, this);
        this.atEnd(payUnread);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(findNodeByAttr(this.tree!, 'id', 'content'));
    }

    /** Called when the player taps beside the report. The exam guide closes the report itself. */
    closeByTap() {
        if (!this.isOpening && !isLedToExam()) this.closePage();
    }

    closePage() {
        if (isLedToExam()) return this.takePrize();
        this.isRead = true;
        close(this);
        popNew('app_c-graduation-client-reward-reward', { money: this.prize });
    }

    private get prize() {
        return floatOperation(floatOperation(this.props.chinese, this.props.math, 'add'), MARKS_PER_POINT, 'div');
    }

    private takePrize() {
        if (this.isRead) return;
        this.isRead = true;
        close(this);
        save_con.world.single(GraduationCmdC).changeState(this.prize);
    }

    tapColumn() {
        if (this.props.showGrade === Shown.math) this.hideScore();
    }

    hideScore() {
        const isLast = this.props.showGrade === Shown.math;
        // The log gets the money together with the guide's step, so a reload can't pay twice.
        if (isLast) giveCoins(FIRST_PRIZE);
        addMidEaxmStep();
        if (isLast) {
            popTip('app_a-widget-tips-tips', { text: `考试奖励 +${FIRST_PRIZE}` });
            startDialog(Talk.math);
        }
        this.highlight(Shown.none);
    }

    private point(subject: number) {
        if (subject === Shown.chinese) startDialog(Talk.chinese, 1, false, false);
        this.highlight(subject);
    }

    private highlight(showGrade: number) {
        this.setProps({ showGrade });
        this.paint();
    }
}

/** Returns the saved report of the last exam. Creates one for the guide's own exam, and for old saves without one. */
function readReport(): ExamReport {
    const { world } = save_con;
    const { report } = world.single(ExamReportC);
    return !report || isLedToExam() ? makeExamReport(world) : report;
}

export function closeReport() {
    schoolReportForelet.getWidget<SchoolReport>(WIDGET_NAME)?.closePage();
}
