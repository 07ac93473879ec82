import { notifyMsg } from 'app_a/util/notice';
import { popTip } from 'app_a/util/open';
import { ContestPage } from 'app_c/school_competition/contest_page';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { inColumns } from 'app_c/widget/tool/lines';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Who can still join the team. */
    teaInfo: TeacherCard[];
    /** -1 for nobody. */
    selectedIdx: number;
}

export const chooseBattleteaDetailForelet = new Forelet();

/** Finds a teacher for a place in the team. */
export class ChooseBattleteaDetail extends ContestPage<Props> {
    readonly attributes = ['信心值', '知识', '管理', '灵光', '沉稳'];

    override create() {
        super.create();
        this.props.selectedIdx = -1;
    }

    get lines() {
        return inColumns(this.props.teaInfo);
    }

    /** A second tap takes the choice back. */
    selectTea(index: number) {
        if (!this.props.teaInfo[index]) return;
        this.props.selectedIdx = this.props.selectedIdx === index ? -1 : index;
        this.paint();
    }

    confirmBtn() {
        const teacher = this.props.teaInfo[this.props.selectedIdx];
        if (!teacher) {
            popTip('app_a-widget-tips-tips', { text: '请选择一名老师' });
            return;
        }
        notifyMsg('competition_choose_tea', teacher.id);
        this.closePage();
    }
}
