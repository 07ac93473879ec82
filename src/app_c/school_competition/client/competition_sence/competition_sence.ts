import { ContestPage } from 'app_c/school_competition/contest_page';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** The school's team. */
    teaInfo: (TeacherCard | undefined)[];
}

export const competitionSenceForelet = new Forelet();

/** Shows the two teams of a battle. */
export class CompetitionSence extends ContestPage<Props> {
    readonly sides = [
        { color: 'red', name: '罗卜队长' },
        { color: 'blue', name: '方正老师' },
    ];
}
