import { ContestPage } from 'app_c/school_competition/contest_page';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Teachers come back from another school; else from a battle. */
    isOutsideStudy?: boolean;
    isWin: boolean;
}

export const settleForelet = new Forelet();

/** What the teachers have learnt, and what they bring home. */
export class Settle extends ContestPage<Props> {
    override create() {
        super.create();
        this.initData();
    }

    initData() {
        this.props.isWin = true;
    }
}
