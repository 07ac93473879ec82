import { ContestPage } from 'app_c/school_competition/contest_page';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Whether the teachers come back from another school; otherwise they come from a battle. */
    isOutsideStudy?: boolean;
    isWin: boolean;
}

export const settleForelet = new Forelet();

/** Shows what the teachers have learnt, and what they bring home. */
export class Settle extends ContestPage<Props> {
    override create() {
        super.create();
        this.initData();
    }

    initData() {
        this.props.isWin = true;
    }
}
