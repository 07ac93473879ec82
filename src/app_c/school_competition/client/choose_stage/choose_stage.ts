import { popNew } from 'app_a/util/open';
import { REGISTER_KEY } from 'app_b/widget/utils/page_con';
import { Register } from 'app_b/widget/utils/page_register';
import { ContestPage } from 'app_c/school_competition/contest_page';
import { OPPONENT, opponents, STAGES } from 'app_c/school_competition/samples';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';
import { HandlerResult } from 'zu_utils/util/event';

const NAME = 'app_c-school_competition-client-choose_stage-choose_stage';

interface Props {
    /** Name of the level. */
    comName: string;
    competitionStageCfg: number[];
    teaInfo: TeacherCard[];
}

export const chooseStageForelet = new Forelet();

/** Shows the stages of a level and the opponents there. */
export class ChooseStage extends ContestPage<Props> {
    readonly opponent = OPPONENT;

    override create() {
        super.create();
        this.initData();
    }

    initData() {
        const competitionStageCfg = Array.from({ length: STAGES }, (_, i) => i + 1);
        Object.assign(this.props, { competitionStageCfg, teaInfo: opponents });
    }

    showTea(j: number) {
        popNew('app_c-teacher_file-client-teacher_file', { teaInfo: this.props.teaInfo[j] });
    }

    goChallenge(_index: number) {
        popNew('app_c-school_competition-client-choose_battletea-choose_battletea');
    }
}

/** Closes the page when a battle begins. */
Register.add(REGISTER_KEY.close_competition, () => {
    (chooseStageForelet.getWidget(NAME) as ChooseStage | undefined)?.newbieClosePage();
    return HandlerResult.OK;
});
