import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { popNew, popTip } from 'app_a/util/open';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { Register } from 'app_b/widget/utils/page_register';
import { ContestPage } from 'app_c/school_competition/contest_page';
import { type TeacherCard, teachersOf } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';
import { HandlerResult } from 'zu_utils/util/event';

const NAME = 'app_c-school_competition-client-choose_battletea-choose_battletea';
const PLACES = 3;

interface Props {
    /** All teachers of the school. */
    teaInfo: TeacherCard[];
    /** The selected team, by place. */
    battleTeaInfo: (TeacherCard | undefined)[];
    /** Index of the place that `goTeam` fills; -1 until the player taps an empty one. */
    setIdx: number;
}

export const chooseBattleteaForelet = new Forelet();

/** Lets the player put together the school's team for a battle. */
export class ChooseBattletea extends ContestPage<Props> {
    override create() {
        super.create();
        this.initData();
    }

    initData() {
        const teaInfo = teachersOf(save_con.world);
        Object.assign(this.props, { teaInfo, battleTeaInfo: teaInfo.slice(0, PLACES), setIdx: -1 });
    }

    showTea(slot: number) {
        popNew('app_c-teacher_file-client-teacher_file', { teaInfo: this.props.battleTeaInfo[slot] });
    }

    addTea(slot: number) {
        const { teaInfo, battleTeaInfo } = this.props;
        const taken = new Set(battleTeaInfo.map((teacher) => teacher?.id));
        this.props.setIdx = slot;
        const free = teaInfo.filter(({ id }) => !taken.has(id));
        popNew('app_c-school_competition-client-choose_battletea_detail-choose_battletea_detail', { teaInfo: free });
    }

    delTea(slot: number) {
        this.props.battleTeaInfo[slot] = undefined;
        this.paint();
    }

    goTeam(id: number) {
        const teacher = this.props.teaInfo.find((one) => one.id === id);
        this.props.battleTeaInfo[this.props.setIdx] = teacher && { ...teacher };
        this.paint();
    }

    setTeam() {
        this.props.battleTeaInfo = this.props.teaInfo.slice(0, PLACES);
        this.paint();
    }

    confirmBattle() {
        const { battleTeaInfo } = this.props;
        if (!battleTeaInfo.some((teacher) => teacher)) {
            popTip('app_a-widget-tips-tips', { text: '至少上阵一名老师' });
            return;
        }
        popNew('app_c-school_competition-client-competition_sence-competition_sence', { teaInfo: battleTeaInfo });
        Register.notifyMsg(REGISTER_KEY.close_competition);
        this.closePage();
    }
}

register('competition_choose_tea', (id: number) => {
    (chooseBattleteaForelet.getWidget(NAME) as ChooseBattletea | undefined)?.goTeam(id);
    return HandlerResult.OK;
});
