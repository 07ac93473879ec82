import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const ANNOUNCED = 2;

export const examinationPaperForelet = new Forelet();

/** Announces the first exam, as part of the exam guide. */
export class ExaminationPaper extends Widget<{ showTips: boolean }> {
    private isOver = false;

    override create() {
        super.create();
        this.props = { showTips: this.guide.middleEaxmStep === ANNOUNCED };
    }

    startEaxm() {
        if (this.isOver) return;
        this.isOver = true;
        this.guide.middleEaxmStep++;
        this.guide.step++;
        // The school is saved when a pause starts.
        pauseFrameTime(false);
        pauseFrameTime(true);
        popNew('app_c-middle_eaxm-client-school_report');
        this.ok?.();
    }

    down(id: string) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        IDdownAnim(this, id);
    }

    up(id: string) {
        IDupAnim(this, id);
    }

    private get guide() {
        return save_con.world.single(NewBieStepStorC);
    }
}
