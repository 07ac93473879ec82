import { PageManage } from 'app_b/widget/utils/page_manage';
import { ContestPage } from 'app_c/school_competition/contest_page';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';

const NAME = 'app_c-teacher_file-client-teacher_file';

interface Props {
    teaInfo: TeacherCard;
}

export const teacherFileForelet = new Forelet();

/** Shows details of a teacher of any school. */
export class TeacherFile extends ContestPage<Props> {
    override newbieClosePage() {
        PageManage.clear(NAME);
        super.newbieClosePage();
    }
}
