import { AdaptationManage } from 'app_a/root/adaptation';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { followSchool } from 'app_c/widget/tool/follow_school';
import * as gui from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const subTipsForelet = new Forelet();

/** Shows the subject of the current lesson, as long as the lesson lasts. */
export class SubTips extends Widget<{ subject: string; top: number; left: number }> {
    override create() {
        super.create();
        followSchool(this, waitWidgetName.subtips, subTipsForelet);
        const { top, left } = AdaptationManage.screenInfo;
        this.props = { subject: String(SubjectManage.getCurrShowSub()), top, left };
    }

    close() {
        gui.close(this);
    }
}
