import { save_con } from 'app_a/cmd/data_con';
import { popTip } from 'app_a/util/open';
import { ContestPage } from 'app_c/school_competition/contest_page';
import { type TeacherCard, teachersOf } from 'app_c/school_competition/teachers';
import { inColumns } from 'app_c/widget/tool/lines';
import { Forelet } from 'zu_gui/widget/forelet';

const MAX_STUDENTS = 3;

interface Props {
    teaInfo: TeacherCard[];
    /** Indices of the selected teachers. */
    selectedIdxs: number[];
}

export const outsideStudyForelet = new Forelet();

/** Lets the player select up to three teachers to learn at another school. */
export class OutsideStudy extends ContestPage<Props> {
    override create() {
        super.create();
        this.props.selectedIdxs = [];
        this.initData();
    }

    initData() {
        this.props.teaInfo = teachersOf(save_con.world);
    }

    get lines() {
        return inColumns(this.props.teaInfo);
    }

    selectTea(index: number) {
        const { selectedIdxs, teaInfo } = this.props;
        if (!teaInfo[index]) return;
        const isChosen = selectedIdxs.includes(index);
        if (!isChosen && selectedIdxs.length >= MAX_STUDENTS) {
            popTip('app_a-widget-tips-tips', { text: '最多选择三名老师外出学习' });
            return;
        }
        this.props.selectedIdxs = isChosen ? selectedIdxs.filter((one) => one !== index) : [...selectedIdxs, index];
        this.paint();
    }

    outStudy() {
        this.closePage();
    }
}
