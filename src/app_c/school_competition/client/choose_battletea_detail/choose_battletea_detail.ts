import { notifyMsg } from 'app_a/util/notice';
import { popTip } from 'app_a/util/open';
import { ContestPage } from 'app_c/school_competition/contest_page';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { inColumns } from 'app_c/widget/tool/lines';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Teachers who can still join the team. */
    teaInfo: TeacherCard[];
    /** Index of the selected teacher, -1 for none. */
    selectedIdx: number;
}

export const chooseBattleteaDetailForelet = new Forelet();

/** Lets the player select a teacher for one place in the team. */
export class ChooseBattleteaDetail extends ContestPage<Props> {
    readonly attributes = ['信心值', '知识', '管理', '灵光', '沉稳'];

    override create() {
        super.create();
        this.props.selectedIdx = -1;
    }

    get lines() {
        return inColumns(this.props.teaInfo);
    }

    /** Selects a teacher, or deselects them if they are selected already. */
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
